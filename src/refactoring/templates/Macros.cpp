#include "refactoring/templates/Macros.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include <optional>

static constexpr std::wstring_view StartTag = L"<!", EndTag = L"!>";
static constexpr int MaxDepth = 16;

static bool IsNameChar(wchar_t c) { return c < 128 && IsIdentChar(c); }

bool IsValidMacroName(std::wstring_view name) {
    return !name.empty() && std::all_of(name.begin(), name.end(), IsNameChar);
}

namespace {

struct TReference {
    std::wstring_view Name;
    size_t End;   // where its arguments or its end tag begin
};

// Of a text that begins with the start tag. Nothing: it is no reference.
std::optional<TReference> ReferenceOf(std::wstring_view text) {
    size_t begin = StartTag.size() + LeadingWhiteSpaceCount(text.substr(StartTag.size()));
    size_t end = begin;
    while (end < text.size() && IsNameChar(text[end]))
        end++;
    auto name = text.substr(begin, end - begin);
    end += LeadingWhiteSpaceCount(text.substr(end));
    auto behind = text.substr(end);
    bool hasArguments = behind.starts_with(L'(') && behind.size() > 1;
    if (name.empty() || (!hasArguments && !behind.starts_with(EndTag))) return {};
    return TReference{name, end};
}

// Expands line after line. The lines of a macro's value get an expander of their own, inside this one.
class TMacroExpander {
public:
    TMacroExpander(const TDictionary& macros, TUnknownMacros unknown, const TMacroExpander* outer = nullptr)
        : Macros(macros), Unknown(unknown), Outer(outer), Depth(outer ? outer->Depth + 1 : 0) {}

    void ExpandLine(std::wstring_view line);
    TLines Lines;

private:
    size_t NextTag() const;
    void MoveToOutput(size_t count);
    void Replace(const TReference&, const TNameValue* macro);
    int TakeArguments(std::wstring_view name);
    TLines ValueOf(const TNameValue& macro);
    void Append(const TLines& value);
    [[noreturn]] void Fail(const std::wstring& message) const;

    const TDictionary& Macros;
    const TUnknownMacros Unknown;
    const TMacroExpander* const Outer;
    const int Depth;
    const TNameValue* Current = nullptr;   // the macro whose value is being expanded
    std::wstring_view Line, Rest;          // Rest: what of the line is still to come
    std::wstring Out;
};

void TMacroExpander::ExpandLine(std::wstring_view line) {
    Line = line;
    Rest = line;
    Out.clear();
    for (size_t at = NextTag(); at != Rest.npos; at = NextTag()) {
        auto reference = ReferenceOf(Rest.substr(at));
        int index = reference ? Macros.IndexOf(reference->Name) : -1;
        auto* macro = index < 0 ? nullptr : &Macros[size_t(index)];
        if (!reference || (!macro && Unknown == TUnknownMacros::Stay)) {
            MoveToOutput(at + StartTag.size());
            continue;
        }
        MoveToOutput(at);
        Replace(*reference, macro);
    }
    Out += Rest;
    bool emptied = IsBlank(Out) && line.find(StartTag) != line.npos;
    if (!emptied) Lines.push_back(Out);
}

size_t TMacroExpander::NextTag() const {
    size_t at = Rest.find(StartTag);
    bool ends = at != Rest.npos && Rest.find(EndTag, at + StartTag.size()) != Rest.npos;
    return ends ? at : Rest.npos;
}

void TMacroExpander::MoveToOutput(size_t count) {
    Out += Rest.substr(0, count);
    Rest.remove_prefix(count);
}

void TMacroExpander::Replace(const TReference& reference, const TNameValue* macro) {
    for (auto* outer = Outer; macro && outer; outer = outer->Outer)
        if (outer->Current == macro) Fail(Format(L"Cyclic references in macro %s", macro->Name));
    if (macro && Depth == MaxDepth) Fail(Format(L"Too many levels (%d) in macro %s", MaxDepth, macro->Name));

    Rest.remove_prefix(reference.End);
    int arguments = TakeArguments(reference.Name);
    if (macro && arguments) Fail(Format(L"Too many parameters (%d) for macro %s", arguments, macro->Name));
    size_t blanks = LeadingWhiteSpaceCount(Rest);
    if (Rest.substr(blanks).starts_with(EndTag)) Rest.remove_prefix(blanks + EndTag.size());
    if (macro) Append(ValueOf(*macro));
}

// Passes over a list of arguments and counts those that are not blank. No macro has parameters.
int TMacroExpander::TakeArguments(std::wstring_view name) {
    if (!Rest.starts_with(L'(')) return 0;
    int count = 0, open = 0;
    bool quoted = false, blank = true;
    for (size_t i = 1; i < Rest.size(); i++) {
        wchar_t c = Rest[i];
        bool closes = c == ')' && !open && !quoted;
        if (closes || (c == ',' && !open && !quoted)) {
            if (!blank) count++;
            blank = true;
        } else if (c > ' ') {
            blank = false;
        }
        if (closes) {
            Rest.remove_prefix(i + 1);
            return count;
        }
        if (c == '\'') quoted = !quoted;
        if (!quoted && (c == '(' || c == '[')) open++;
        if (!quoted && (c == ')' || c == ']')) open--;
    }
    Fail(Format(L"Syntax error in parameter list for macro %s", name));
}

TLines TMacroExpander::ValueOf(const TNameValue& macro) {
    auto lines = SplitLines(macro.Value);
    if (lines.empty()) lines.emplace_back();
    bool isUsersText = SameText(macro.Name, L"clipboard") || SameText(macro.Name, L"token");
    if (isUsersText) return lines;
    Current = &macro;
    TMacroExpander inner(Macros, Unknown, this);
    for (auto& line : lines)
        inner.ExpandLine(line);
    return inner.Lines;
}

void TMacroExpander::Append(const TLines& value) {
    std::wstring indent = Out;
    std::replace_if(
        indent.begin(), indent.end(), [](wchar_t c) { return c != '\t'; }, L' ');
    for (auto& line : value) {
        if (&line != value.data()) {
            Lines.push_back(Out);
            Out = indent;
        }
        Out += line;
    }
}

void TMacroExpander::Fail(const std::wstring& message) const {
    auto line = std::wstring(Line.size() < 64 ? Line : Line.substr(0, 59));
    if (line.size() < Line.size()) line += L"...";
    throw EMacroExpansionError(Format(L"Error expanding line\r%s\r%s", line, message));
}

}   // namespace

std::wstring ExpandMacros(std::wstring_view text, const TDictionary& macros, TUnknownMacros unknown) {
    TMacroExpander expander(macros, unknown);
    for (auto& line : SplitLines(text))
        expander.ExpandLine(line);
    return JoinLines(expander.Lines);
}

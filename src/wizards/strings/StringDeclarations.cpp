#include "wizards/strings/StringDeclarations.h"
#include "engine/text/Conditionals.h"
#include "engine/text/SelectedCode.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/TextFile.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/parsers/PascalWords.h"
#include "wizards/strings/StringTokens.h"

// Writing

static bool CanBreakBehind(wchar_t c) {
    return c <= ' ' || (c < 127 && !IsIdentChar(c) && std::wstring_view(L"'#$_").find(c) == std::wstring_view::npos);
}

static size_t FindLiteralBreak(std::wstring_view literal, size_t width) {
    if (literal.size() <= width) return literal.size();
    if (CanBreakBehind(literal[width])) return width;
    for (size_t end = width; end > 0; end--)
        if (CanBreakBehind(literal[end - 1])) return end;
    return literal.size();
}

std::wstring WrapStringLiteral(std::wstring_view literal, int width, int indent) {
    std::wstring text;
    while (!literal.empty()) {
        const size_t cut = FindLiteralBreak(literal, size_t(width));
        if (!text.empty()) text += L"\r\n" + Spaces(indent) + L"'";
        text += literal.substr(0, cut);
        if (cut < literal.size()) text += L"' +";
        literal.remove_prefix(cut);
    }
    return text;
}

TLines StringDeclarations(const TStringConstants& constants, int blockIndention) {
    TLines declarations;
    for (auto& [name, value] : constants) {
        const bool isLiteral = value.starts_with(L'\'') || value.starts_with(L'#');
        const auto text = isLiteral ? WrapStringLiteral(value, ResStrOptions().WrapWidth, 2 * blockIndention) : value;
        const auto lines = SplitLines(WithSemicolon(Format(L"%s = %s", name, text), lanPascal));
        declarations.insert(declarations.end(), lines.begin(), lines.end());
    }
    IndentLines(declarations, blockIndention);
    return declarations;
}

void InsertDeclarations(TPascalModuleEditor& editor, const TDeclarationPlace& place, TSectionType type,
                        TLines declarations, TSectionMarks marks) {
    TLines lines;
    if (place.NeedsHeader || marks == smComments) lines.emplace_back();
    if (marks == smComments) lines.emplace_back(L"// START resource string wizard section");
    if (place.NeedsHeader) lines.emplace_back(type == stConst ? L"const" : L"resourcestring");
    lines.insert(lines.end(), declarations.begin(), declarations.end());
    if (marks == smComments)
        for (auto line : {L"", L"// END resource string wizard section", L""})
            lines.emplace_back(line);
    if (place.Behind.Line >= 0 && editor.HasCodeBehind(place.Behind)) editor.SplitLine(place.Behind);
    editor.InsertLines(place.Behind.Line + 1, std::move(lines));
}

// Finding the place

class TPlaceFinder {
public:
    TPlaceFinder(const TLines& source, TSectionType type)
        : Source(source), Keyword(type == stConst ? L"const" : L"resourcestring"), Conditionals(source, lanPascal),
          Reader(source, lanPascal, {}, {tkComment, tkDirective}) {}

    std::optional<TDeclarationPlace> Find(TModulePart part, TTextPos firstUse) {
        if (!EnterPart(part)) return {};
        Around = Conditionals.BranchesAt(Place.Behind.Line);
        PassSections(firstUse);
        if (Place.NeedsHeader) PassResources(firstUse);
        if (Place.NeedsHeader && !LeaveConditional()) return {};
        return Place.Behind < firstUse ? std::optional(Place) : std::nullopt;
    }

private:
    bool PassTo(std::wstring_view token) {
        while (Reader->TokenKind != tkEnd && !SameText(Reader.Token(), token))
            Reader.Next();
        Place.Behind = Reader.End();
        return Reader->TokenKind != tkEnd;
    }

    // Behind the word with which the part begins, or behind the heading of a program.
    bool EnterPart(TModulePart part) {
        Reader.Next();
        if (Reader.IsWord(L"unit") || Reader.IsWord(L"namespace"))
            return PassTo(part == mpInterface ? L"interface" : L"implementation");
        if (part == mpInterface) return false;
        if (Reader.IsWord(L"program") || Reader.IsWord(L"library")) return PassTo(L";");
        Reader->GotoLine(1);   // the heading of a program may be missing
        Place.Behind = {-1, 0};
        return true;
    }

    bool IsOutside(int line) const { return Conditionals.BranchesAt(line) == Around; }

    void PassSections(TTextPos firstUse) {
        static constexpr std::wstring_view others[] = {
            L"type",           L"var",          L"threadvar", L"procedure", L"function", L"method",
            L"constructor",    L"destructor",   L"operator",  L"class",     L"begin",    L"implementation",
            L"initialization", L"finalization", L"end",       L"exports",   L"label",    L"asm"};
        bool inSection = false;
        while (Reader.Next() != tkEnd && Reader.Start() < firstUse) {
            const bool isWord = Reader->TokenKind == tkWord;
            if (Reader.IsWord(L"uses"))
                PassTo(L";");
            else if (Reader.IsWord(Keyword) && IsOutside(Reader.Start().Line)) {
                Place = {Reader.End(), false};
                return;
            } else if (Reader.IsWord(L"const") || Reader.IsWord(L"resourcestring"))
                inSection = true;
            else if (!inSection ||
                     (isWord && std::ranges::any_of(others, [&](auto word) { return Reader.IsWord(word); })))
                return;
        }
    }

    // {$R *.dfm} stands above all declarations.
    void PassResources(TTextPos firstUse) {
        TCodeReader reader(Source, lanPascal, std::max(Place.Behind, TTextPos{}), {tkComment});
        while (reader.Next() == tkDirective && reader.Start() < firstUse) {
            const auto text = reader.Token().substr(reader.Token().find(L'$') + 1);
            if (SameText(text.substr(0, 2), L"R ")) Place.Behind = reader.End();
        }
    }

    // Each branch may end the clause in its own way.
    static bool IsOfUsesClause(const TCodeReader& code) {
        if (code->TokenKind != tkWord) return code->IsAny(L",;.") || code->TokenKind == tkString;
        return code.IsWord(L"uses") || code.IsWord(L"in") || !IsReserved(PascalWordOf(code.Token()));
    }

    // Comments of several lines are conditionals, too.
    bool LeaveConditional() {
        const int line = Place.Behind.Line + 1;
        const auto branches = Conditionals.BranchesAt(line);
        if (branches == Around) return true;
        if (branches.size() <= Around.size()) return false;
        const int last = branches[Around.size()].Of->Last();
        TCodeReader code(Source, lanPascal, {line, 0}, {tkComment, tkDirective});
        while (code.Next() != tkEnd && code.Start().Line <= last) {
            if (!IsOfUsesClause(code)) return false;
        }
        Place.Behind = {last, int(Source[size_t(last)].size())};
        return IsOutside(last + 1);
    }

    const TLines& Source;
    const std::wstring_view Keyword;
    const TConditionals Conditionals;
    TCodeReader Reader;
    TDeclarationPlace Place;
    std::vector<TConditionals::TBranch> Around;   // the part itself may stand in some
};

TDeclarationPlace FindDeclarationPlace(const TLines& source, TSectionType type, TModulePart part, TTextPos firstUse) {
    if (auto place = TPlaceFinder(source, type).Find(part, firstUse)) return *place;
    throw EZERavuvException(Format(L"There is no place for declarations in the %s part.",
                                   part == mpInterface ? L"interface" : L"implementation"));
}

// A unit of declarations

bool IsModuleOf(const TModuleEditor& editor, const std::wstring& fileName) {
    return SameText(FullPath(fileName), FullPath(editor.EditorInterface->GetModuleFileName()));
}

TStringUnit::TStringUnit(const std::wstring& fileName, TSectionType type) : FileName(FullPath(fileName)), Type(type) {}

// The model has no constants that stand outside of types.
static void AddConstants(TUsedNames& names, const TLines& source, std::wstring_view keyword) {
    auto explorer = NewExplorer(lanPascal);
    explorer->Explore(JoinLines(source));
    auto isOfType = [&](TTextPos pos) {
        return dynamic_cast<TClassItem*>(explorer->ModuleItem->FindItemAt(pos.Line, pos.Column)) != nullptr;
    };
    const TConditionals conditionals(source, lanPascal);
    TCodeReader code(source, lanPascal, {}, {tkComment, tkDirective});
    bool inSection = false;
    while (code.Next() != tkEnd && !code.IsWord(L"implementation")) {
        const bool isSection = code.IsWord(L"const") || code.IsWord(L"resourcestring");
        if (isSection || IsReserved(PascalWordOf(code.Token()))) {
            inSection = code.IsWord(keyword) && !isOfType(code.Start());
            continue;
        }
        if (!inSection) continue;
        const std::wstring name(code.Token());
        const bool isAlwaysThere = conditionals.BranchesAt(code.Start().Line).empty();
        code.Next();
        const bool hasType = !code.Is(L"=");
        std::wstring value;
        while (code.Next() != tkEnd && !code.Is(L";"))
            value += std::wstring(code.Token()) + L" ";
        if (isAlwaysThere && !hasType) names.AddConstant(name, value);
    }
}

static void AddNames(TUsedNames& names, const std::wstring& text, TSectionType type) {
    const auto source = SplitLines(text);
    AddConstants(names, source, type == stConst ? L"const" : L"resourcestring");
    names.Add(source, lanPascal);
}

void TStringUnit::AddNamesTo(TUsedNames& names) const { AddNames(names, ModuleTexts().LoadFileText(FileName), Type); }

static TDeclarationPlace PlaceIn(const TLines& source, TSectionType type) {
    return FindDeclarationPlace(source, type, mpInterface, {int(source.size()), 0});
}

void TStringUnit::CheckPlace() const { PlaceIn(SplitLines(ModuleTexts().LoadFileText(FileName)), Type); }

TStringConstants TStringUnit::Missing(const std::wstring& text, const TStringConstants& constants) const {
    TUsedNames names;
    AddNames(names, text, Type);
    TStringConstants missing;
    for (auto& constant : constants) {
        if (names.IsTaken(constant.Name, constant.Value))
            throw EZERavuvException(
                Format(L"%s has another \"%s\" by now. Please choose another name", FileName, constant.Name));
        if (!names.Has(constant.Name)) missing.push_back(constant);
    }
    return missing;
}

// Lines with their ends, as they stand in the text.
static std::vector<std::wstring_view> RawLines(std::wstring_view text) {
    std::vector<std::wstring_view> lines;
    while (!text.empty()) {
        const size_t end = std::min(text.find_first_of(L"\r\n"), text.size());
        const size_t size = std::min(end + (text.substr(end).starts_with(L"\r\n") ? 2 : 1), text.size());
        lines.push_back(text.substr(0, size));
        text.remove_prefix(size);
    }
    return lines;
}

// A text whose lines have changed. Only lines that are new get new ends.
static std::wstring WithLines(const std::wstring& text, const TLines& lines) {
    const auto raw = RawLines(text);
    const auto former = SplitLines(text);
    const size_t same = size_t(std::ranges::mismatch(former, lines).in1 - former.begin());
    const size_t most = std::min(former.size(), lines.size()) - same;
    size_t rest = 0;
    while (rest < most && former[former.size() - rest - 1] == lines[lines.size() - rest - 1])
        rest++;

    const auto lineEnd = LineEndOf(text);
    std::wstring result;
    for (size_t i = 0; i < same; i++)
        result += raw[i];
    const bool endsOpen = !result.empty() && !result.ends_with(L'\n') && !result.ends_with(L'\r');
    if (endsOpen && lines.size() > same) result += lineEnd;
    result += JoinLines({lines.begin() + std::ptrdiff_t(same), lines.end() - std::ptrdiff_t(rest)}, lineEnd);
    for (size_t i = raw.size() - rest; i < raw.size(); i++)
        result += raw[i];
    return result;
}

std::wstring TStringUnit::With(const std::wstring& text, const TLines& declarations, TSectionMarks marks) const {
    if (declarations.empty()) return text;
    auto source = SplitLines(text);
    const auto place = PlaceIn(source, Type);
    auto explorer = NewExplorer(lanPascal);
    explorer->Explore(text);
    {
        TStringsSynchronizer writer(source);
        TPascalModuleEditor editor(explorer->ModuleItem.get(), &writer);
        TEditBracket edit(editor, emTextOnly);
        InsertDeclarations(editor, place, Type, declarations, marks);
    }
    return WithLines(text, source);
}

void TStringUnit::DeclareFor(TPascalModuleEditor& user, const TStringConstants& constants, TSectionMarks marks,
                             const std::function<void()>& changeModule) const {
    TEditBracket edit(user);   // a module that can't be changed refuses before the unit is written
    std::wstring former, written;
    if (!Missing(ModuleTexts().LoadFileText(FileName), constants).empty())
        ModuleTexts().ChangeModuleText(FileName, [&](const std::wstring& text) {
            former = text;
            written = With(text, StringDeclarations(Missing(text, constants), user.Options.BlockIndention), marks);
            return written;
        });
    try {
        changeModule();
        user.AddUnitsToUses(false, ExtractFileNameOnly(FileName), false);
    } catch (...) {
        auto takeBack = [&](const std::wstring& text) { return text == written ? former : text; };
        if (written != former) ModuleTexts().ChangeModuleText(FileName, takeBack);
        throw;
    }
}

#include "engine/editor/NameUses.h"
#include "engine/text/CodeChange.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/languages/Languages.h"

bool TNameUses::IsName(const TCodeReader& reader) {
    const bool isCSharp = Module.GetLanguageKind() == lanCSharp;
    const bool isWord = reader->TokenKind == tkWord;
    const bool isDirective = isWord && !isCSharp && IsDirective(reader);
    // implements IFoo.Run: the member of the interface keeps its name
    if (isDirective && SameText(reader.Token(), L"implements")) AfterImplements = true;
    if (reader.Token() == L";") AfterImplements = false;
    const bool isForeign = (isCSharp && IsSetterValue(reader)) || (AfterImplements && Previous == L".");
    const bool isName = isWord && !isDirective && !isForeign && !IsMarkup(reader);
    AfterDirective = isDirective;
    Previous = reader.Token();
    return isName;
}

std::wstring_view TNameUses::Behind(TTextPos pos) const {
    for (; pos.Line < int(Lines.size()); pos = {pos.Line + 1, 0}) {
        std::wstring_view text = Lines[size_t(pos.Line)];
        text.remove_prefix(std::min(text.size(), size_t(pos.Column)));
        text.remove_prefix(LeadingWhiteSpaceCount(text));
        if (text.empty()) continue;
        const auto end = std::find_if_not(text.begin(), text.end(), IsIdentChar);
        return text.substr(0, std::max<size_t>(size_t(end - text.begin()), 1));
    }
    return {};
}

bool TNameUses::IsOperand(std::wstring_view word) const {
    if (word.empty() || SameText(word, L"destructor")) return false;   // as good as reserved
    return word[0] == L'\'' || word[0] == L'#' || (IsIdentChar(word[0]) && !Module.GetLanguage().IsReservedWord(word));
}

// <param name="x"> in a comment
bool TNameUses::IsMarkup(const TCodeReader& reader) const {
    const auto start = reader.Start();
    std::wstring_view line = Lines[size_t(start.Line)];
    if (!TrimView(line).starts_with(L"///")) return false;
    const auto before = line.substr(0, size_t(start.Column));
    return before.ends_with(L'<') || before.ends_with(L"</") || Behind(reader.End()) == L"=";
}

static bool IsInBody(TModuleItem& module, TTextPos pos) {
    auto* routine = dynamic_cast<TProcItem*>(FindChildItemAt(module, pos.Line, pos.Column));
    return routine && routine->BeginPos > 0 && pos >= TTextPos{routine->BeginLineValue, routine->BeginPos - 1};
}

// Two names never stand side by side, so one of them is a directive; and so is what stands alone in a declaration.
bool TNameUses::IsDirective(const TCodeReader& reader) const {
    if (AfterDirective || !IsDirectiveWord(reader.Token())) return false;
    const auto next = Behind(reader.End());
    if (IsOperand(Previous) || IsOperand(next)) return true;
    return Previous == L";" && next == L";" && !IsInBody(Module, reader.Start());
}

bool TNameUses::IsSetterValue(const TCodeReader& reader) const {
    if (reader.Token() != L"value" || Previous == L".") return false;
    const auto pos = reader.Start();
    auto* accessor = dynamic_cast<TMethodItem*>(FindChildItemAt(Module, pos.Line, pos.Column));
    return accessor && dynamic_cast<TPropertyItem*>(accessor->Parent) && accessor->Name != L"get";
}

// Words in their surroundings

void TWordContext::MoveTo(TTextPos pos) {
    while (Reader->TokenKind != tkEnd && Reader.End() <= pos) {
        if (!TTokenKinds{tkComment, tkDirective}.Has(Reader->TokenKind)) {
            if (IsCSharp) FollowBrackets();
            if (Reader.IsWord(IsCSharp ? L"throw" : L"raise")) AfterThrow = true;
            if (Reader.Is(L";") || Reader.IsWord(L"else")) AfterThrow = false;
            Previous = Reader.Token();
        }
        Reader.Next();
    }
}

TWordContext::TName TWordContext::NameAt(const TCodeReader& word) {
    const auto start = word.Start();
    const auto before = std::wstring_view(Lines[size_t(start.Line)]).substr(0, size_t(start.Column));
    if (!before.ends_with(L'@') && !before.ends_with(L'&')) return {start, word.Token()};
    MoveTo(start);
    return Reader->TokenKind == tkWord ? TName{Reader.Start(), Reader.Token()} : TName{start, word.Token()};
}

void TWordContext::FollowBrackets() {
    const bool isWord = Reader->TokenKind == tkWord;
    auto& around = Brackets.back();
    if (!around.Part) around.Part = Reader.Start();
    if (Reader->IsAny(L"([{")) {
        TBracket bracket{std::wstring(Reader.Token()), Previous};
        bracket.IsUnnamed = Reader.Is(L"{") && Previous == L"new";
        bracket.IsInitializer = Reader.Is(L"{") &&
                                (around.AfterNew || (around.IsInitializer && Previous == L"="));   // A = { B = 1 }
        if (Reader.Is(L"{")) around.AfterNew = false;
        Brackets.push_back(bracket);
    } else if (Reader->IsAny(L")]}")) {
        if (Brackets.size() > 1) Brackets.pop_back();
    } else {   // neither "where T : new()" nor "public new void Run()" names a type to create
        const auto sign = isWord ? std::wstring_view(Previous) : Reader.Token();
        const auto* ofTypeName = isWord ? L".<,:" : L".<>,?:";   // public new List<int> Run()
        const bool isInTypeName = sign.find_first_not_of(ofTypeName) == sign.npos && Previous != L")";
        around.AfterNew = Previous == L"new" || (around.AfterNew && isInTypeName && Reader.Token() != L"delegate");
    }
    if (Reader.Is(L",")) {
        around.Part.reset();
        around.HasSign = false;
    }
    if (Reader.Is(L"=")) around.HasSign = true;
}

// The sign of code behind a place
static std::wstring SignBehind(const TLines& lines, TSourceLanguageKind language, TTextPos pos) {
    for (; pos.Line < int(lines.size()); pos = {pos.Line + 1, 0}) {
        const TLines line{lines[size_t(pos.Line)]};
        TCodeReader reader(line, language, {0, pos.Column}, {tkComment, tkDirective});
        if (reader.Next() == tkEnd) continue;
        const std::wstring sign(reader.Token());
        return sign == L"=" && reader.Next() != tkEnd && reader.Is(L">") ? L"=>" : sign;
    }
    return {};
}

TWordContext::TRole TWordContext::Role() const {
    if (!IsCSharp) {
        const bool isFirst = IsCode() && (Previous == L"(" || Previous == L",");
        return isFirst && SignBehind(Lines, lanPascal, Reader.End()) == L":=" ? roInitialized : roPlain;
    }
    auto& around = Brackets.back();
    const bool isFirst = Previous == L"," || (!around.Sign.empty() && Previous == around.Sign);
    const bool isInBraces = around.IsUnnamed || around.IsInitializer;
    if (!IsCode() || (!isFirst && !(around.IsUnnamed && Previous == L"."))) return roPlain;
    if (around.Sign == L"{" && !isInBraces) return roPlain;
    const auto next = SignBehind(Lines, lanCSharp, Reader.End());
    if (!isInBraces) return next == L":" ? roArgument : roPlain;
    if (next == L"=") return around.IsUnnamed ? roOfUnnamed : roInitialized;
    return around.IsUnnamed && !around.HasSign && (next == L"," || next == L"}") ? roNamesItself : roPlain;
}

// A letter of a text is no variable: "a file", "%s", "{0:d}", "\n". Alone in its quotes it may be the name of one.
static bool IsLetterOfText(std::wstring_view line, size_t column) {
    const auto before = line.substr(0, column), behind = line.substr(std::min(line.size(), column + 1));
    const size_t sign = before.find_last_not_of(L"0123456789.-:*");
    const bool isFormat = sign != before.npos && (before[sign] == L'%' || (before[sign] == L'{' && sign + 1 < column));
    const bool isLetter = behind.empty() || !IsIdentChar(behind[0]);
    auto isQuotedBy = [&](wchar_t quote) { return before.ends_with(quote) && behind.starts_with(quote); };
    const bool isQuoted = isQuotedBy(L'"') || isQuotedBy(L'\'');
    return (isLetter && !isQuoted) || isFormat || before.ends_with(L'\\');
}

// Of a comment: "a file"
static bool IsArticle(std::wstring_view text, bool isCSharp) {
    const bool isLetter = text.starts_with(L"a ") || (!isCSharp && text.starts_with(L"A "));
    return isLetter && text.size() > 2 && IsIdentChar(text[2]);
}

// A directive's own word is fixed, and so is what follows those that take no names of the user's.
bool TWordContext::IsFixed(TTextPos pos) const {
    if (Reader->TokenKind == tkString && Reader.Token()[0] != L'$')   // which has code in it
        return SameText(Previous, L"name") ||                         // exports Sum name 'Sum'
               (IsCSharp && Reader.Token()[0] == L'\'') ||            // a character
               IsLetterOfText(Lines[size_t(pos.Line)], size_t(pos.Column));
    if (Reader->TokenKind == tkComment)
        return IsArticle(std::wstring_view(Lines[size_t(pos.Line)]).substr(size_t(pos.Column)), IsCSharp);
    if (Reader->TokenKind != tkDirective) return false;
    static constexpr std::wstring_view takeNames[] = {L"define", L"elif",   L"elseif", L"endregion", L"if",
                                                      L"ifdef",  L"ifndef", L"region", L"undef"};
    const auto directive = Reader.Token();
    const auto first = std::ranges::find_if(directive, IsIdentChar);
    const std::wstring_view command(first, std::find_if_not(first, directive.end(), IsIdentChar));
    const auto start = Reader.Start();
    return pos == TTextPos{start.Line, start.Column + int(first - directive.begin())} ||
           std::ranges::none_of(takeNames, [&](auto name) { return SameText(name, command); });
}

bool TWordContext::IsMember(TTextPos pos) const {
    if (IsCode()) return Previous == L".";
    const auto before = std::wstring_view(Lines[size_t(pos.Line)]).substr(0, size_t(pos.Column));
    return before.ends_with(L'.') && !before.ends_with(L"..");
}

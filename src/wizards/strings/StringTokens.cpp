#include "wizards/strings/StringTokens.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/SelectedCode.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"

TLines ReadSource(TModuleEditor& editor, TEditMode mode) {
    const TEditBracket look(editor, mode);
    return editor.Lines();
}

bool IsModuleAs(TModuleEditor& editor, const TLines& source) {
    editor.Synchronizer().EnsureModuleCurrent();
    return ReadSource(editor) == source;
}

std::wstring ChangedMeanwhile(const TModuleEditor& editor) {
    return Format(L"%s was changed meanwhile. Nothing was written.", editor.EditorInterface->GetModuleFileName());
}

TTokenKind TValueReader::Next() {
    const auto kind = TCodeReader::Next();
    if (InNames) {
        InNames = kind != tkEnd && !SameText(Token(), NamesEnd);
        return kind;
    }
    if (kind != tkWord || !IsPascal) return kind;
    InNames = IsWord(L"uses") || IsWord(L"asm");
    NamesEnd = IsWord(L"uses") ? L";" : L"end";
    if (IsWord(L"begin"))
        InDeclarations = false;
    else if (IsWord(L"const") || IsWord(L"resourcestring"))
        InDeclarations = true;
    return kind;
}

[[noreturn]] static void RaiseNothingFound(TSectionType type) {
    throw EError(type == stResourceString ? L"No string found at cursor position"
                                          : L"No string or number found at cursor position");
}

// $"{name}" has another value each time.
static bool IsInterpolated(const TLines& source, const TTextPos& start) {
    return start.Column > 0 && source[size_t(start.Line)][size_t(start.Column) - 1] == L'$';
}

// Whole tokens that can be a value: no half of a bracket, no statement.
static TStringToken SelectedToken(const TModuleEditor& editor, const TLines& source, const TTextRange& range,
                                  TSectionType type) {
    TStringToken token{range};
    int depth = 0, count = 0;
    bool begins = false, ends = false;
    TCodeReader reader(source, editor.LanguageId(), {}, {tkComment});
    while (reader.Next() != tkEnd && reader.Start() < range.End) {
        if (reader.End() <= range.Start) continue;
        begins |= reader.Start() == range.Start;
        ends = reader.End() == range.End;
        if (reader->IsAny(L"([{")) depth++;
        if (reader->IsAny(L")]}")) depth--;
        const bool isFixed = reader->TokenKind != tkString || !IsInterpolated(source, reader.Start());
        if (depth < 0 || reader->Is(';') || reader->TokenKind == tkDirective || !isFixed) RaiseNothingFound(type);
        token.Kind = ++count == 1 ? reader->TokenKind : tkSymbol;
    }
    if (!begins || !ends || depth) RaiseNothingFound(type);
    return token;
}

static TStringToken TokenAt(const TModuleEditor& editor, const TLines& source, TTextPos caret, TSectionType type) {
    TValueReader reader(source, editor.LanguageId());
    while (reader.Next() != tkEnd && reader.Start().Line <= caret.Line) {
        if (reader.End() < caret || !reader.IsValue()) continue;
        const auto kind = reader->TokenKind;
        if (kind == tkString && IsInterpolated(source, reader.Start())) continue;
        if (kind == tkString || (kind == tkNumber && type == stConst)) return {reader.Range(), kind};
    }
    RaiseNothingFound(type);
}

static std::wstring TextIn(const TLines& source, const TTextRange& range) {
    std::wstring text;
    for (int line = range.Start.Line; line <= range.End.Line; line++) {
        const auto& whole = source[size_t(line)];
        const size_t from = line == range.Start.Line ? size_t(range.Start.Column) : 0;
        const size_t to = line == range.End.Line ? size_t(range.End.Column) : whole.size();
        text += (text.empty() ? L"" : L"\r\n") + whole.substr(from, to - from);
    }
    return text;
}

TStringToken StringTokenAtCursor(const TModuleEditor& editor, const TLines& source, TSectionType type) {
    TStringToken token;
    if (auto selection = editor.EditorInterface->GetSelRect())
        token = SelectedToken(editor, source, TrimmedRange(source, *selection, editor.LanguageId()), type);
    else if (auto caret = editor.EditorInterface->GetCursorPos())
        token = TokenAt(editor, source, *caret, type);
    else
        throw EAbort();
    token.Text = TextIn(source, token.Range);
    return token;
}

std::wstring SeparatedName(const std::wstring& line, size_t start, size_t end, const std::wstring& name) {
    const bool touchesBefore = start > 0 && IsIdentChar(line[start - 1]);
    const bool touchesBehind = end < line.size() && IsIdentChar(line[end]);
    return (touchesBefore ? L" " : L"") + name + (touchesBehind ? L" " : L"");
}

// 'Hel' + 'lo' is 'Hello', and the layout is of no matter.
static TLines TokensOf(const std::wstring& value) {
    TLines tokens;
    TCodeReader reader(SplitLines(value), lanPascal, {}, {tkComment, tkDirective});
    while (reader.Next() != tkEnd) {
        const auto token = reader.Token();
        const size_t count = tokens.size();
        const bool continues = count > 1 && token.front() == L'\'' && tokens[count - 1] == L"+" &&
                               tokens[count - 2].back() == L'\'';
        if (continues) {
            tokens.pop_back();
            tokens.back().pop_back();
            tokens.back() += token.substr(1);
        } else
            tokens.emplace_back(token);
    }
    return tokens;
}

void TUsedNames::Add(const TLines& source, TSourceLanguageKind language) {
    TCodeReader reader(source, language, {}, {tkComment, tkDirective});
    while (reader.Next() != tkEnd)
        if (reader->TokenKind == tkWord) Names.try_emplace(std::wstring(reader.Token()));
}

void TUsedNames::AddConstant(const std::wstring& name, const std::wstring& value) {
    Names.try_emplace(name, TokensOf(value));
}

bool TUsedNames::IsTaken(const std::wstring& name, const std::wstring& value) const {
    const auto found = Names.find(name);
    return found != Names.end() && (found->second.empty() || found->second != TokensOf(value));
}

std::wstring TUsedNames::Unique(const std::wstring& name, const std::wstring& value) const {
    auto unique = name;
    for (int number = 1; IsTaken(unique, value); number++)
        unique = name + L"_" + std::to_wstring(number);
    return unique;
}

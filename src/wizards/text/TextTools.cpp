#include "wizards/text/TextTools.h"
#include "engine/text/CodeIndent.h"
#include "rtl/text/Indents.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/tokens/CodeText.h"
#include "ui/Desktop.h"
#include "wizards/text/ReservedWordStyleForm.h"

void WriteChangedLines(TModuleEditor& editor, const TLines& lines) {
    const int common = std::min(int(lines.size()), editor.LineCount());
    auto differs = [&](int line) { return line < common && editor.Lines()[size_t(line)] != lines[size_t(line)]; };
    for (int first = 0; first < common; first++) {
        int end = first;
        while (differs(end))
            end++;
        if (end == first) continue;
        editor.ReplaceLines(first, end - first, {lines.begin() + first, lines.begin() + end}, rtKeep);
        first = end;
    }
    if (common < editor.LineCount()) editor.DeleteSourceLines(common, editor.LineCount() - common);
}

// The caret stays at its character, whatever has become of the blanks before it.
static void KeepCaret(TModuleEditor& editor, TTextPos caret, const std::wstring& former) {
    const auto line = editor.GetSourceLine(caret.Line);
    const int before = int(LeadingWhiteSpaceCount(former)), now = int(LeadingWhiteSpaceCount(line));
    const int column = caret.Column < before ? std::min(caret.Column, now) : caret.Column + now - before;
    editor.EditorInterface->SetCursorPos({caret.Line, std::min(column, int(line.size()))});
}

template <class F> static void ChangeLines(TModuleEditor& editor, F change) {
    const TBusy busy;
    TEditBracket edit(editor, emTextOnly);
    const auto former = editor.Lines();
    auto lines = former;
    change(lines);
    const auto caret = editor.EditorInterface->GetCursorPos();
    const bool isSelected = editor.EditorInterface->GetSelRect().has_value();
    WriteChangedLines(editor, lines);
    if (caret && !isSelected && caret->Line < editor.LineCount())
        KeepCaret(editor, *caret, former[size_t(caret->Line)]);
}

// Reserved words

TResWordFmtOptions& ResWordFmtOptions() {
    static TResWordFmtOptions options;
    return options;
}

std::wstring FormatReservedWords(const std::wstring& text, TReservedWordStyle style, const TSourceLanguage& language) {
    auto result = text;
    auto tokenizer = CreateCodeTokenizer(text, lanPascal);
    while (tokenizer->NextToken() != tkEnd) {
        const auto word = tokenizer->TokenText();
        if (tokenizer->TokenKind != tkWord || !language.IsReservedWord(word)) continue;
        auto* to = &result[tokenizer->GetTextOffset() - word.size()];
        std::ranges::transform(word, to, style == rwsUpper ? UpperCase : LowerCase);
        if (style == rwsFirstCapital) *to = UpperCase(*to);
    }
    return result;
}

void TFormatReservedWordsWizard::Execute() {
    auto& options = ResWordFmtOptions();
    if (!options.DontAskMeAgain && !EditReservedWordStyle(options)) return;
    ChangeLines(Editor, [&](TLines& lines) {
        lines = SplitLines(FormatReservedWords(JoinLines(lines), options.ReservedWordStyle, Editor.Language()));
    });
}

// White space

static void RemoveBlankEnd(TLines& lines) {
    while (!lines.empty() && IsBlank(lines.back()))
        lines.pop_back();
}

void TExpandTabsWizard::Execute() {
    ChangeLines(Editor, [this](TLines& lines) {
        ConvertCodeIndent(lines, Editor.LanguageId(), Editor.Options.BlockIndention, false);
        RemoveBlankEnd(lines);
    });
}

// Of the lines that end within a string only the beginning is code.
static void TrimCode(TLines& lines, TSourceLanguageKind language, bool onlyBlank) {
    const auto inString = LinesInStrings(lines, language);
    for (size_t i = 0; i < lines.size(); i++) {
        const bool endsInString = i + 1 < lines.size() && inString[i + 1];
        if (!endsInString && (!onlyBlank || IsBlank(lines[i]))) lines[i] = TrimRight(lines[i]);
    }
    RemoveBlankEnd(lines);
}

void TOptimalFillTabsWizard::Execute() {
    ChangeLines(Editor, [this](TLines& lines) {
        ConvertCodeIndent(lines, Editor.LanguageId(), Editor.Options.BlockIndention, true);
        TrimCode(lines, Editor.LanguageId(), true);
    });
}

void TTrimWhiteSpaceWizard::Execute() {
    ChangeLines(Editor, [this](TLines& lines) { TrimCode(lines, Editor.LanguageId(), false); });
}

// Code as a string

static std::wstring QuotedLine(const std::wstring& line, TSourceLanguageKind language) {
    const bool isCSharp = language == lanCSharp;
    const wchar_t quote = isCSharp ? L'"' : L'\'';
    std::wstring quoted(1, quote);
    for (const wchar_t c : line) {
        if (c == quote || (isCSharp && c == L'\\')) quoted += isCSharp ? L'\\' : quote;
        quoted += c;
    }
    return quoted + (isCSharp ? L"\\r\\n\"" : L"'#13#10");
}

void TCodeToStringWizard::Execute() {
    const auto selection = Editor.EditorInterface->GetSelRect();
    if (!selection) throw EZERavuvException(L"Nothing selected");
    ChangeLines(Editor, [&](TLines& lines) {
        const int first = selection->Start.Line, last = std::min(selection->LastLine(), int(lines.size()) - 1);
        for (int line = first; line <= last; line++)
            lines[size_t(line)] = QuotedLine(lines[size_t(line)], Editor.LanguageId()) + L" + //" +
                                  std::to_wstring(line - first);
    });
}

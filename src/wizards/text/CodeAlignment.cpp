#include "wizards/text/CodeAlignment.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Indents.h"

// A comment counts as the token that opens it.
static std::wstring_view OpeningOf(const TCodeReader& reader) {
    const auto token = reader.Token();
    if (reader->TokenKind != tkComment) return token;
    return token.substr(0, token.starts_with(L'{') ? 1 : 2);
}

// Of the last one in the line; -1: there is none.
static int ColumnOf(std::wstring_view token, const std::wstring& line, TSourceLanguageKind language) {
    int column = -1;
    TCodeReader reader({line}, language);
    while (reader.Next() != tkEnd && reader->TokenKind != tkInvalid)
        if (OpeningOf(reader) == token) column = reader.Start().Column;
    return column;
}

void AlignTokens(TLines& lines, const std::vector<bool>& inString, TSourceLanguageKind language,
                 std::vector<std::wstring_view> tokens) {
    auto columnIn = [&](std::wstring_view token, size_t line) {
        return inString[line] ? -1 : ColumnOf(token, lines[line], language);
    };
    auto rightmost = [&](std::wstring_view token) {
        int column = -1;
        for (size_t line = 0; line < lines.size(); line++)
            column = std::max(column, columnIn(token, line));
        return column;
    };
    std::ranges::stable_sort(tokens, {}, rightmost);   // from left to right
    for (auto token : tokens) {
        const int column = rightmost(token);
        for (size_t line = 0; line < lines.size(); line++)
            if (const int now = columnIn(token, line); now >= 0)
                lines[line].insert(size_t(now), size_t(column - now), L' ');
    }
}

TCodeAlignmentForm::TCodeAlignmentForm(const std::vector<std::wstring_view>& tokens) : TDialog(L"Align Statements") {
    Name = L"TCodeAlignmentForm";
    for (auto token : AlignmentTokens) {
        auto& box = *Boxes.emplace_back(std::make_unique<TCheckBox>(*this, std::wstring(token)));
        box.Font = {.Bold = true};
        box.Checked = std::ranges::count(tokens, token) > 0;
        Layout.Add(box);
    }
}

std::vector<std::wstring_view> TCodeAlignmentForm::Tokens() const {
    std::vector<std::wstring_view> tokens;
    for (size_t i = 0; i < Boxes.size(); i++)
        if (Boxes[i]->Checked) tokens.push_back(AlignmentTokens[i]);
    return tokens;
}

void TCodeAlignmentForm::Accept() {
    if (Tokens().empty()) throw EZERavuvException(L"No alignment selected");
}

void TCodeAlignmentWizard::Execute() {
    const auto selection = Editor.EditorInterface->GetSelRect();
    if (!selection || selection->LineCount() < 2)
        throw EZERavuvException(L"Please, select multiple lines of text to align");
    static std::vector<std::wstring_view> tokens;   // are offered again
    TCodeAlignmentForm form(tokens);
    if (form.ShowModal() != mrOk) return;
    tokens = form.Tokens();

    TEditBracket edit(Editor, emTextOnly);
    const int first = selection->Start.Line, end = std::min(selection->LastLine() + 1, Editor.LineCount());
    auto inString = LinesInStrings(Editor.Lines(), Editor.LanguageId());
    inString.erase(inString.begin(), inString.begin() + first);
    const auto former = Editor.CopyLines(first, end);
    auto expanded = former;
    for (size_t line = 0; line < former.size(); line++)
        if (!inString[line]) expanded[line] = ExpandLeadingTabs(former[line], Editor.Options.IndentWidth());
    auto lines = expanded;
    AlignTokens(lines, inString, Editor.LanguageId(), tokens);
    for (size_t line = 0; line < lines.size(); line++)
        lines[line] = lines[line] == expanded[line]
                          ? former[line]   // with its tabs
                          : ConvertIndent(lines[line], Editor.Options.IndentWidth(), Editor.Options.UseTabs);
    Editor.ReplaceLines(first, end - first, lines, rtKeep);
}

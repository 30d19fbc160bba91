#include "engine/editor/ModuleEditor.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Collate.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Words.h"

// Commands on the selected lines, or on that of the caret.

std::optional<TTextRange> TModuleEditor::SelectedRange(TColumns columns) const {
    auto selection = columns == clVirtual ? EditorInterface->GetVirtualSelRect() : EditorInterface->GetSelRect();
    if (selection) return selection;
    auto caret = columns == clVirtual ? EditorInterface->GetVirtualCursorPos() : EditorInterface->GetCursorPos();
    return caret ? std::optional(TTextRange{*caret, *caret}) : std::nullopt;
}

TLines TModuleEditor::CopyLines(int first, int end) const {
    int count = LineCount();
    first = std::clamp(first, 0, count);
    return {Lines().begin() + first, Lines().begin() + std::clamp(end, first, count)};
}

static bool IsCommented(const std::wstring& line) { return line.compare(LeadingWhiteSpaceCount(line), 2, L"//") == 0; }

void TModuleEditor::CommentSelection() {
    Writer->EnsureModuleCurrent();
    auto range = SelectedRange();
    if (!range) return;
    TEditBracket edit(*this);
    int first = range->Start.Line, end = range->LastLine() + 1;
    auto lines = CopyLines(first, end);
    if (lines.empty()) return;
    std::wstring title = Options.CommentText;
    if (!IsCommented(lines[0])) {
        for (auto& line : lines)
            line = CommentedLine(line);
        if (!title.empty()) lines.insert(lines.begin(), title);
    } else {
        if (!title.empty() && SameText(Trim(lines[0]), Trim(title))) lines.erase(lines.begin());
        for (auto& line : lines)
            if (IsCommented(line)) line.replace(LeadingWhiteSpaceCount(line), 2, L"  ");
    }
    ReplaceLines(first, end - first, lines);
}

int TModuleEditor::BlockIndentStep(const TTextRange& range) const {
    int line = range.Start.Line, above = line - 1;
    while (line < range.LastLine() && IsBlankLine(line))
        line++;
    while (above >= 0 && IsBlankLine(above))
        above--;
    return IsBlankLine(line) || LineIndent(line) == LineIndent(above) ? 1 : -1;
}

void TModuleEditor::DuplicateLines() {
    Writer->EnsureModuleCurrent();
    auto range = SelectedRange();
    if (!range) return;
    TEditBracket edit(*this, emTextOnly);
    int end = std::min(range->LastLine() + 1, LineCount());
    InsertLines(end, CopyLines(range->Start.Line, end), rtKeep);
}

void TModuleEditor::MoveSelection(int step) {
    Writer->EnsureModuleCurrent();
    bool selected = EditorInterface->HasSelection();
    auto range = SelectedRange(clVirtual);
    if (!range) throw EAbort();
    TEditBracket edit(*this, emTextOnly);
    int first = range->Start.Line, end = range->LastLine() + 1;
    int passed = step > 0 ? end : first - 1;   // the line that comes to the other side
    if (passed < 0 || passed >= LineCount()) throw EAbort();
    TLines line{GetSourceLine(passed)};
    if (step > 0) {
        DeleteSourceLines(passed, 1);
        InsertLines(first, line, rtKeep);
    } else {
        InsertLines(end, line, rtKeep);
        DeleteSourceLines(passed, 1);
    }
    range->Start.Line += step;
    range->End.Line += step;
    if (selected)
        EditorInterface->SetVirtualSelRect(*range);
    else
        EditorInterface->SetVirtualCursorPos(range->Start);
}

void TModuleEditor::MoveSelectionDown() { MoveSelection(1); }
void TModuleEditor::MoveSelectionUp() { MoveSelection(-1); }

void TModuleEditor::SortText() {
    Writer->EnsureModuleCurrent();
    auto range = EditorInterface->GetSelRect();
    if (!range || range->LineCount() < 2) throw EAbort();
    TEditBracket edit(*this, emTextOnly);
    int first = range->Start.Line, end = std::min(range->LastLine() + 1, LineCount());
    auto lines = CopyLines(first, end);
    std::stable_sort(lines.begin(), lines.end(),
                     [](auto& a, auto& b) { return CompareLocaleText(Trim(a), Trim(b)) < 0; });
    ReplaceLines(first, end - first, lines);
    EditorInterface->SetSelRect({{first, 0}, {end, 0}});
}

// The token that a column lies in or behind.
static std::optional<TTextRange> LanguageTokenAt(const std::wstring& line, int lineNr, int column,
                                                 TSourceLanguageKind language) {
    std::optional<TTextRange> found;
    TCodeReader reader({line}, language);
    while (reader.Next() != tkEnd) {
        auto [start, end] = reader.Range();
        if (found && start.Column > column) break;
        found = TTextRange{{lineNr, start.Column}, {lineNr, std::min(end.Column, int(line.size()))}};
        if (end.Column > column) break;
    }
    return found;
}

std::optional<TTextRange> TModuleEditor::GetTokenAt(TTextPos pos, bool languageToken) const {
    auto lines = SplitLines(EditorInterface->GetCodeLines(pos.Line, pos.Line));
    auto line = lines.empty() ? std::wstring() : lines[0];
    if (languageToken && LanguageId() != lanUndefined) return LanguageTokenAt(line, pos.Line, pos.Column, LanguageId());
    auto [start, word] = WordAt(line, size_t(pos.Column));
    if (word.empty()) return {};
    return TTextRange{{pos.Line, int(start)}, {pos.Line, int(start + word.size())}};
}

bool TModuleEditor::SelectTokenAtCursor() {
    if (EditorInterface->HasSelection()) return true;
    auto caret = EditorInterface->GetCursorPos();
    auto token = caret ? GetTokenAt(*caret, Options.SelectLanguageToken) : std::nullopt;
    return token && EditorInterface->SetSelRect(*token);
}

void TModuleEditor::SelectCopy() {
    SelectTokenAtCursor();
    EditorInterface->CopySelection();
}

void TModuleEditor::SelectCut() {
    SelectTokenAtCursor();
    EditorInterface->CutSelection();
}

void TModuleEditor::SelectPaste() {
    SelectTokenAtCursor();
    EditorInterface->PasteSelection();
}

void TModuleEditor::SelectMethodBody() {
    Writer->EnsureModuleCurrent();
    auto body = GetMethodBodyRange();
    if (!body) throw EZERavuvException(L"Cannot select method body at this position");
    EditorInterface->SetSelRect(*body);
}

void TModuleEditor::FindIdentOccurrence(TSearchDirection direction) {
    IdentifierSearch().Search(*EditorInterface, LanguageId(), direction, false);
}

void TModuleEditor::CustomIdentSearch() { IdentifierSearch().Search(*EditorInterface, LanguageId(), sdNext, true); }
void TModuleEditor::ReverseAssignment() { CodeWizards().ReverseAssignments(*this); }

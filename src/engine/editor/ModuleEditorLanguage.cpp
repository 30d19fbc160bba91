#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TextCommands.h"
#include "rtl/text/Indents.h"

// What all languages do alike that have no way of their own.

void TModuleEditor::MoveUp() { MoveItemUp(*this, EntityAtCursor(false)); }
void TModuleEditor::MoveDown() { MoveItemDown(*this, EntityAtCursor(false)); }

void TModuleEditor::PasteEntity() {
    if (auto [member, container] = GetCursorItems(); container) PasteFromClipboard(*this, member, container);
}

static bool IsCommented(const std::wstring& line) { return line.compare(LeadingWhiteSpaceCount(line), 2, L"//") == 0; }

void TModuleEditor::CommentSelection() {
    Writer->EnsureModuleCurrent();
    auto range = SelectedRange(*this);
    if (!range) return;
    TEditBracket edit(*this, emTextOnly);
    int first = range->Start.Line, end = range->LastLine() + 1;
    auto lines = CopyLines(first, end);
    if (lines.empty()) return;
    std::wstring title = Options.CommentText;
    if (!IsCommented(lines[0])) {
        for (auto& line : lines)
            line = CommentedLine(*this, line);
        if (!title.empty()) lines.insert(lines.begin(), title);
    } else {
        if (!title.empty() && SameText(Trim(lines[0]), Trim(title))) lines.erase(lines.begin());
        for (auto& line : lines)
            if (IsCommented(line)) line.replace(LeadingWhiteSpaceCount(line), 2, L"  ");
    }
    const bool isSelected = EditorInterface->HasSelection();
    ReplaceLines(first, end - first, lines);
    if (isSelected) EditorInterface->SetSelRect({{first, 0}, {first + int(lines.size()), 0}});   // for the way back
}

bool TModuleEditor::RunLanguageBlockWizard(const std::wstring& name, const TDictionary&, TSurroundTemplateData& data,
                                           const TTextRange&) {
    if (SameText(name, L"ParenthesesWizard")) {
        data = {L"(", L")>|<", 0, stsSingleLine};
        data.CaretInBody = true;
        return true;
    }
    if (!SameText(name, L"MultiLineWizard")) return false;
    data.Style = stsMultiLine;
    if (!Templates().EditMultiLineTemplate(data)) throw EAbort();
    return true;
}

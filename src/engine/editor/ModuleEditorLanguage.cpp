#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/CodeIndent.h"
#include "rtl/text/Indents.h"

// What all languages do alike that have no way of their own.

void TModuleEditor::MoveUp() { MoveItemUp(*this, EntityAtCursor(false)); }
void TModuleEditor::MoveDown() { MoveItemDown(*this, EntityAtCursor(false)); }

void TModuleEditor::PasteEntity() {
    if (auto [member, container] = GetCursorItems(); container) PasteFromClipboard(*this, member, container);
}

static bool IsCommented(const std::wstring& line) { return line.compare(LeadingWhiteSpaceCount(line), 2, L"//") == 0; }

static std::wstring Uncommented(std::wstring line, const wchar_t* instead) {
    if (IsCommented(line)) line.replace(LeadingWhiteSpaceCount(line), 2, instead);
    return line;
}

// What turns out to continue a string keeps its blanks and gets no others.
static TLines UncommentedLines(const TModuleEditor& editor, int first, int end) {
    auto lines = editor.Lines();
    const auto part = std::span(lines).subspan(size_t(first), size_t(end - first));
    for (auto& line : part)
        line = Uncommented(line, L"");
    const auto inString = LinesInStrings(lines, editor.LanguageId());
    for (int i = first; i < end; i++) {
        if (inString[size_t(i)]) continue;
        const auto line = Uncommented(editor.GetSourceLine(i), L"  ");
        lines[size_t(i)] = IsBlank(line) ? std::wstring()
                                         : ConvertIndent(line, editor.Options.IndentWidth(), editor.Options.UseTabs);
    }
    return {part.begin(), part.end()};
}

// A title goes above the comments, and leaves with them. The caret or the selection stays with the code, so that the next call
// takes this one back.
void TModuleEditor::CommentSelection() {
    Writer->EnsureModuleCurrent();
    auto range = SelectedRange(*this);
    if (!range) return;
    const bool isSelected = EditorInterface->HasSelection();
    TEditBracket edit(*this, emTextOnly);
    const auto title = CommentTitle(*this, Options.CommentText);
    auto isTitle = [&](int line) { return !title.empty() && SameText(Trim(GetSourceLine(line)), Trim(title)); };
    const int first = range->Start.Line, end = std::min(range->LastLine() + 1, LineCount());
    if (first >= end) return;
    if (!IsCommented(GetSourceLine(first))) {
        auto lines = CommentedLines(*this, first, end);
        if (!title.empty()) {
            lines.insert(lines.begin(), title);
            range->Start.Line++;
            range->End.Line++;
        }
        ReplaceLines(first, end - first, lines, rtKeep);
    } else {
        auto lines = UncommentedLines(*this, first, end);
        const bool hasTitle = isTitle(first), isBelowTitle = !hasTitle && first > 0 && isTitle(first - 1);
        if (hasTitle) lines.erase(lines.begin());
        ReplaceLines(first, end - first, lines, rtKeep);
        if (isBelowTitle) DeleteSourceLines(first - 1, 1);
        range->Start.Line -= isBelowTitle;
        range->End.Line -= hasTitle || isBelowTitle;
    }
    isSelected ? void(EditorInterface->SetSelRect(*range)) : EditorInterface->SetCursorPos(range->Start);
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

#include "engine/editor/TextCommands.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Collate.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Words.h"

std::optional<TTextRange> SelectedRange(const TModuleEditor& editor, TColumns columns) {
    auto selection = columns == clVirtual ? editor.EditorInterface->GetVirtualSelRect()
                                          : editor.EditorInterface->GetSelRect();
    if (selection) return selection;
    auto caret = columns == clVirtual ? editor.EditorInterface->GetVirtualCursorPos()
                                      : editor.EditorInterface->GetCursorPos();
    return caret ? std::optional(TTextRange{*caret, *caret}) : std::nullopt;
}

// A selection of one word only says what to rename.
std::unique_ptr<TSelectionScopeItem> SelectionScope(const TModuleEditor& editor) {
    const auto selection = editor.EditorInterface->GetSelRect();
    if (!selection) return nullptr;
    TCodeReader reader(editor.Lines(), editor.LanguageId(), selection->Start);
    const auto kind = reader.Next();
    if (kind == tkEnd || reader.Start() >= selection->End) return nullptr;
    reader.Next();
    const bool isOneToken = reader->TokenKind == tkEnd || reader.Start() >= selection->End;
    if (isOneToken && (kind == tkWord || kind == tkNumber)) return nullptr;
    auto scope = std::make_unique<TSelectionScopeItem>();
    scope->Range = *selection;
    scope->Words = editor.CollectIdentifiers(*selection);
    std::erase_if(scope->Words, [&](auto& word) { return !editor.Language().Validator().IsValidIdentifier(word); });
    return scope;
}

std::wstring CommentTitle(const TModuleEditor& editor, const std::wstring& text) {
    for (auto tokens = CreateCodeTokenizer(text, editor.LanguageId()); tokens->NextToken() != tkEnd;)
        if (tokens->TokenKind != tkComment) return L"// " + text;
    return text;
}

TLines CommentedLines(const TModuleEditor& editor, int first, int end) {
    const auto inString = LinesInStrings(editor.Lines(), editor.LanguageId());
    auto lines = editor.CopyLines(first, end);
    for (size_t i = 0; i < lines.size(); i++) {
        const bool isCode = !inString[size_t(first) + i];
        if (isCode) lines[i] = ExpandLeadingTabs(lines[i], editor.Options.IndentWidth());
        lines[i].replace(0, isCode && LeadingWhiteSpaceCount(lines[i]) >= 2 ? 2 : 0, L"//");
    }
    return lines;
}

void DuplicateLines(TModuleEditor& editor) {
    editor.Synchronizer().EnsureModuleCurrent();
    auto range = SelectedRange(editor);
    if (!range) return;
    TEditBracket edit(editor, emTextOnly);
    int end = std::min(range->LastLine() + 1, editor.LineCount());
    editor.InsertLines(end, editor.CopyLines(range->Start.Line, end), rtKeep);
}

static void MoveSelection(TModuleEditor& editor, int step) {
    editor.Synchronizer().EnsureModuleCurrent();
    bool selected = editor.EditorInterface->HasSelection();
    auto range = SelectedRange(editor, clVirtual);
    if (!range) throw EAbort();
    TEditBracket edit(editor, emTextOnly);
    int first = range->Start.Line, end = range->LastLine() + 1;
    int passed = step > 0 ? end : first - 1;   // the line that comes to the other side
    if (passed < 0 || passed >= editor.LineCount()) throw EAbort();
    TLines line{editor.GetSourceLine(passed)};
    if (step > 0) {
        editor.DeleteSourceLines(passed, 1);
        editor.InsertLines(first, line, rtKeep);
    } else {
        editor.InsertLines(end, line, rtKeep);
        editor.DeleteSourceLines(passed, 1);
    }
    range->Start.Line += step;
    range->End.Line += step;
    if (selected)
        editor.EditorInterface->SetVirtualSelRect(*range);
    else
        editor.EditorInterface->SetVirtualCursorPos(range->Start);
}

void MoveSelectionDown(TModuleEditor& editor) { MoveSelection(editor, 1); }
void MoveSelectionUp(TModuleEditor& editor) { MoveSelection(editor, -1); }

void SortText(TModuleEditor& editor) {
    editor.Synchronizer().EnsureModuleCurrent();
    auto range = editor.EditorInterface->GetSelRect();
    if (!range || range->LineCount() < 2) throw EZERavuvException(L"Please, select multiple lines of text to sort");
    TEditBracket edit(editor, emTextOnly);
    int first = range->Start.Line, end = std::min(range->LastLine() + 1, editor.LineCount());
    auto lines = editor.CopyLines(first, end);
    std::stable_sort(lines.begin(), lines.end(),
                     [](auto& a, auto& b) { return CompareLocaleText(Trim(a), Trim(b)) < 0; });
    editor.ReplaceLines(first, end - first, lines, rtKeep);
    editor.EditorInterface->SetSelRect({{first, 0}, {end, 0}});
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

std::optional<TTextRange> GetTokenAt(const TModuleEditor& editor, TTextPos pos, bool languageToken) {
    auto lines = SplitLines(editor.EditorInterface->GetCodeLines(pos.Line, pos.Line));
    auto line = lines.empty() ? std::wstring() : lines[0];
    if (languageToken && editor.LanguageId() != lanUndefined)
        return LanguageTokenAt(line, pos.Line, pos.Column, editor.LanguageId());
    auto [start, word] = WordAt(line, size_t(pos.Column));
    if (word.empty()) return {};
    return TTextRange{{pos.Line, int(start)}, {pos.Line, int(start + word.size())}};
}

bool SelectTokenAtCursor(TModuleEditor& editor) {
    if (editor.EditorInterface->HasSelection()) return true;
    auto caret = editor.EditorInterface->GetCursorPos();
    auto token = caret ? GetTokenAt(editor, *caret, editor.Options.SelectLanguageToken) : std::nullopt;
    return token && editor.EditorInterface->SetSelRect(*token);
}

void SelectCopy(TModuleEditor& editor) {
    SelectTokenAtCursor(editor);
    editor.EditorInterface->CopySelection();
}

void SelectCut(TModuleEditor& editor) {
    SelectTokenAtCursor(editor);
    editor.EditorInterface->CutSelection();
}

void SelectPaste(TModuleEditor& editor) {
    SelectTokenAtCursor(editor);
    editor.EditorInterface->PasteSelection();
}

void FindIdentOccurrence(TModuleEditor& editor, TSearchDirection direction) {
    IdentifierSearch().Search(*editor.EditorInterface, editor.LanguageId(), direction, false);
}

void CustomIdentSearch(TModuleEditor& editor) {
    IdentifierSearch().Search(*editor.EditorInterface, editor.LanguageId(), sdNext, true);
}
void ReverseAssignment(TModuleEditor& editor) { RunWizard(editor, L"TAssignmentReverser"); }

#include "EditorClient.h"
#include "host/VSClient.h"

void TEditorClient::GiveCode(TEditor* editor, BSTR* code, VARIANT_BOOL* valid) {
    Give(code, editor ? editor->Text() : L"");
    Give(valid, editor);
}

void TEditorClient::GiveCaret(LONG* line, LONG* column, VARIANT_BOOL* valid, bool isVirtual) {
    if (!Front()) return;
    auto pos = Front()->Selection().End;
    if (isVirtual) pos = Front()->ToVirtual(pos);
    *line = pos.Line;
    *column = pos.Column;
    Give(valid, true);
}

void TEditorClient::GiveRange(LONG* line, LONG* column, LONG* endLine, LONG* endColumn, VARIANT_BOOL* valid,
                              bool isVirtual) {
    if (!Front() || Front()->Selection().IsEmpty()) return;
    auto [start, end] = Front()->Selection();
    if (isVirtual) {
        start = Front()->ToVirtual(start);
        end = Front()->ToVirtual(end);
    }
    *line = start.Line;
    *column = start.Column;
    *endLine = end.Line;
    *endColumn = end.Column;
    Give(valid, true);
}

std::wstring TEditorClient::SelectedText() const {
    if (!Front()) return {};
    DWORD from = 0, to = 0;
    Front()->Send(EM_GETSEL, WPARAM(&from), LPARAM(&to));
    return Front()->Text().substr(from, to - from);
}

bool TEditorClient::Select(TTextRange range) {
    if (Front()) Front()->Select(range);
    return Front();
}

bool TEditorClient::SelectVirtual(TTextRange range) {
    return Front() && Select({Front()->FromVirtual(range.Start), Front()->FromVirtual(range.End)});
}

void TEditorClient::Scroll(int top, TTextPos caret) {
    if (Select({caret, caret})) Front()->ScrollTo(top);
}

void TEditorClient::Begin(bool allowReadOnly, const std::wstring& name, BSTR* code, VARIANT_BOOL* valid) {
    auto* editor = Editors.Find(name);
    if (!editor || (editor->ReadOnly() && !allowReadOnly)) return;
    EditedFile = name;
    GiveCode(editor, code, valid);
}

TEditor& TEditorClient::Edited() const {
    auto* editor = Editors.Find(EditedFile);
    if (!editor) throw EError(L"There was no BeginEdit");
    if (editor->ReadOnly()) throw EError(L"The file is read-only");
    return *editor;
}

STDMETHODIMP TEditorClient::GetProjectFiles(BSTR* files) {
    return Do(
        __func__,
        [&] {
            TLines names;
            for (auto& entry : std::filesystem::directory_iterator(Front() ? Front()->File.parent_path() : L"."))
                names.push_back(entry.path().wstring());
            Give(files, JoinLines(names));
        },
        files);
}

STDMETHODIMP TEditorClient::SetClientData(LONG index, BSTR value) {
    static const std::map<int, const wchar_t*> requests = {
        {cdEraseCommands, L"erase commands"}, {cdClearKeyBindings, L"clear key bindings"}, {cdFind, L"find"},
        {cdFindInFiles, L"find in files"},    {cdFindReferences, L"find references"},      {cdRename, L"rename"}};
    return Do(__func__, [&] {
        Received[index] = TextOf(value);
        if (index == cdExplorerTookFocus) Host.ShowTool(htExplorer);
        if (auto request = requests.find(index); request != requests.end())
            Host.Say(std::wstring(L"asked to ") + request->second);
    });
}

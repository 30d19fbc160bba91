#include "wizards/templates/TemplateParamsForm.h"

TLWTemplateMacroForm::TLWTemplateMacroForm(const TDictionary& params)
    : TDialog(L"Code Template Parameters"), Params(params) {
    Name = L"TLWTemplateMacroForm";
    List.Name = L"List";
    List.SortsByClick = false;
    List.Menu = {EditItem};
    Layout = Column(List);

    std::vector<TListView::TRow> rows;
    for (auto& [name, description] : Params)
        rows.push_back({name, description});
    List.Rows = std::move(rows);
    List.ItemIndex = 0;
    List.OnRename = [this](const std::wstring& text) {
        List.Rows.Edit([&](auto& changed) { changed[size_t(*List.ItemIndex)][0] = text; });
    };
    List.OnDoubleClick = [this] { List.EditLabel(); };
    OnShow = [this] { List.EditLabel(); };
}

// The user writes one value after the other, and is done with the last one.
bool TLWTemplateMacroForm::Key(TKey key) {
    const bool isWritten = key == kEnter && List.IsEditing();
    const bool used = TDialog::Key(key);
    if (!isWritten) return used;
    const int next = List.ItemIndex + 1;
    if (next == List.RowCount()) {
        Close(mrOk);
    } else {
        List.ItemIndex = next;
        List.EditLabel();
    }
    return used;
}

TDictionary TLWTemplateMacroForm::GetParameters() const {
    TDictionary params;
    for (size_t i = 0; i < Params.size(); i++)
        params.Add(Params[i].Name, List.Rows->at(i)[0]);
    return params;
}

bool AskTemplateParams(TDictionary& params) {
    TLWTemplateMacroForm form(params);
    if (form.ShowModal() != mrOk) return false;
    params = form.GetParameters();
    return true;
}

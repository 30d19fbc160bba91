#include "dialogs/commands/RenameLocalForm.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/languages/Languages.h"

TLWQRenameLocalForm::TLWQRenameLocalForm(const TLWQRenameLocalData& data) : TDialog(L"Rename in Scope"), Data(data) {
    Name = L"TLWQRenameLocalForm";
    OptionsGroup.Name = L"ShowOptions";
    OptionsGroup.Layout = Column(IncludePrologBox, PlainTextBox);
    Layout = Column(TextEdit, ReplaceCombo, ScopeCombo, OptionsGroup);

    TextEdit.Text = data.Text;
    ReplaceCombo.LoadHistory();
    ReplaceCombo.Text = data.Text;
    ReplaceCombo.SelectAll();
    IncludePrologBox.Enabled = data.CanIncludeProlog;
    IncludePrologBox.Checked = data.CanIncludeProlog && data.IncludeProlog;
    PlainTextBox.Checked = data.PlainText;
    OfferScopes();
    OfferSelection();
}

// The entity at the caret and all that is around it. An implementation goes by the name of its declaration.
void TLWQRenameLocalForm::OfferScopes() {
    TLines texts;
    for (auto* item = Data.Item; item; item = item->GetOwnerItem()) {
        if (auto* routine = dynamic_cast<TProcItem*>(item)) item = &routine->DeclOrSelf();
        Scopes.push_back(item);
        texts.push_back(Format(L"%s:: %s", KindCaption(item->Kind, item->GetLanguageKind()), item->Name));
        if (item->HeaderEndLineValue == TCodeItem::NoHeaderEnd) break;
    }
    ScopeCombo.Items = texts;
    const auto proposed = std::ranges::find(Scopes, Data.DefaultScope);
    const int index = proposed == Scopes.end() ? 0 : int(proposed - Scopes.begin());
    const bool isOwnName = Scopes[size_t(index)]->SameName(Data.Text);   // which is used around it
    ScopeCombo.ItemIndex = std::min(index + isOwnName, int(Scopes.size()) - 1);
}

void TLWQRenameLocalForm::OfferSelection() {
    TextEdit.Enabled = bool(Data.SelectionScope);
    if (!Data.SelectionScope) return;
    Scopes.push_back(Data.SelectionScope.get());
    ScopeCombo.Items.Edit([](auto& texts) { texts.push_back(L"Selected text"); });
    ScopeCombo.ItemIndex = int(Scopes.size()) - 1;
    auto& words = Data.SelectionScope->Words;
    TextEdit.Items = words;
    if (Data.Text.empty() && !words.empty()) TextEdit.Text = L"<select available identifier>";
    TextEdit.SetFocus();
    TextEdit.SelectAll();
}

void TLWQRenameLocalForm::Accept() {
    auto& language = Data.Item->GetLanguage();
    auto check = [&](TTextControl& field) {
        field.SetFocus();
        if (!language.IsReservedWord(*field.Text)) language.Validator().ValidateIdentifier(*field.Text);
    };
    if (Data.SelectionScope) check(TextEdit);
    check(ReplaceCombo);
}

void TLWQRenameLocalForm::Store(TLWQRenameLocalData& data) {
    if (data.SelectionScope) data.Text = TextEdit.Text;
    data.NewName = ReplaceCombo.Text;
    const int scope = ScopeCombo.ItemIndex;
    data.Scope = scope > 0 ? Scopes[size_t(scope)] : data.Item;   // not its declaration
    data.IncludeProlog = IncludePrologBox.Checked;
    data.PlainText = PlainTextBox.Checked;
    ReplaceCombo.AddTextToHistory();
}

bool EditRenameLocal(TLWQRenameLocalData& data) {
    const bool hasChoice = data.SelectionScope && !data.SelectionScope->Words.empty();
    if (data.Text.empty() && !hasChoice) throw EZERavuvException(L"The selection contains no identifier to rename");
    TLWQRenameLocalForm form(data);
    if (form.ShowModal() != mrOk) return false;
    form.Store(data);
    return true;
}

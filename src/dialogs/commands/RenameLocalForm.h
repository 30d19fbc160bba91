#pragma once
#include "engine/EditData.h"
#include "ui/Forms.h"

// Which identifier gets another name, and where: in a routine, in one of its containers or in what is selected.
class TLWQRenameLocalForm : public TDialog {
public:
    explicit TLWQRenameLocalForm(const TLWQRenameLocalData&);
    void Store(TLWQRenameLocalData&);

    TEditCombo TextEdit{*this, L"Text"};
    THistoryCombo ReplaceCombo{*this, L"&Replace with", L"RenameLocal"};
    TComboBox ScopeCombo{*this, L"&Scope"};
    TGroupBox OptionsGroup{*this, L"Replace &Options", true};
    TCheckBox IncludePrologBox{OptionsGroup, L"&Include associated Comments and Attributes"};
    TCheckBox PlainTextBox{OptionsGroup, L"S&earch in Strings, Comments and Directives."};

    void Accept() override;

private:
    void OfferScopes();
    void OfferSelection();
    const TLWQRenameLocalData& Data;
    std::vector<TCodeItem*> Scopes;
};
bool EditRenameLocal(TLWQRenameLocalData&);   // false: the user changed his mind

#pragma once
#include "engine/EditData.h"
#include "ui/Forms.h"

// Asks whether the new name of a Pascal member replaces the old one in its class or in the whole module.
class TLWQPascalRRScopeForm : public TDialog {
public:
    explicit TLWQPascalRRScopeForm(TRenameScopeData&);

    TLabel Explanation;
    TEdit Replace{*this, L"Replace"}, With{*this, L"With"};
    TRadioGroup Scope;
    TGroupBox OptionsGroup{*this, L"Replace Options"};
    TCheckBox PlainText{OptionsGroup, L"&Search in Strings, Comments and Directives."};
    TCheckBox IncludeProlog{OptionsGroup, L"&Include associated Comments and Attributes"};

    void Accept() override;

private:
    TRenameScopeData& Data;
};
bool EditRenameScope(TEditable&);   // a TRenameScopeData

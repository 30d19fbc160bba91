#pragma once
#include "controls/Visibilities.h"
#include "dialogs/EntityDialogs.h"

// Which method of a Pascal class implements one of an interface, under another name.
class TLWResClauseEditorForm : public TDialog {
public:
    explicit TLWResClauseEditorForm(const TResClauseItem&);
    void StoreToItem(TResClauseItem&) const;

    TGroupBox InterfaceGroup{*this, L"Interface"};
    TEditCombo InterfaceNameEdit{InterfaceGroup, L"&Name"}, IntfMethodEdit{InterfaceGroup, L"&Method"};
    TGroupBox ImpByGroup{*this, L"Implemented by"};
    TEditCombo ImpMethodEdit{ImpByGroup, L"M&ethod"};
    TRadioGroup MethodKindGroup{*this, L"Method &kind", {L"&procedure", L"&function"}, -1, 2};
    TGroupBox VisGroup{*this, L"Placing Visibility"};
    TVisibilityCombo VisibilityCombo{VisGroup, L"&Visibility"};

    void Accept() override;

private:
    void Load();
    void TakeKindOf(const TCodeItem* method);
    const TResClauseItem& Item;
    int LoadedKind = -1;   // a method
    TVisibility LoadedVisibility = scDefault;
};

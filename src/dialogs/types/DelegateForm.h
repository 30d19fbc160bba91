#pragma once
#include "controls/Visibilities.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/parameters/ParametersField.h"
#include "ui/toolbars/Panels.h"

class TDelegateItem;

// A delegate type, in both languages.
class TLWDelegateEditorForm : public TDialog {
public:
    explicit TLWDelegateEditorForm(const TDelegateItem&);
    void StoreToItem(TDelegateItem&);

    TEdit EventNameEdit{*this, L"&Name"};
    TTypeNameEdit TypeEdit{*this, L"Return &type"};
    TParametersField Parameters;
    TRadioGroup MethodKindGroup{*this, L"Method kind", {L"&procedure", L"&function", L"m&ethod"}, -1, 2};   // in Pascal
    TComboBox DelegateKindCombo{*this, L"&Kind", {L"Delegate (method pointer)", L"Plain function pointer"}, -1};
    THintImage DelegateKindHint{*this, L"@Plain function pointer|Defines the delegate declaration kind.\r\n\r\n"
                                       L"Delegate: procedure of object\r\n"
                                       L"Plain function pointer: without the \"of object\" keywords\r\n"
                                       L"Method reference: reference to procedure"};
    TVisibilityCombo VisibilityCombo{*this, L"&Visibility"};
    TCheckBox NewBox{*this, L"Ne&w"}, UnsafeBox{*this, L"Unsafe"};   // in C#

    void Update() override;
    void Accept() override;

private:
    void Load();
    const TDelegateItem& Item;
    const bool IsCSharp;
    int LoadedKind = 0, LoadedDelegateKind = -1;
    TVisibility LoadedVisibility = scDefault;
};

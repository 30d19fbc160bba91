#pragma once
#include "controls/Visibilities.h"
#include "engine/EditData.h"
#include "ui/Forms.h"

// Asks what new members take over from those that are pasted as their prototypes.
class TLWQPastePrototypeForm : public TDialog {
public:
    explicit TLWQPastePrototypeForm(TPastePrototypeSettings&);

    TVisibilityCombo Visibility{*this, L"&Visibility", L"<unchanged>"};
    TCheckBox ClearImplementation{*this, L"&Clear method implementation"};
    TCheckBox InheritedCall{*this, L"&Add inherited / base call"};
    TCheckBox OverrideMethods{*this, L"&Make virtual methods override"};
    TCheckBox OverrideProperties{*this, L"Make &properties override"};

    void Accept() override;

private:
    TPastePrototypeSettings& Settings;
};
bool EditPastePrototype(TEditable&);   // a TPastePrototypeSettings

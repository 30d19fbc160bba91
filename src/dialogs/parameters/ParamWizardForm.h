#pragma once
#include "dialogs/parameters/ParamWizard.h"
#include "engine/EditData.h"

// The parameter wizard alone, for commands that add or rename a parameter.
class TLWParamWizardForm : public TDialog {
public:
    explicit TLWParamWizardForm(const TParamWizardData&);
    void Store(TParamWizardData&) const;
    TLWParamWizardFrame Wizard{*this};
    void Accept() override { Wizard.Validate(); }
};
bool RunParamWizard(TEditable&);   // a TParamWizardData

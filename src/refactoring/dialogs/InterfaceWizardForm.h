#pragma once
#include "controls/Visibilities.h"
#include "refactoring/InterfaceWizard.h"
#include "ui/Forms.h"

// Shows how a class will implement the members of an interface.
class TLWQInterfaceWizardForm : public TDialog {
public:
    explicit TLWQInterfaceWizardForm(TLWQInterfaceWizard&);

    TLabel Title;
    TListView Members{*this, {{L"Interface members", 28}, {L"Implementing member", 28}, {L"Wizard Action", 36}}};
    TGroupBox Options{*this, L"&Options", true};
    TVisibilityCombo Visibility{Options, L"&Visibility for new members"};
    TRadioGroup Mode{Options, L"&Implementation mode", {L"Implement implicit", L"Implement explicit"}};
    TComboBox ShowDialog{Options, L"&Show dialog"};

    void StoreOptions();

private:
    void Fill();
    TLWQInterfaceWizard& Wizard;
};
bool EditInterfaceWizardOptions(TEditable&);   // false: the user changed his mind

#pragma once
#include "controls/Visibilities.h"
#include "refactoring/InterfaceWizard.h"
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"

// Shows how a class will implement the members of an interface.
class TLWQInterfaceWizardForm : public TDialog {
public:
    explicit TLWQInterfaceWizardForm(TLWQInterfaceWizard&);

    TLabel Title;
    TListView Members{*this, {{L"Interface members", 28}, {L"Implementing member", 28}, {L"Wizard Action", 36}}};
    TGroupBox Options{*this, L"&Options", true};
    TVisibilityCombo Visibility{Options, L"&Visibility for new members"};
    THintImage VisibilityHint{Options, L"@Visibility for new members|The members that the wizard adds to the\r\n"
                                       L"class get this visibility."};
    TRadioGroup Mode{Options, L"&Implementation mode", {L"Implement implicit", L"Implement explicit"}};
    THintImage ModeHint{Options, L"@Default mapping mode|Implicit members have the name of the interface's.\r\n"
                                 L"Explicit ones name the interface, too, and can only\r\nbe called through it."};
    TComboBox ShowDialog{Options, L"&Show dialog"};
    THintImage ShowDialogHint{Options, L"@Show wizard dialog|When this dialog appears: always, only when members\r\n"
                                       L"that the class has would change, or never."};

    void StoreOptions();

private:
    void Fill();
    TLWQInterfaceWizard& Wizard;
};
bool EditInterfaceWizardOptions(TEditable&);   // false: the user changed his mind

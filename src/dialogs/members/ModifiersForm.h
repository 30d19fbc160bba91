#pragma once
#include "controls/Visibilities.h"
#include "dialogs/members/CSModifiersFrame.h"
#include "refactoring/csharp/ModifiersData.h"

// Which modifiers several C# members get or lose. Each keeps those that stay "unchanged" or greyed here.
class TLWQCSModifiersForm : public TDialog {
public:
    explicit TLWQCSModifiersForm(const TModifiersData&);
    void StoreTo(TModifiersData&) const;

    TVisibilityCombo VisibilityCombo{*this, L"&Visibility", L"unchanged"};
    TLWQCSModifiersFrame ModifiersFrame{*this, true};
    TCheckBox ReadonlyBox{ModifiersFrame.DirectivesGroup, L"Readonly"},
        VolatileBox{ModifiersFrame.DirectivesGroup, L"Volatile"};
    THintPanel Info{*this};
    TLabel Explained{Info, L"Only applicable modifiers are applied.\r\nGrayed options are not applied."};

    void Update() override;

private:
    const TClassifierKind& Classifier;
};
bool EditModifiers(TEditable&);   // a TModifiersData

#pragma once
#include "controls/TypeNameEdit.h"
#include "controls/Visibilities.h"
#include "dialogs/creational/CreationalWizardFrame.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/HintDirectives.h"

// A field or constant of a type, in both languages.
class TLWFieldEditorForm : public TDialog {
public:
    explicit TLWFieldEditorForm(TFieldItem&);
    void StoreToItem(TFieldItem&);

    TPageControl PageControl{*this};
    TPage FieldSheet{PageControl, L"Field"};
    TEdit NameEdit{FieldSheet, L"&Name"};
    TTypeNameEdit TypeEdit{FieldSheet, L"&Type"};
    TEdit InitializerEdit{FieldSheet, L"&Initializer"};
    TRadioGroup FieldKindGroup{FieldSheet, L"&Field Type", {L"Instance Field", L"Static Field", L"Constant"}, -1, 2};
    TGroupBox ModifiersGroup{FieldSheet, L"Modifiers"};
    TCheckBox ReadOnlyBox{ModifiersGroup, L"&Read Only"}, NewBox{ModifiersGroup, L"Ne&w"},
        VolatileBox{ModifiersGroup, L"Vol&atile"}, UnsafeBox{ModifiersGroup, L"&Unsafe"};
    TVisibilitySelector VisibilitySelector{FieldSheet, L"&Visibility"};
    THintDirsButton HintDirsBtn{FieldSheet};
    TCreationalWizardFrame CreationalWizard;

    void Update() override;
    void Accept() override;

private:
    void Load();
    std::wstring SuggestedFieldType() const;
    const TFieldItem& Item;
    const TSourceLanguageKind Language;
    int LoadedKind = -1;   // of a resource string
    TVisibility LoadedVisibility = scDefault;
};

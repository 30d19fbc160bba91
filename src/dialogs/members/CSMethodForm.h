#pragma once
#include "controls/Visibilities.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/members/CSModifiersFrame.h"
#include "dialogs/members/MethodBodyGroup.h"
#include "dialogs/parameters/ParametersField.h"

// A method of a C# type.
class TLWCSMethodEditorForm : public TDialog {
public:
    explicit TLWCSMethodEditorForm(const TMethodInfoItem&);
    void StoreToItem(TMethodInfoItem&);

    TEdit NameEdit{*this, L"&Name"};
    TTypeNameEdit TypeEdit{*this, L"&Type", lanCSharp};
    TParametersField Parameters{*this, L"&Parameters", L"CSParameters"};
    TLWQCSModifiersFrame ModifiersFrame{*this};   // has the kind and the visibility beside its own groups
    TRadioGroup MethodKindGroup{
        ModifiersFrame, L"M&ethod type", {L"&constructor", L"&destructor", L"&operator", L"met&hod"}, -1, 2};
    TComboBox OpPresetCombo;
    TVisibilitySelector VisibilitySelector{ModifiersFrame, L"&Visibility"};
    TCheckBox IsPartialBox{ModifiersFrame.DirectivesGroup, L"Partial"},
        IsAsyncBox{ModifiersFrame.DirectivesGroup, L"As&ync"};
    TMethodBodyGroup ImplementationGroup;

    void Update() override;
    void Accept() override;

private:
    void Load();
    TMethodKind Kind() const;
    bool IsStaticConstructor() const { return Kind() == mkConstructor && ModifiersFrame.GetBinding() == cbStatic; }
    bool TakesParameters() const { return Kind() != mkDestructor && !IsStaticConstructor(); }
    TModifiers Modifiers() const;
    void ApplyKind();
    void ProposeOperands();
    void TakeOperator();
    void CheckKind();

    const TMethodInfoItem& Item;
    const TClassifierKind& Classifier;
    const std::wstring TypeName;   // of the owner, without type parameters
    int LoadedKind = 0;
    TModifiers LoadedModifiers;
};

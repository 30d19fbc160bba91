#pragma once
#include "controls/ParamSpecCombo.h"
#include "engine/CreationalData.h"
#include "refactoring/templates/MethodCombo.h"
#include "ui/Forms.h"

// What a dialog knows at this moment of the member that it describes.
struct TDescribedMember {
    std::wstring Name, TypeName, DefaultValue;
    bool operator==(const TDescribedMember&) const = default;
};

// How a field or property begins and ends: the statements in a constructor and a destructor of its class.
class TCreationalWizardFrame : public TPage {
public:
    // Without data, or where a type has no constructors, the page has no tab.
    TCreationalWizardFrame(TPageControl&, TCreationalWizardData*, std::function<TDescribedMember()> describe);
    void Validate();
    void StoreSettings();

    TButton CompositionBtn{*this, L"Composition (Created)"}, AggregateBtn{*this, L"Aggregate (Reference)"},
        OwnedBtn{*this, L"Owned (Destroyed)"}, DefaultValueBtn{*this, L"Assign default value"},
        ResetBtn{*this, L"Reset"};
    TGroupBox ConstructorGroup{*this, L"Construction"};
    TMethodCombo ConstructorCombo{ConstructorGroup, L"&constructor"};
    TCheckBox ConstructorParamBox{ConstructorGroup, L"&Add to constructor parameter list"};
    TEdit ParamNameEdit{ConstructorGroup, L"&Parameter name"};
    TParamSpecCombo ParamSpecCombo;
    TEdit ConstructorCodeEdit{ConstructorGroup, L"&Initialization code"};
    TButton SuggestCtorBtn{ConstructorGroup, L"..."};
    TGroupBox DestructorGroup{*this, L"Destruction"};
    TMethodCombo DestructorCombo{DestructorGroup, L"&destructor"};
    TEdit DestructorCodeEdit{DestructorGroup, L"&Finalization code"};
    TButton SuggestDtorBtn{DestructorGroup, L"..."};
    TButton CustomizeBtn{*this, L"Customize Creational Wizard..."};

    void Update() override;

private:
    std::wstring Assignment(const std::wstring& value) const;
    void SuggestConstruction();
    void SuggestDestruction();
    void ChooseConstructor(int index);
    void ChooseDestructor(int index);
    void PassAsParameter(bool passes);
    void AssignDefaultValue();

    TCreationalWizardData* const Data;
    const TSourceLanguageKind Language;
    const std::function<TDescribedMember()> Describe;
    TDescribedMember Seen;   // the member when the user looked at this page last
};

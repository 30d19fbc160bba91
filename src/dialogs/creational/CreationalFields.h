#pragma once
#include "controls/ParamSpecCombo.h"
#include "engine/CreationalData.h"
#include "refactoring/templates/MethodCombo.h"
#include "ui/Forms.h"

// The usual ways of a member: what they write into its statements.
void CreateInConstructor(TCreationalWizardMember&, TSourceLanguageKind);
void TakeFromParameter(TCreationalWizardMember&, TSourceLanguageKind);   // a new one of the constructor
void AssignDefaultValue(TCreationalWizardMember&, TSourceLanguageKind);
void FreeInDestructor(TCreationalWizardMember&, TSourceLanguageKind);

bool TakesParameters(const TMethodItem& constructor);   // new ones; not where others decide how it is called
void CheckTakesParameters(const TMethodItem& constructor);

// The statements in a constructor and a destructor for one member.
class TCreationalFields : public TPanel {
public:
    // "describe" says which member that is, with its name and type as they are at this moment.
    TCreationalFields(TControl& owner, TSourceLanguageKind, std::function<TCreationalWizardMember()> describe);
    void SetMethods(TCreationalWizardData&);
    void Show(const TCreationalWizardMember&);
    void StoreTo(TCreationalWizardMember&) const;
    using TWay = void (*)(TCreationalWizardMember&, TSourceLanguageKind);
    void Apply(TWay);
    void CheckConstructor(bool getsParameters);   // whether the language allows it in that type
    bool HasMember = true;
    bool MayPassParameter = true;   // to the constructor that is chosen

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

    void Update() override;

private:
    void SuggestConstruction();
    const TSourceLanguageKind Language;
    const std::function<TCreationalWizardMember()> Describe;
};

#pragma once
#include "controls/ParamSpecCombo.h"
#include "engine/CreationalData.h"
#include "refactoring/templates/MethodCombo.h"
#include "ui/Forms.h"

// Where a member's statements go.
struct TConstructionPlace {
    TSourceLanguageKind Language;
    TLines Names;   // of parameters and variables, which hide the members called so
};

// The usual ways of a member: what they write into its statements.
void CreateInConstructor(TCreationalWizardMember&, const TConstructionPlace&);
void TakeFromParameter(TCreationalWizardMember&, const TConstructionPlace&);   // a new one of the constructor
void AssignDefaultValue(TCreationalWizardMember&, const TConstructionPlace&);
void FreeInDestructor(TCreationalWizardMember&, const TConstructionPlace&);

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
    TConstructionPlace ConstructionPlace() const;   // in the chosen constructor
    using TWay = void (*)(TCreationalWizardMember&, const TConstructionPlace&);
    void Apply(TWay);
    void FollowConstructor();   // another one has other names; what the user has written himself stays
    // Whether that type can have the new one, with the parameters that these members add
    void CheckConstructor(const std::vector<TCreationalWizardMember>&);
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
    const TCreationalWizardData* Data = nullptr;
    struct {
        std::wstring Code;
        std::function<void()> Again;
    } Suggested;
    const TSourceLanguageKind Language;
    const std::function<TCreationalWizardMember()> Describe;
};

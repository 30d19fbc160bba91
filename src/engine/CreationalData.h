#pragma once
#include "engine/DesignerInterface.h"
#include "engine/editor/ItemLists.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/services/ParamLists.h"

// What a constructor and a destructor do with one member of their class.
class TCreationalWizardMember {
public:
    explicit TCreationalWizardMember(TMemberItem& member) : Member(&member) {}

    TMemberItem* Member;
    std::wstring MemberName, MemberType;              // of a member that is being described; empty: the item's own
    std::wstring ConstructionCode, DestructionCode;   // statements; empty: none
    std::wstring ParamName;                           // of a new constructor parameter that the member gets
    TParamModifier ParamModifier = pmNone;

    bool IsConstructorParam() const { return !ParamName.empty(); }
    const std::wstring& GetName() const { return MemberName.empty() ? Member->Name : MemberName; }
    std::wstring GetTypeName() const { return MemberType.empty() ? Member->GetDataName() : MemberType; }
    std::wstring GetDefaultValue() const;   // that a property declares
};

// The constructor and destructor code that members of a class need.
class TCreationalWizardData : public TEditable {
public:
    TCreationalWizardData(TClassItem* item, TDesignerInterface& designer);
    TEditorKind EditorKind() const override { return ekCreationalWizard; }
    std::vector<TPublished> Published() override { return {}; }

    TClassItem* GetClassItem() const { return Item || !OnGetClassItem ? Item : OnGetClassItem(); }
    std::function<TClassItem*()> OnGetClassItem;   // for members of a class that is not known yet
    TDesignerInterface& Designer;
    TItemList ChosenItems;   // that the dialog selects first

    // In the order of construction; destruction goes the other way.
    std::vector<TCreationalWizardMember> Members;
    void AddMembers(TCodeItems kinds);          // the children of the class
    std::wstring GetConstructionCode() const;   // of all members, as lines
    std::wstring GetDestructionCode() const;

    // What receives the code; null: nothing. New ones are not in the class yet.
    TMethodItem *Constructor = nullptr, *Destructor = nullptr;
    bool IsNewConstructor() const { return Constructor && Constructor->Parent == &Candidates; }
    bool IsNewDestructor() const { return Destructor == &NewDestructor; }
    void AddConstructorParams(TProcItem& method) const { AddConstructorParams(method, Members); }
    static void AddConstructorParams(TProcItem&, const std::vector<TCreationalWizardMember>&);
    bool HasConstructorLike(const TMethodItem&) const;   // the class has one that a call can't tell from this

    struct TChoice {
        std::wstring Text;
        TMethodItem* Method;
    };
    using TChoices = std::vector<TChoice>;   // "none" first, and alone where the class can't have any
    TChoices ConstructorChoices();           // new ones of an earlier call are gone then
    TChoices DestructorChoices();

private:
    void FindInheritedConstructors(TClassItem&);
    void AddChoice(TChoices&, const TClassItem&, TCodeItem* method) const;

    TClassItem* Item;
    TCustomCodeItem Candidates;
    TMethodItem &NewDestructor, &NewConstructor;
};

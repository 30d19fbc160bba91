#pragma once
#include "dialogs/creational/CreationalFields.h"

// How the fields and properties of a class begin and end: what its constructor and destructor do with each of them.
class TLWQCreationalWizardForm : public TDialog {
public:
    explicit TLWQCreationalWizardForm(TCreationalWizardData&);
    void StoreTo(TCreationalWizardData&) const;

    class TMemberList : public TListView {
    public:
        using TListView::TListView;
        bool Key(TKey) override;   // its commands come before what the keys do in other lists
    } ListView{*this, {{L"Name", 18}, {L"Construction Code", 60}, {L"Destruction Code", 36}}};
    TLabel MembersLabel{*this, L"M&embers", &ListView};
    TAction CompositionAction, AggregateAction, OwnedAction, DefaultValueAction, AllDefaultValuesAction, MoveDownAction,
        MoveUpAction, ResetAction, ResetAllAction, RemoveAction;
    TToolBar ToolBar;
    TLabel OrderLabel{*this, L"Order is used for constructor, reverse order for destructor"};
    TCreationalFields Fields;
    TButton CustomizeBtn{*this, L"Customize Creational Wizard..."};
    TBox Body() const override { return Column(Layout, Row(CustomizeBtn, Space, Ok, Cancel)); }

    void Update() override;
    void Accept() override;

private:
    using TMember = TCreationalWizardMember;
    template <class F> void Change(const std::vector<int>& rows, F change);
    void ShowMembers();
    void ShowCurrent();
    void MoveTo(int row);
    void Remove();
    void AssignAllDefaultValues();
    void ForgetConstruction();
    std::vector<int> AllRows() const;

    const TSourceLanguageKind Language;
    std::vector<TMember> Members;   // as they are listed
};
bool EditCreationalCode(TEditable&);   // a TCreationalWizardData

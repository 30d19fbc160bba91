#pragma once
#include "engine/pascal/PascalEditor.h"
#include "sourcemodel/services/CodeItemSort.h"
#include "ui/Forms.h"

// Entities in an order that the user changes: one by one, by dragging, or all at once.
class TRearrangeList : public TPanel {
public:
    TRearrangeList(TControl& owner, const TItemList& items, bool showVisibility);
    const TItemList& Items() const { return Order; }
    void SetItems(TItemList);
    void Sort(const TItemCompare&);

    TAction MoveUpAction, MoveDownAction;
    TAction RestoreAction{*this, L"Restore Code Order", 0, [this] { SetItems(CodeOrder); }};
    TToolBar ToolBar{*this, {}};
    TListView List{*this, {{L"", 46}}};
    TEvent<> OnArranged;
    void Offer(TMenu orders, TEvent<> standard);   // in the toolbar and the menu

    void Update() override;

private:
    void MoveTo(int row);
    void ShowItems();
    const TItemList CodeOrder;
    const bool ShowVisibility;
    TItemList Order;
    std::unique_ptr<TAction> StandardAction;
};

// The members of a Pascal type, or the routines of a unit: their declarations on the left, their bodies on the right.
class TLWRearrangeForm : public TDialog {
public:
    TLWRearrangeForm(TCodeItem& container, const TItemList& members, const TItemList& implementations);

    TRearrangeList Interface, Implementation;
    TCheckBox InterfaceBox{*this, L"Rearrange interface"};
    TCheckBox ImplementationBox{*this, L"Rearrange implementation"};
    TCheckBox ReformatBox{*this, L"Reformat interface declarations"};
    TButton DefaultBtn{*this, L"Default"};
    TBox Body() const override { return Column(Layout, Row(DefaultBtn, Space, Ok, Cancel)); }

    void Accept() override;

private:
    void SortInterface();
    void SortImplementation();
    void FollowInterface();
    const bool IsModule;
};

// All members of a C# container.
class TLWQCSRearrangeForm : public TDialog {
public:
    TLWQCSRearrangeForm(TCodeItem& container, const TItemList& members);
    TRearrangeList Members;
};

// False: the user changed his mind.
bool EditOrder(TCodeItem& container, TItemList& members, TItemList& implementations, TSet<TRearrangePart>&);

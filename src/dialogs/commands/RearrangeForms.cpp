#include "dialogs/commands/RearrangeForms.h"
#include "controls/DisplayCache.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "ui/MessageDialog.h"

// The list

TRearrangeList::TRearrangeList(TControl& owner, const TItemList& items, bool showVisibility)
    : TPanel(owner), MoveUpAction(
                         *this, L"Move Up", kCtrl | kUp, [this] { MoveTo(List.ItemIndex - 1); }, TPicture::MoveUp),
      MoveDownAction(
          *this, L"Move Down", kCtrl | kDown, [this] { MoveTo(List.ItemIndex + 1); }, TPicture::MoveDown),
      CodeOrder(items), ShowVisibility(showVisibility), Order(items) {
    Layout = Column(ToolBar, List);
    List.HasHeader = List.SortsByClick = false;
    List.CanDrag = true;
    List.Lines = 14;
    List.OnDragOver = [this](TDrag& drag) {
        drag.May = &drag.From == &List && drag.Row >= 0 && drag.Row != List.ItemIndex;
    };
    List.OnDrop = [this](TDrag& drag) { MoveTo(drag.Row); };
    ShowItems();
    if (!Order.empty()) List.ItemIndex = 0;
}

void TRearrangeList::Offer(TMenu orders, TEvent<> standard) {
    StandardAction = std::make_unique<TAction>(L"Sort", std::move(standard));
    StandardAction->Picture = TPicture::Sort;
    StandardAction->Hint = L"Select command";
    for (TItem item : {TItem(RestoreAction), Line, TItem(MoveUpAction), TItem(MoveDownAction)})
        orders.push_back(item);
    List.Menu = orders;
    ToolBar.SetItems({MoveUpAction, MoveDownAction, Line, {*StandardAction, orders}});
}

void TRearrangeList::ShowItems() {
    std::vector<TListView::TRow> rows;
    for (auto* item : Order) {
        const TCacheItem shown(*item);
        TListView::TRow row{item->GetSignature()};
        row.Picture = shown.Picture;
        if (ShowVisibility) row.More[0] = shown.Visibility;
        rows.push_back(std::move(row));
    }
    List.Rows = std::move(rows);
}

void TRearrangeList::SetItems(TItemList items) {
    auto* current = List.ItemIndex < 0 ? nullptr : Order[size_t(*List.ItemIndex)];
    Order = std::move(items);
    ShowItems();
    const auto place = std::ranges::find(Order, current);
    List.ItemIndex = place == Order.end() ? -1 : int(place - Order.begin());
    OnArranged();
}

void TRearrangeList::Sort(const TItemCompare& compare) {
    auto items = Order;
    std::ranges::stable_sort(items, [&](auto* a, auto* b) { return compare(*a, *b) < 0; });
    SetItems(items);
}

void TRearrangeList::MoveTo(int row) {
    auto items = Order;
    auto* moved = items[size_t(*List.ItemIndex)];
    items.erase(items.begin() + List.ItemIndex);
    items.insert(items.begin() + row, moved);
    SetItems(items);
    List.Reveal(row);
}

void TRearrangeList::Update() {
    const int row = List.ItemIndex;
    MoveUpAction.Enabled = row > 0;
    MoveDownAction.Enabled = row >= 0 && row + 1 < List.RowCount();
    TPanel::Update();
}

// Pascal

static bool HasVisibility(TCodeItem& container) {
    auto* type = dynamic_cast<TClassItem*>(&container);
    return type && type->Classifier().HasMemberVisibility;
}

TLWRearrangeForm::TLWRearrangeForm(TCodeItem& container, const TItemList& members, const TItemList& implementations)
    : TDialog(L"Rearrange Code"), Interface(*this, members, HasVisibility(container)),
      Implementation(*this, implementations, HasVisibility(container)), IsModule(container.Kind == ckModule) {
    Name = L"TLWRearrangeForm";
    Layout = Column(Row(Column(InterfaceBox, Interface), Column(ImplementationBox, Implementation)), ReformatBox);

    auto sorts = [](TRearrangeList& list, const wchar_t* text, auto compare, const wchar_t* hint = L"") {
        TItem item(text, [&list, compare] { list.Sort(compare); });
        item.Action->Hint = hint;
        return item;
    };
    Interface.Offer({sorts(Interface, L"Default class interface", CompareVisibilityKindName,
                           L"Sort on Visibility, (method) Kind, Name"),
                     sorts(Interface, L"Class Interface sorted on Name", CompareVisibilityPlainKindName,
                           L"Sort on Visibility, Kind, Name"),
                     sorts(Interface, L"Sort on Name", CompareItemNames)},
                    [this] { SortInterface(); });
    Implementation.Offer(
        {TItem(L"Use Interface Order", [this] { FollowInterface(); }),
         sorts(Implementation, L"Sort on Name", CompareItemNames),
         sorts(Implementation, L"Default Class Implementation", CompareKindName, L"Sort on Kind, Name")},
        [this] { SortImplementation(); });
    Interface.OnArranged = [this] { InterfaceBox.Checked = true; };
    Implementation.OnArranged = [this] { ImplementationBox.Checked = true; };
    DefaultBtn.OnClick = [this] {
        SortInterface();
        SortImplementation();
        Close(mrOk);
    };
    Interface.List.SetFocus();
}

void TLWRearrangeForm::SortInterface() { Interface.Sort(IsModule ? CompareItemNames : CompareVisibilityKindName); }
void TLWRearrangeForm::SortImplementation() { Implementation.Sort(IsModule ? CompareItemNames : CompareKindName); }

// Bodies whose declarations are not on the left come behind the others.
void TLWRearrangeForm::FollowInterface() {
    auto& declarations = Interface.Items();
    auto placeOf = [&](const TCodeItem& item) {
        auto* declaration = dynamic_cast<const TProcItem&>(item).DeclRef;
        return std::ranges::find(declarations, declaration) - declarations.begin();
    };
    Implementation.Sort([&](const TCodeItem& a, const TCodeItem& b) {
        const auto byPlace = CompareValues(placeOf(a), placeOf(b));
        return byPlace ? byPlace : CompareItemNames(a, b);
    });
}

// In front of all others stand the members that have no visibility written before them.
void TLWRearrangeForm::Accept() {
    if (IsModule) return;
    bool seenVisibility = false, seenOther = false;
    for (auto* item : Interface.Items()) {
        const bool isField = item->Kind == ckField, isDefault = item->Visibility == scDefault;
        const bool changes = isDefault && (seenVisibility || (isField && seenOther));
        seenVisibility = seenVisibility || !isDefault;
        seenOther = seenOther || !isField;
        if (!changes) continue;
        TMessageDialog question(isField
                                    ? L"Fields with default visibility must be placed before all other members,\r\n"
                                      L"Continue and allow visibility to change?"
                                    : L"Members with default visibility must be placed before all other members.\r\n"
                                      L"Continue and allow visibility to change?",
                                mtWarning, {mrYes, mrNo, mrYesToAll});
        question.Check.Visible = false;
        const int answer = question.ShowModal();
        if (answer == mrYesToAll) return;
        if (answer != mrYes) throw EAbort();
    }
}

// C#

TLWQCSRearrangeForm::TLWQCSRearrangeForm(TCodeItem& container, const TItemList& members)
    : TDialog(L"Rearrange Code"), Members(*this, members, HasVisibility(container)) {
    Name = L"TLWQCSRearrangeForm";
    Layout = Column(Members);
    static constexpr std::pair<const wchar_t*, TMemberOrder> orders[] = {
        {L"Sort on Name", moName},
        {L"Sort on Kind, Name", moKind},
        {L"Sort on Kind, Visibility, Name", moKindVisibility},
        {L"Sort on Visibility, Kind, Name", moVisibilityKind},
        {L"Sort on Visibility, Name", moVisibility}};
    TMenu menu;
    auto sort = [this](TMemberOrder order) {
        Members.Sort([order](const TCodeItem& a, const TCodeItem& b) { return CompareCSMembers(a, b, order); });
    };
    for (auto& [text, order] : orders)
        menu.emplace_back(text, [sort, order = order] { sort(order); });
    Members.Offer(menu, [sort] { sort(moName); });
    Members.List.SetFocus();
}

bool EditOrder(TCodeItem& container, TItemList& members, TItemList& implementations, TSet<TRearrangePart>& parts) {
    if (container.IsCSharp()) {
        TLWQCSRearrangeForm form(container, members);
        if (form.ShowModal() != mrOk) return false;
        members = form.Members.Items();
        parts = rpMembers;
        return true;
    }
    TLWRearrangeForm form(container, members, implementations);
    if (form.ShowModal() != mrOk) return false;
    members = form.Interface.Items();
    implementations = form.Implementation.Items();
    parts.Set(rpMembers, form.InterfaceBox.Checked);
    parts.Set(rpImplementations, form.ImplementationBox.Checked);
    parts.Set(rpRewrite, form.ReformatBox.Checked);
    return true;
}

#include "ui/toolbars/FilterBar.h"
#include "ui/toolbars/ActionGroups.h"

TFilterBar::TFilterBar(TControl& owner, const std::vector<TFilter>& filters, std::wstring allHint)
    : TToolBar(owner, {}), ShowAll(
                               *this, L"Show all", 0,
                               [this] {
                                   ShowAllFilters(Group());
                                   OnChange();
                               },
                               TPicture::ShowAll, std::move(allHint)) {
    for (auto& filter : filters) {
        if (filter.BeginsGroup) SecondGroup = Filters.size();
        auto& action = *Filters.emplace_back(
            std::make_unique<TAction>(*this, L"", 0, TEvent<>(), filter.Picture, filter.Hint));
        action.OnExecute = [this, &action] { Choose(action); };
        action.Checked = action.IsFilter = true;
    }
    Refill();
    int size = Desktop->Scaled(20);
    Button = {size, size};
    TakesAll = false;
}

void TFilterBar::Refill() {
    TMenu items;
    bool gap = false;
    for (size_t i = 0; i < Filters.size(); i++) {
        if (i == SecondGroup) gap = !items.empty();
        if (!Filters[i]->Visible) continue;
        if (std::exchange(gap, false)) items.push_back(Line);
        items.push_back(*Filters[i]);
    }
    items.push_back(ShowAll);
    SetItems(std::move(items));
    Update();
}

std::vector<TAction*> TFilterBar::Group() const {
    std::vector<TAction*> group;
    for (auto& filter : Filters)
        group.push_back(filter.get());
    return group;
}

void TFilterBar::Choose(TAction& filter) {
    filter.Checked = !filter.Checked;
    ClickFilter(Group(), filter);
    OnChange();
}

TNeed TFilterBar::Need() const {
    TNeed need = TToolBar::Need();
    (Vertical ? need.Height : need.Width)++;
    return need;
}

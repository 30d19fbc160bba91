#include "ui/controls/Pages.h"
#include <algorithm>

TPage::TPage(TPageControl& owner, std::wstring text) : TPanel(&owner, std::move(text)) {
    owner.Pages.push_back(this);
    Visible = owner.Pages.size() == 1;
}
void TPage::Changed(TAspect aspect) {
    TPanel::Changed(aspect);
    if (aspect == TAspect::Items || aspect == TAspect::Text) Parent()->Changed(TAspect::Items);
}

std::vector<TPage*> TPageControl::Tabs() const {
    std::vector<TPage*> tabs;
    std::copy_if(Pages.begin(), Pages.end(), std::back_inserter(tabs), [](TPage* page) { return *page->HasTab; });
    return tabs;
}
void TPageControl::Changed(TAspect aspect) {
    for (size_t i = 0; i < Pages.size(); i++) {
        if (aspect == TAspect::Bounds) Pages[i]->Place(Inside());
        if (aspect == TAspect::Selected) Pages[i]->Visible = int(i) == PageIndex;
    }
    TControl::Changed(aspect);
}
void TPageControl::Select(int page) {
    PageIndex = page;
    Happened(OnChange);
}
bool TPageControl::Turn(int step) {
    auto tabs = Tabs();
    int next = int(std::find(tabs.begin(), tabs.end(), Page()) - tabs.begin()) + step;
    if (next < 0 || next >= int(tabs.size())) return false;
    Select(int(std::find(Pages.begin(), Pages.end(), tabs[size_t(next)]) - Pages.begin()));
    return true;
}
bool TPageControl::Key(TKey key) { return (key == kRight && Turn(1)) || (key == kLeft && Turn(-1)); }

TRect TPageControl::Inside() const {
    if (!HasTabs) return TControl::Inside();
    int top = LineHeight() + Gap();
    return {Gap(), top, Bounds->Width - 2 * Gap(), Bounds->Height - top - Gap()};
}
TNeed TPageControl::Need() const {
    TNeed most;
    for (auto* page : Pages) {
        TNeed need = page->Need();
        most = {std::max(most.Width, need.Width), std::max(most.Height, need.Height), true, most.GrowsY || need.GrowsY};
    }
    return Around(most);
}

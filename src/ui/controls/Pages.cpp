#include "ui/controls/Pages.h"
#include "ui/Form.h"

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
    Select(IndexOf(tabs[size_t(next)]));
    return true;
}

// Windows can't move the tabs of a control that exists.
void TPageControl::SetTabSide(TTabSide side) {
    if (side == Side) return;
    Side = side;
    if (Window) {
        ReleaseWindows();
        Parent()->Changed(TAspect::Children);
        if (auto* focused = Form().Focused) focused->SetFocus();
    }
    Form().Rearrange();
}

void TPageControl::Open(TPage& page) {
    Changed(TAspect::Children);
    Changed(TAspect::Items);
    PageIndex = IndexOf(&page);
    Form().Rearrange();
}

void TPageControl::Remove(TPage& page) {
    int index = IndexOf(&page), last = int(Pages.size()) - 2;
    page.ReleaseWindows();
    Pages.erase(Pages.begin() + index);
    int selected = index < PageIndex ? PageIndex - 1 : std::min(*PageIndex, last);
    PageIndex = std::max(selected, 0);
    Changed(TAspect::Items);
    Changed(TAspect::Selected);   // it is another page, even where the index is the same
}

void TPageControl::Drop(int from, int to) {
    auto* selected = Page();
    auto* moved = Pages[size_t(from)];
    Pages.erase(Pages.begin() + from);
    Pages.insert(Pages.begin() + to, moved);
    Changed(TAspect::Items);
    PageIndex = IndexOf(selected);
    Happened(OnChange);
}

bool TPageControl::Key(TKey key) { return (key == kRight && Turn(1)) || (key == kLeft && Turn(-1)); }

TRect TPageControl::Inside() const {
    if (!HasTabs) return TControl::Inside();
    int border = Form().Style == TForm::TStyle::Embedded ? 3 : Gap(), tabs = LineHeight() * TabRows;
    TRect r{border, border, Bounds->Width - 2 * border, Bounds->Height - 2 * border};
    if (Side == TTabSide::Top) r.Top += tabs;
    if (Side == TTabSide::Left) r.Left += tabs;
    bool across = Side == TTabSide::Top || Side == TTabSide::Bottom;
    (across ? r.Height : r.Width) -= tabs;
    return r;
}
TNeed TPageControl::Need() const {
    TNeed most;
    for (auto* page : Pages) {
        TNeed need = page->Need();
        most = {std::max(most.Width, need.Width), std::max(most.Height, need.Height), true, most.GrowsY || need.GrowsY};
    }
    return Around(most);
}

#pragma once
#include "ui/controls/Groups.h"
#include <algorithm>

class TPage : public TPanel {
public:
    TPage(class TPageControl& owner, std::wstring text);
    TProperty<bool, TAspect::Items> HasTab{*this, true};   // without it the user can't choose the page
    void Changed(TAspect) override;
};

enum class TTabSide { Top, Bottom, Left, Right };

class TPageControl : public TControl {
public:
    explicit TPageControl(TControl& owner) : TControl(&owner, {}) {}
    TProperty<int, TAspect::Selected> PageIndex{*this};
    std::vector<TPage*> Pages;
    TProperty<bool, TAspect::Visible> HasTabs{*this, true};   // false: the program alone changes the page
    std::vector<TPage*> Tabs() const;                         // the pages with a tab
    TPage* Page() const { return Pages.empty() ? nullptr : Pages[size_t(PageIndex)]; }
    int TabRows = 1;   // as many as its window needs for them
    TTabSide TabSide() const { return Side; }
    void SetTabSide(TTabSide);

    // While the form is open, pages can come and go.
    void Open(TPage&);     // a new one, once all is in it; it is selected
    void Remove(TPage&);   // and then it can be destroyed; the next one takes its place

    void Select(int page);
    bool Turn(int step);    // to the next tab; false: there is none
    bool CanDrag = false;   // the user can drag a tab to the place of another one
    void Drop(int from, int to);
    TEvent<> OnTabDoubleClick;   // on the selected one

    std::vector<TControl*> Children() const override { return {Pages.begin(), Pages.end()}; }
    bool Key(TKey) override;
    bool TabStop() const override { return HasTabs; }
    TRect Inside() const override;
    TNeed Need() const override;
    void Changed(TAspect) override;

private:
    int IndexOf(const TPage* page) const { return int(std::find(Pages.begin(), Pages.end(), page) - Pages.begin()); }
    TTabSide Side = TTabSide::Top;
};

#pragma once
#include "ui/controls/Groups.h"

class TPage : public TPanel {
public:
    TPage(class TPageControl& owner, std::wstring text);
    TProperty<bool, TAspect::Items> HasTab{*this, true};   // without it the user can't choose the page
    void Changed(TAspect) override;
};

class TPageControl : public TControl {
public:
    explicit TPageControl(TControl& owner) : TControl(&owner, {}) {}
    TProperty<int, TAspect::Selected> PageIndex{*this};
    std::vector<TPage*> Pages;
    bool HasTabs = true;                // false: the program alone changes the page
    std::vector<TPage*> Tabs() const;   // the pages with a tab
    TPage* Page() const { return Pages.empty() ? nullptr : Pages[PageIndex]; }
    void Select(int page);
    bool Turn(int step);   // to the next tab; false: there is none

    std::vector<TControl*> Children() const override { return {Pages.begin(), Pages.end()}; }
    bool Key(TKey) override;
    bool TabStop() const override { return HasTabs; }
    TRect Inside() const override;
    TNeed Need() const override;
    void Changed(TAspect) override;
};

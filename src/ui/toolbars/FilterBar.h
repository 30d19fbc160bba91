#pragma once
#include "ui/toolbars/ToolBar.h"

// Buttons that choose what a view shows, and a last one that shows all. Any number of them can be down.
class TFilterBar : public TToolBar {
public:
    struct TFilter {
        TPicture Picture;
        std::wstring Hint;
        bool BeginsGroup = false;   // there is a gap before it, or before the next one that can be seen
    };
    TFilterBar(TControl& owner, const std::vector<TFilter>& filters, std::wstring allHint);
    TAction& Filter(size_t i) { return *Filters[i]; }   // its state is silent; the user's choice tells OnChange
    const TAction& Filter(size_t i) const { return *Filters[i]; }
    TAction ShowAll;

    TNeed Need() const override;

protected:
    void Refill();   // filters were shown or hidden

private:
    void Choose(TAction&);
    std::vector<TAction*> Group() const;
    std::vector<std::unique_ptr<TAction>> Filters;
    size_t SecondGroup = 0;   // begins here
};

#pragma once
#include "ui/Painted.h"

// Shows actions as flat buttons. What does not fit is in a menu at its end.
class TToolBar : public TPaintedControl {
public:
    TToolBar(TControl& owner, TMenu items) : TPaintedControl(owner), Items(std::move(items)) {}
    const TMenu Items;
    TRect PlaceOf(const TAction&) const;   // empty when it is in the menu

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override;
    void Leave() override;
    THint HintAt(TPoint) const override;
    void Update() override;
    void Changed(TAspect) override;
    TNeed Need() const override;
    std::vector<TControl*> Children() const override;

private:
    int WidthOf(const TItem&) const;
    int ItemAt(TPoint) const;   // Items.size(): the menu at the end; -1: none
    void Arrange();
    std::vector<TRect> Places;   // of the items and of the menu at the end
    int Hot = -1, Down = -1;     // the items under the mouse and under its pressed button
    bool InMenu = false;
};

#pragma once
#include "ui/controls/Splitter.h"

// A splitter whose button hides the control beside it, and brings it back.
class TShutter : public TSplitter {
public:
    // The control stands in the cell before the shutter, or in the one after it.
    TShutter(TControl& owner, TControl& target, bool isAfter, bool across, std::wstring description)
        : TSplitter(owner, across), Target(target), IsAfter(isAfter), Description(std::move(description)) {}
    bool Closed() const { return !Target.Visible; }
    void SetClosed(bool);
    void Click() override;   // closes or opens it, and tells OnClick

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override;
    void Move(TPoint, bool pressed) override;
    void Leave() override { SetHot(false); }
    TMouseCursor CursorAt(TPoint) const override;
    THint HintAt(TPoint) const override;
    std::wstring State() const override;
    void SetState(const std::wstring&) override;
    TNeed Need() const override;
    void Place(TRect) override;

private:
    TRect ButtonPlace() const;
    void SetHot(bool);
    bool PointsBack() const { return Closed() == IsAfter; }   // the arrow: up or to the left
    TControl& Target;
    const bool IsAfter;
    const std::wstring Description;   // of the control, for the hint
    bool Hot = false, Pressed = false;
};

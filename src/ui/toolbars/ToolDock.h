#pragma once
#include "ui/toolbars/ToolBar.h"

// The toolbars that it owns, side by side in rows. The user drags them by their grips to other places and rows.
class TToolDock : public TPaintedControl {
public:
    explicit TToolDock(TControl& owner) : TPaintedControl(owner) {}
    struct TDocked {
        TToolBar* Bar;
        int Row = 0, Pos = 0;   // Pos: where it wants to begin, at 96 dpi
        TRect Place = {};       // with its grip
    };
    std::vector<TDocked> Bars;                    // row by row, from left to right
    void Dock(TToolBar&, int row, int pos = 0);   // puts or moves it there; rows without toolbars vanish

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override { Dragged = nullptr; }
    TMouseCursor CursorAt(TPoint) const override;
    void Update() override;
    void Changed(TAspect) override;
    void Fit(int width) override;
    TNeed Need() const override { return {Desktop->Scaled(60), Height, true}; }
    std::vector<TControl*> Children() const override;

private:
    using TBars = std::vector<TDocked>::iterator;
    void Arrange();
    int ArrangeRow(TBars first, TBars last, int top);   // returns its height
    int WidestIn(TBars first, TBars last) const;
    const TDocked* GripAt(TPoint) const;
    int Height = 0;
    int Length = 0;   // of all items that could be seen last
    TToolBar* Dragged = nullptr;
    int DragOffset = 0;
};

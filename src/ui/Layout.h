#pragma once
#include "ui/Desktop.h"
#include <vector>

struct TNeed {
    int Width = 0, Height = 0;
    bool GrowsX = false, GrowsY = false;
};

// A control, a row or column of boxes, or (empty) room that grows.
// The order of the controls in it is their tab order.
class TBox {
public:
    TBox() = default;
    TBox(const TControl& control) : Control(const_cast<TControl*>(&control)) {}   // of a form that may be const
    TBox(bool across, std::vector<TBox> cells) : Across(across), Cells(std::move(cells)) {}

    void Add(TBox cell) { Cells.push_back(std::move(cell)); }
    void AddBesideLast(TBox cell);   // at the right end of its row
    void Fit(int width) const;       // what stands in columns hears how wide it will be, as its height may depend on it
    TNeed Need(int label = 0) const;   // label: least width of a leading label
    // least: width of a control that doesn't grow
    void Arrange(TRect room, int label = 0, int least = 0) const;
    void Collect(std::vector<TControl*>&) const;
    bool IsShown() const;   // something of it is visible, or it is mere room

private:
    std::vector<const TBox*> Shown() const;
    static bool IsButton(const TBox&);
    static int WidestButton(const std::vector<const TBox*>& cells);
    int Label() const;   // width of the label this box begins with
    std::vector<int> Labels(int label) const;
    void ArrangeControl(TRect room, int label, int least) const;

    TControl* Control = nullptr;
    bool Across = false;
    std::vector<TBox> Cells;
};

template <class... C> TBox Row(const C&... cells) { return {true, {TBox(cells)...}}; }
template <class... C> TBox Column(const C&... cells) { return {false, {TBox(cells)...}}; }
inline const TBox Space;
int Gap();           // the distance between controls; everything scales with the dialog font
int LineHeight();    // of a button
int FieldHeight();   // of an edit or combo box

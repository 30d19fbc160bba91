#include "ui/controls/Splitter.h"
#include <algorithm>

TNeed TSplitter::Need() const { return Across ? TNeed{-Gap(), 0, false, true} : TNeed{0, -Gap(), true, false}; }

void TSplitter::Share(int& first, int& second, int leastFirst, int leastSecond) {
    Both = first + second;
    if (Part >= 0) first = std::max(leastFirst, std::min(Both * Part / 1000, Both - leastSecond));
    First = first;
    second = Both - first;
}

void TSplitter::Move(TPoint p, bool pressed) {
    int moved = Across ? p.X - PressedAt.X : p.Y - PressedAt.Y;
    if (pressed && moved && Both) Part = std::clamp(((First + moved) * 1000 + Both / 2) / Both, 0, 1000);
}

// The gap lies before the place after it.
void TSplitter::Place(TRect r) {
    (Across ? r.Left : r.Top) -= Gap();
    (Across ? r.Width : r.Height) = Gap();
    TPaintedControl::Place(r);
}

void TSplitter::Changed(TAspect aspect) {
    TPaintedControl::Changed(aspect);
    if (aspect == TAspect::Scrolled) Parent()->Changed(TAspect::Bounds);
}

void TSplitter::Paint(TCanvas& canvas) const {
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Face));
    const int dots = 5, step = 4;
    for (int i = 0; i < dots; i++) {
        int along = (i - dots / 2) * step;
        canvas.Fill({Area.Width / 2 - 1 + (Across ? 0 : along), Area.Height / 2 - 1 + (Across ? along : 0), 2, 2},
                    Color(TShade::Line));
    }
}

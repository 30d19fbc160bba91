#include "ui/controls/Splitter.h"
#include <algorithm>

TNeed TSplitter::Need() const { return Across ? TNeed{-Gap(), 0, false, true} : TNeed{0, -Gap(), true, false}; }

int TSplitter::WantedFirst(int needed) const {
    if (Size > 0) return Keeps == TKeeps::First ? *Size : Both - Size;
    return Part >= 0 ? Both * Part / 1000 : needed;
}

void TSplitter::Share(int& first, int& second, int leastFirst, int leastSecond) {
    Both = first + second;
    const int least = leastFirst + leastSecond;
    if (Both < least)
        first = std::max(0, Both) * leastFirst / least;   // each has to do with less
    else
        first = std::max(leastFirst, std::min(WantedFirst(first), Both - leastSecond));
    First = first;
    second = Both - first;
}

void TSplitter::Move(TPoint p, bool pressed) {
    const int moved = Across ? p.X - PressedAt.X : p.Y - PressedAt.Y;
    if (!pressed || !moved || !Both) return;
    const int first = std::clamp(First + moved, 0, Both);
    if (Keeps == TKeeps::Part)
        Part = (first * 1000 + Both / 2) / Both;
    else
        Size = std::max(1, Keeps == TKeeps::First ? first : Both - first);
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

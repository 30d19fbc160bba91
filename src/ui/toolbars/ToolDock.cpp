#include "ui/toolbars/ToolDock.h"
#include "ui/Form.h"
#include "ui/toolbars/ThemePaint.h"
#include <algorithm>

static int GripWidth() { return Desktop->Scaled(8); }

void TToolDock::Dock(TToolBar& bar, int row, int pos) {
    std::erase_if(Bars, [&](auto& docked) { return docked.Bar == &bar; });
    if (row < 0)
        for (auto& docked : Bars)
            docked.Row++;
    Bars.push_back({&bar, std::max(row, 0), pos});
    std::stable_sort(Bars.begin(), Bars.end(),
                     [](auto& a, auto& b) { return std::pair(a.Row, a.Pos) < std::pair(b.Row, b.Pos); });
    int count = -1, last = -1;
    for (auto& docked : Bars) {
        if (docked.Row != last) count++;
        last = docked.Row;
        docked.Row = count;
    }
    Form().Rearrange();
}

static int FullWidth(const TToolDock::TDocked& docked) { return GripWidth() + docked.Bar->FullLength(); }

// How wide a toolbar can be where not all have the room that they need: those that need less than their share leave the rest
// to the others.
int TToolDock::WidestIn(TBars first, TBars last) const {
    std::vector<int> widths;
    std::transform(first, last, std::back_inserter(widths), FullWidth);
    std::ranges::sort(widths);
    int room = Area.Width, others = int(widths.size()), share = room;
    for (const int width : widths) {
        share = room / others;
        if (width > share) break;
        room -= width;
        others--;
    }
    const int least = GripWidth() + 2 * Desktop->PictureSize();
    return std::max(share, least);
}

int TToolDock::ArrangeRow(TBars first, TBars last, int top) {
    const int widest = WidestIn(first, last);
    int left = Area.Width, height = 0, end = 0;
    for (auto bar = first; bar != last; bar++) {
        bar->Place.Width = std::min(FullWidth(*bar), widest);
        left -= bar->Place.Width;
    }
    left = std::max(0, left);   // so much can still stand free
    for (auto bar = first; bar != last; bar++) {
        int free = std::clamp(Desktop->Scaled(bar->Pos) - end, 0, left);
        left -= free;
        if (bar->Bar->Stretches) bar->Place.Width += std::exchange(left, 0);
        bar->Place.Left = end + free;
        end = bar->Place.Left + bar->Place.Width;
        bar->Bar->Fit(bar->Place.Width - GripWidth());
        height = std::max(height, bar->Bar->Need().Height);
    }
    for (auto bar = first; bar != last; bar++) {
        bar->Place.Top = top;
        bar->Place.Height = height;
    }
    return height;
}

// A toolbar that shows or hides a field meanwhile has the form arranged anew, and so comes here again.
void TToolDock::Arrange() {
    int height = 0;
    for (auto first = Bars.begin(); first != Bars.end();) {
        auto last = std::find_if(first, Bars.end(), [&](auto& bar) { return bar.Row != first->Row; });
        auto shown = std::stable_partition(first, last, [](auto& bar) { return bool(bar.Bar->Visible); });
        height += ArrangeRow(first, shown, height);
        first = last;
    }
    Height = height;
}

// Other items are seen now: the toolbars need more room, or less.
void TToolDock::Update() {
    int length = 0;
    for (auto& docked : Bars)
        if (docked.Bar->Visible) length += docked.Bar->FullLength();
    if (std::exchange(Length, length) != length) Form().Rearrange();
}

void TToolDock::Fit(int width) {
    Area.Width = width;
    Arrange();
}

void TToolDock::Changed(TAspect aspect) {
    TPaintedControl::Changed(aspect);
    if (aspect != TAspect::Bounds) return;
    Arrange();
    for (auto& [bar, row, pos, place] : Bars)
        if (bar->Visible) bar->Place({place.Left + GripWidth(), place.Top, place.Width - GripWidth(), place.Height});
    TPaintedControl::Changed(TAspect::Items);
}

std::vector<TControl*> TToolDock::Children() const {
    std::vector<TControl*> bars;
    for (auto& docked : Bars)
        bars.push_back(docked.Bar);
    return bars;
}

const TToolDock::TDocked* TToolDock::GripAt(TPoint p) const {
    for (auto& docked : Bars)
        if (docked.Bar->Visible && docked.Place.Holds(p)) return &docked;   // all but the grip belongs to the toolbar
    return nullptr;
}

void TToolDock::Press(TPoint p, TKey) {
    auto* docked = GripAt(p);
    Dragged = docked ? docked->Bar : nullptr;
    if (docked) DragOffset = p.X - docked->Place.Left;
}

void TToolDock::Move(TPoint p, bool pressed) {
    auto dragged = std::find_if(Bars.begin(), Bars.end(), [&](auto& docked) { return docked.Bar == Dragged; });
    if (!pressed || dragged == Bars.end()) return;
    int row = p.Y < 0 ? -1 : Bars.back().Row + 1, pos = std::max(0, (p.X - DragOffset) * 96 / Desktop->Dpi);
    for (auto& docked : Bars)
        if (p.Y >= docked.Place.Top && p.Y < docked.Place.Top + docked.Place.Height) row = docked.Row;
    bool alone = std::count_if(Bars.begin(), Bars.end(), [&](auto& docked) { return docked.Row == dragged->Row; }) == 1;
    bool stays = alone && ((row < 0 && !dragged->Row) || (row > Bars.back().Row && dragged->Row == Bars.back().Row));
    if (stays) row = dragged->Row;
    if (row != dragged->Row || pos != dragged->Pos) Dock(*Dragged, row, pos);
}

TMouseCursor TToolDock::CursorAt(TPoint p) const {
    return Dragged || GripAt(p) ? TMouseCursor::Move : TMouseCursor::Arrow;
}

void TToolDock::Paint(TCanvas& canvas) const {
    PaintSurface(canvas, {0, 0, Area.Width, Area.Height}, TSurface::Dock);
    for (auto& docked : Bars) {
        if (!docked.Bar->Visible) continue;
        PaintSurface(canvas, docked.Place, TSurface::Bar);
        PaintGrip(canvas, {docked.Place.Left, docked.Place.Top, GripWidth(), docked.Place.Height});
    }
}

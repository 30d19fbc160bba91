#include "dialogs/commands/UnitList.h"
#include "rtl/text/Format.h"

static const int MostColumns = 5;

TUnitList::TUnitList(TControl& owner) : TListView(owner, {{L"Unit", 64}}) {
    Name = L"Columns";
    HasHeader = SortsByClick = false;
}

TMenu TUnitList::ColumnsMenu() {
    TMenu menu;
    for (int count = 1; count <= MostColumns; count++) {
        const auto text = count == 1 ? L"1 column" : Format(L"%d columns", count);
        TItem item(text, [this, count] { Across = count; });
        item.Action->IsRadio = true;
        item.Action->Checked = count == Across;
        menu.push_back(item);
    }
    return menu;
}

std::wstring TUnitList::State() const { return std::to_wstring(Across == 1 ? 0 : *Across); }

void TUnitList::SetState(const std::wstring& state) {
    wchar_t* end;
    const long count = wcstol(state.c_str(), &end, 10);
    if (end != state.c_str() && !*end) Across = int(std::clamp(count, 1L, long(MostColumns)));
}

// Where the columns stand

int TUnitList::HeaderHeight() const { return (1 - Across) * ColumnHeight(); }

TPoint TUnitList::Unfolded(TPoint p) const {
    if (Across == 1) return p;
    const int column = std::clamp(p.X / ColumnWidth(), 0, Across - 1);
    const TPoint place{p.X, HeaderHeight() + column * ColumnHeight() + p.Y};
    const TPoint behindAll{p.X, RowCount() * RowHeight()};   // stays there when it is unfolded again
    return p.Y < ColumnHeight() && RowAt(place) >= 0 ? place : behindAll;
}

TRect TUnitList::LabelRect(int row) const {
    if (Across == 1) return TListView::LabelRect(row);
    const int place = row - Top;
    return {place / LinesShown() * ColumnWidth(), place % LinesShown() * RowHeight(), ColumnWidth(), RowHeight()};
}

TPoint TUnitList::MenuPoint() const {
    return Across > 1 && Current() < 0 ? TPoint{RowHeight(), RowHeight()} : TListView::MenuPoint();
}

TNeed TUnitList::Need() const {
    TNeed need = TListView::Need();
    const int border = 2;
    need.Height = Lines * RowHeight() + border;
    return need;
}

// By whole columns, so that each name keeps its line.
void TUnitList::ScrollTo(int row) {
    if (Across == 1) return TListView::ScrollTo(row);
    const int lines = LinesShown();
    const int column = (row > Top ? row + lines - 1 : row) / lines;
    Top = std::clamp(column, 0, std::max(0, ColumnsFilled() - Across)) * lines;
}

TPaintedControl::TScroll TUnitList::Scroll() const {
    auto scroll = TListView::Scroll();
    if (Across > 1) scroll.Count = ColumnsFilled() * LinesShown();
    return scroll;
}

bool TUnitList::Key(TKey key) {
    const TKey pressed = key & ~(kShift | kCtrl);
    if (Across == 1 || (pressed != kLeft && pressed != kRight)) return TListView::Key(key);
    Pick(Current() + (pressed == kLeft ? -LinesShown() : LinesShown()), key);
    return true;
}

// How they look

std::wstring TUnitList::ReadingOf(int row) const { return ShowsPaths() ? TListView::ReadingOf(row) : LabelOf(row); }

void TUnitList::Paint(TCanvas& canvas) const {
    if (Across == 1) return TListView::Paint(canvas);
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Window));
    const int end = std::min(RowCount(), Top + Across * LinesShown());
    for (int row = Top; row < end; row++) {
        const TRect cell = LabelRect(row);
        if (IsMarked(row))
            canvas.Fill(cell, HasKeys() ? HotColor(30) : Mix(Color(TShade::Line), Color(TShade::Window), 40));
        if (HasKeys() && row == Current()) canvas.Outline(cell, HotColor(60));
        PaintRow(canvas, row);
    }
}

void TUnitList::PaintRow(TCanvas& canvas, int row) const {
    PaintLabel(canvas, row);
    if (!ShowsPaths()) return;
    TRect place = TRowView::TextRect(row);
    const int before = Desktop->Measure(LabelOf(row), Font).Width + Desktop->Scaled(8);
    place.Left += before;
    place.Width -= before;
    if (place.Width > 0) PaintText(canvas, place, Rows->at(size_t(row)).at(1), {.Color = Faint(), .Back = BackOf(row)});
}

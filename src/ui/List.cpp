#include "ui/List.h"

static bool IsNumber(const std::wstring& s) { return !s.empty() && s.find_first_not_of(L"0123456789") == std::wstring::npos; }

// Numbers stand before texts, and those as in a dictionary.
static bool Less(const std::wstring& a, const std::wstring& b) {
    bool numbers = IsNumber(a);
    if (numbers != IsNumber(b)) return numbers;
    if (numbers && a.size() != b.size()) return a.size() < b.size();
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [](wchar_t x, wchar_t y) { return UpperCase(x) < UpperCase(y); });
}

void TListView::Select(int row) {
    ItemIndex = row;
    Happened(OnChange);
}

void TListView::Changed(TAspect aspect) {
    if (aspect == TAspect::Items) {
        if (Sort()) return;   // that came here again
        Marks.resize(Rows->size());
        if (ItemIndex >= RowCount()) ItemIndex = -1;
    }
    TRowView::Changed(aspect);
}

bool TListView::Sort() {
    int column = abs(SortBy) - 1;
    auto before = [&](const TRow& a, const TRow& b) {
        return SortBy > 0 ? Less(a[column], b[column]) : Less(b[column], a[column]);
    };
    if (!SortBy || std::is_sorted(Rows->begin(), Rows->end(), before)) return false;

    std::vector<int> order;
    for (int row = 0; row < RowCount(); row++) order.push_back(row);
    std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return before(Rows->at(a), Rows->at(b)); });

    Marks.resize(order.size());
    std::vector<bool> marks;
    int current = -1;
    Rows.Edit([&](std::vector<TRow>& rows) {
        std::vector<TRow> sorted;
        for (int row : order) {
            if (row == ItemIndex) current = int(sorted.size());
            marks.push_back(Marks[row]);
            sorted.push_back(std::move(rows[row]));
        }
        rows = std::move(sorted);
    });
    ItemIndex = current;
    Marks = marks;
    return true;
}

TRect TListView::CellRect(int row, size_t column) const {
    int unit = Desktop->Measure(L"x", Font).Width, needed = 0;
    for (auto& each : Columns) needed += each.Chars * unit;
    int spare = std::max(0, Area.Width - needed);
    TRect r = RowRect(row);
    for (size_t i = 0; i < column; i++) r.Left += Columns[i].Chars * unit + (i ? 0 : spare);
    r.Width = Columns[column].Chars * unit + (column ? 0 : spare);
    return r;
}

void TListView::PaintRow(TCanvas& canvas, int row) const {
    if (OnPaintRow) return OnPaintRow(canvas, row, RowRect(row));
    auto& cells = Rows->at(row);
    const TEntry others{.Color = Faint()};
    for (size_t i = 0; i < Columns.size(); i++) PaintLabel(canvas, CellRect(row, i), cells[i], i ? others : cells);
}

void TListView::Paint(TCanvas& canvas) const {
    TRowView::Paint(canvas);
    canvas.Fill({0, 0, Area.Width, HeaderHeight()}, Color(TShade::Line));
    for (size_t i = 0; i < Columns.size(); i++) {
        TRect r = CellRect(Top, i);
        r = {r.Left, 0, r.Width, HeaderHeight() - 1};
        canvas.Fill({r.Left, 0, r.Width - (i + 1 < Columns.size()), r.Height}, Color(TShade::Face));
        PaintLabel(canvas, r, Columns[i].Text, {});
        if (abs(SortBy) != int(i) + 1) continue;
        int size = Desktop->PictureSize();
        canvas.PictureIn({r.Left + r.Width - size - 2, 0, size, r.Height}, SortBy < 0 ? TPicture::Drop : TPicture::Up);
    }
}

void TListView::Press(TPoint p, TKey held) {
    if (p.Y >= HeaderHeight()) return TRowView::Press(p, held);
    int column = ColumnAt(p) + 1;
    SortBy = SortBy == column ? -column : column;
}

int TListView::ColumnAt(TPoint p) const {
    int column = int(Columns.size()) - 1;
    while (column && p.X < CellRect(Top, column).Left) column--;
    return column;
}

THint TListView::HintAt(TPoint p) const {
    int row = RowAt(p), column = ColumnAt(p);
    if (row < 0 || column >= int(Rows->at(row).size())) return {};
    return HintFor(CellRect(row, column), Rows->at(row)[column], column ? TEntry() : EntryOf(row));
}

void TListView::SetState(const std::wstring& state) {
    int column = int(wcstol(state.c_str(), nullptr, 10));
    if (abs(column) <= int(Columns.size())) SortBy = column;
}

TNeed TListView::Need() const {
    int chars = 6;   // the scroll bar
    for (auto& column : Columns) chars += column.Chars;
    return {chars * Desktop->Measure(L"x", Font).Width, HeaderHeight() + Lines * RowHeight(), true, true};
}

std::wstring TListView::ReadingOf(int row) const {
    std::wstring text;
    for (auto& cell : Rows->at(row)) text += (text.empty() ? L"" : L" | ") + cell;
    return text;
}

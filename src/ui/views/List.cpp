#include "ui/views/List.h"
#include "ui/Forms.h"

static bool IsNumber(const std::wstring& s) {
    return !s.empty() && s.find_first_not_of(L"0123456789") == std::wstring::npos;
}

// Numbers stand before texts, and those as in a dictionary.
static bool Less(const std::wstring& a, const std::wstring& b) {
    bool numbers = IsNumber(a);
    if (numbers != IsNumber(b)) return numbers;
    if (numbers && a.size() != b.size()) return a.size() < b.size();
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [](wchar_t x, wchar_t y) { return UpperCase(x) < UpperCase(y); });
}

// Rows that are the same in this column have the order of the others, from left to right.
static bool StandsBefore(const TListView::TRow& a, const TListView::TRow& b, size_t column) {
    if (Less(a[column], b[column])) return true;
    return !Less(b[column], a[column]) && std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(), Less);
}

TListView::TListView(TControl& owner, std::vector<TColumn> columns)
    : TRowList(owner), Columns(std::move(columns)), Widths(Columns.size()) {}

void TListView::Changed(TAspect aspect) {
    if (aspect == TAspect::Items && Sort()) return;   // that came here again
    TRowList::Changed(aspect);
}

bool TListView::Sort() {
    const auto column = size_t(abs(SortBy) - 1);
    auto before = [&](const TRow& a, const TRow& b) {
        return SortBy > 0 ? StandsBefore(a, b, column) : StandsBefore(b, a, column);
    };
    if (!SortBy || OwnerSorts || std::is_sorted(Rows->begin(), Rows->end(), before)) return false;

    std::vector<int> order;
    for (int row = 0; row < RowCount(); row++)
        order.push_back(row);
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

void TListView::SetCheck(int row, TCheck check) {
    Rows.Edit([&](std::vector<TRow>& rows) { rows[size_t(row)].Check = check; });
}

void TListView::MoveRow(int from, int to) {
    Rows.Edit([&](std::vector<TRow>& rows) {
        TRow row = std::move(rows[size_t(from)]);
        rows.erase(rows.begin() + from);
        rows.insert(rows.begin() + to, std::move(row));
    });
    Select(to);
}

static int Unit(const TFont& font) { return Desktop->Measure(L"x", font).Width; }

int TListView::WidthOf(size_t column) const {
    auto width = [&](size_t i) { return (Widths[i] ? Widths[i] : Columns[i].Chars * 100) * Unit(Font) / 100; };
    if (column || Widths[0]) return width(column);
    int others = 0;
    for (size_t i = 1; i < Columns.size(); i++)
        others += width(i);
    return std::max(width(0), Area.Width - others);
}

int TListView::FullWidth() const {
    int all = 0;
    for (size_t i = 0; i < Columns.size(); i++)
        all += WidthOf(i);
    return Columns.size() > 1 ? all : 0;
}

TRect TListView::CellRect(int row, size_t column) const {
    TRect r = RowRect(row);
    for (size_t i = 0; i < column; i++)
        r.Left += WidthOf(i);
    r.Width = WidthOf(column);
    return r;
}

// What is left of a cell when its text begins further to the right.
TRect TListView::Aligned(TRect cell, size_t column, const std::wstring& text) const {
    auto align = column ? Columns[column].Align : TAlign::Left;
    if (align == TAlign::Left) return cell;
    int spare = std::max(0, TextRect(cell, {}).Width - Gap() / 2 - Desktop->Measure(text, Font).Width);
    if (align == TAlign::Middle) spare /= 2;
    return {cell.Left + spare, cell.Top, cell.Width - spare, cell.Height};
}

void TListView::PaintCell(TCanvas& canvas, TRect cell, size_t column, const std::wstring& text,
                          const TEntry& entry) const {
    PaintText(canvas, TextRect(Aligned(cell, column, text), {}), text, entry);
}

void TListView::PaintRow(TCanvas& canvas, int row) const {
    PaintLabel(canvas, row);
    auto& cells = Rows->at(size_t(row));
    const TEntry faint{.Color = Faint(), .Back = BackOf(row)};
    for (size_t i = 1; i < std::min(cells.size(), Columns.size()); i++)
        PaintCell(canvas, CellRect(row, i), i, cells[i], faint);
}

void TListView::Paint(TCanvas& canvas) const {
    TRowView::Paint(canvas);
    if (!HasHeader) return;
    canvas.Fill({0, 0, Area.Width, HeaderHeight()}, Color(TShade::Line));
    for (size_t i = 0; i < Columns.size(); i++) {
        TRect r = CellRect(Top, i);
        r = {r.Left, 0, r.Width, HeaderHeight() - 1};
        const int line = i + 1 < Columns.size() ? 1 : 0;   // before the next one
        canvas.Fill({r.Left, 0, r.Width - line, r.Height}, Color(TShade::Face));
        if (abs(SortBy) == int(i) + 1) {
            int size = Desktop->PictureSize();
            r.Width -= size + 2;
            canvas.PictureIn({r.Left + r.Width, 0, size, r.Height}, SortBy < 0 ? TPicture::Drop : TPicture::Up);
        }
        PaintCell(canvas, r, i, Columns[i].Text, {});
    }
}

void TListView::Press(TPoint p, TKey held) {
    if (p.Y >= HeaderHeight()) return TRowView::Press(p, held);
    Dragged = EdgeAt(p);
    if (Dragged >= 0) {
        DraggedLeft = CellRect(Top, size_t(Dragged)).Left;
        return;
    }
    int column = ColumnAt(p);
    if (SortsByClick) SortBy = SortBy == column + 1 ? -column - 1 : column + 1;
    Happened([&] { OnColumnClick(column); });
}

void TListView::Move(TPoint p, bool pressed) {
    if (Dragged < 0 || !pressed) return TRowView::Move(p, pressed);
    const int least = 3;
    Widths[size_t(Dragged)] = std::max(least * 100, (p.X - DraggedLeft) * 100 / Unit(Font));
    TRowView::Changed(TAspect::Expanded);
}

void TListView::Leave() {
    Dragged = -1;
    TRowView::Leave();
}

TMouseCursor TListView::CursorAt(TPoint p) const {
    return Dragged >= 0 || EdgeAt(p) >= 0 ? TMouseCursor::SizeAcross : TRowView::CursorAt(p);
}

int TListView::EdgeAt(TPoint p) const {
    const int near = 4;
    if (p.Y >= HeaderHeight()) return -1;
    for (size_t i = 0; i + 1 < Columns.size(); i++) {
        TRect r = CellRect(Top, i);
        if (abs(r.Left + r.Width - p.X) <= near) return int(i);
    }
    return -1;
}

int TListView::ColumnAt(TPoint p) const {
    size_t column = Columns.size() - 1;
    while (column && p.X < CellRect(Top, column).Left)
        column--;
    return int(column);
}

THint TListView::HintAt(TPoint p) const {
    int row = RowAt(p), column = ColumnAt(p);
    if (row < 0 || column == 0 || column >= int(Rows->at(size_t(row)).size())) return TRowView::HintAt(p);
    return HintFor(CellRect(row, size_t(column)), Rows->at(size_t(row))[size_t(column)], {});
}

std::wstring TListView::State() const {
    std::wstring state = std::to_wstring(SortBy);
    for (int width : Widths)
        state += L" " + std::to_wstring(width);
    return state;
}

void TListView::SetState(const std::wstring& state) {
    const wchar_t* at = state.c_str();
    auto next = [&at] {
        wchar_t* end;
        int number = int(wcstol(at, &end, 10));
        at = end;
        return number;
    };
    int column = next();
    if (abs(column) <= int(Columns.size())) SortBy = column;
    for (int& width : Widths)
        width = std::clamp(next(), 0, 100000);
}

TNeed TListView::Need() const {
    int chars = 6;   // the scroll bar
    for (auto& column : Columns)
        chars += column.Chars;
    return {chars * Desktop->Measure(L"x", Font).Width, TRowView::Need().Height, true, true};
}

std::wstring TListView::ReadingOf(int row) const {
    std::wstring text;
    for (auto& cell : Rows->at(row))
        text += (text.empty() ? L"" : L" | ") + cell;
    return text;
}

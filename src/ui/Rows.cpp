#include "ui/Rows.h"
#include "ui/Forms.h"

TRowView::TRowView(TControl& owner) : TPaintedControl(owner) {
    Editor.Visible = false;
    Editor.OnExit = [this] {
        Editor.Visible = false;
        Rename();
    };
}

int TRowView::RowHeight() const { return std::max(Desktop->PictureSize(), Desktop->Measure(L"X", Font).Height) + 3; }

TRect TRowView::RowRect(int row) const { return {0, HeaderHeight() + (row - Top) * RowHeight(), Area.Width, RowHeight()}; }

int TRowView::RowAt(TPoint p) const {
    if (p.Y < HeaderHeight()) return -1;
    int row = Top + (p.Y - HeaderHeight()) / RowHeight();
    return row < RowCount() ? row : -1;
}

std::vector<int> TRowView::Marked() const {
    std::vector<int> rows;
    for (int row = 0, count = RowCount(); row < count; row++)
        if (IsMarked(row)) rows.push_back(row);
    return rows;
}

void TRowView::MarkOnly(int first, int last) {
    for (int row = 0, count = RowCount(); row < count; row++) SetMark(row, row >= first && row <= last);
}

void TRowView::MoveTo(int row) {
    Picking = true;
    SetCurrent(row);
    Picking = false;
}

void TRowView::Pick(int row, TKey held) {
    if (row < 0 || row >= RowCount()) return;
    MoveTo(row);
    if (MultiSelect && held & kShift) MarkOnly(std::min(Anchor, row), std::max(Anchor, row));
    else if (MultiSelect && held & kCtrl) SetMark(row, !IsMarked(row));
    else MarkOnly(row, row);
    if (!(held & kShift)) Anchor = row;
    Happened(OnChange);
    TControl::Changed(TAspect::Selected);
}

void TRowView::Reveal(int row) {
    if (row >= 0 && Area.Height) ScrollTo(std::clamp<int>(Top, row - PageRows() + 1, row));
}

void TRowView::ScrollTo(int row) { Top = std::clamp(row, 0, std::max(0, RowCount() - PageRows())); }

void TRowView::Changed(TAspect aspect) {
    if (aspect == TAspect::Selected && !Picking) MarkOnly(Current(), Anchor = Current());
    bool first = !Area.Height;   // until now nobody knew what can be seen
    TPaintedControl::Changed(aspect);
    if (aspect == TAspect::Selected || first) Reveal(Current());
    if (aspect == TAspect::Items || aspect == TAspect::Expanded || aspect == TAspect::Bounds) ScrollTo(Top);
}

bool TRowView::Key(TKey key) {
    int row = std::max(0, Current()), last = RowCount() - 1;
    switch (key & ~(kShift | kCtrl)) {
    case kUp: row--; break;
    case kDown: row += Current() >= 0; break;
    case kPageUp: row -= PageRows() - 1; break;
    case kPageDown: row += PageRows() - 1; break;
    case kHome: row = 0; break;
    case kEnd: row = last; break;
    case kSpace: break;
    case 'A':
        if (!MultiSelect || key != (kCtrl | 'A')) return false;
        MarkOnly(0, last);
        Happened(OnChange);
        TControl::Changed(TAspect::Selected);
        return true;
    case kEnter:
        if (!OnActivate || Current() < 0) return false;
        Happened(OnActivate);
        return true;
    default: return false;
    }
    Typed.clear();
    if (last < 0) return true;
    row = std::clamp(row, 0, last);
    if (!MultiSelect || !(key & kCtrl) || key == (kCtrl | kSpace)) return Pick(row, key), true;
    MoveTo(row);
    Happened(OnChange);
    return true;
}

// Goes to the next row that begins with what was typed quickly; the same letter again goes on to the next one.
bool TRowView::Char(wchar_t c) {
    if (c < 32) return false;
    if (Desktop->Clock() - TypedAt > 1000) Typed.clear();
    TypedAt = Desktop->Clock();
    Typed += UpperCase(c);
    std::wstring_view wanted = Typed;
    if (Typed.find_first_not_of(Typed[0]) == std::wstring::npos) wanted = wanted.substr(0, 1);
    auto begins = [&](const std::wstring& label) {
        return std::equal(wanted.begin(), wanted.end(), label.begin(), label.begin() + std::min(label.size(), wanted.size()),
                          [](wchar_t a, wchar_t b) { return a == UpperCase(b); });
    };
    int count = RowCount(), from = std::max(0, Current() + (wanted.size() == 1));
    for (int i = 0; i < count; i++)
        if (int row = (from + i) % count; begins(LabelOf(row))) return Pick(row), true;
    return true;
}

void TRowView::Press(TPoint p, TKey held) {
    int row = RowAt(p);
    Pressed = row >= 0 && !held && IsMarked(row) ? row : -1;
    if (Pressed < 0) Pick(row, held);
}

void TRowView::Release(TPoint p) {
    if (int row = std::exchange(Pressed, -1); row >= 0 && row == RowAt(p)) Pick(row);
}

void TRowView::DoubleClick(TPoint p) {
    if (RowAt(p) >= 0) Happened(OnActivate);
}

void TRowView::EditLabel() {
    int row = Current();
    bool may = row >= 0 && OnRename;
    if (may) OnEdit(may);
    if (!may) return;
    Reveal(row);
    Editor.Bounds = TextRect(LabelRect(row), EntryOf(row));
    Editor.Text = LabelOf(row);
    Editor.Visible = true;
    Editor.SetFocus();
}

void TRowView::Rename() {
    if (Current() >= 0 && *Editor.Text != LabelOf(Current())) Happened([this] { OnRename(Editor.Text); });
}

bool TRowView::TLabelEditor::Key(TKey key) {
    if (key != kEnter && key != kEscape) return false;
    if (key == kEnter) View.Rename();   // when the name is refused the editor stays open
    View.SetFocus();
    Visible = false;
    return true;
}

TNeed TRowView::Need() const { return {30 * Desktop->Measure(L"x", Font).Width, Lines * RowHeight(), true, true}; }

THint TRowView::HintFor(TRect label, const std::wstring& text, const TEntry& entry) const {
    TRect r = TextRect(label, entry);
    return Desktop->Measure(text, Font).Width > r.Width ? THint{{}, text, r, true} : THint{};
}

THint TRowView::HintAt(TPoint p) const {
    int row = RowAt(p);
    return row < 0 ? THint{} : HintFor(LabelRect(row), LabelOf(row), EntryOf(row));
}

TPoint TRowView::MenuPoint() const {
    TRect r = Current() < 0 ? RowRect(Top) : LabelRect(Current());
    return {r.Left + r.Height, r.Top + r.Height};
}

void TRowView::Paint(TCanvas& canvas) const {
    bool active = Form().Focused == this;
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Window));
    for (int row = Top; row < RowCount() && RowRect(row).Top < Area.Height; row++) {
        TColor selected = active ? HotColor(30) : Mix(Color(TShade::Line), Color(TShade::Window), 40);
        if (active && row == Current())
            canvas.Frame(RowRect(row), HotColor(60), IsMarked(row) ? selected : Color(TShade::Window));
        else if (IsMarked(row)) canvas.Fill(RowRect(row), selected);
        PaintRow(canvas, row);
    }
}

TRect TRowView::TextRect(TRect label, const TEntry& entry) {
    int before = (entry.Picture == TPicture::None ? 0 : Desktop->PictureSize()) + 4;
    return {label.Left + before, label.Top, label.Width - before, label.Height};
}

void TRowView::PaintLabel(TCanvas& canvas, TRect r, const std::wstring& text, const TEntry& entry) const {
    canvas.PictureIn({r.Left + 1, r.Top, Desktop->PictureSize(), r.Height}, entry.Picture, Enabled);
    TFont font = Font;
    font.Bold |= entry.Bold;
    canvas.Text(TextRect(r, entry), text, font,
                !Enabled          ? Color(TShade::Grey)
                : entry.Color < 0 ? Color(TShade::Text)
                                  : entry.Color);
}

std::wstring TRowView::Reading() const {
    std::wstring text;
    for (int row = 0; row < RowCount(); row++) text += ReadingOf(row) + L"\r\n";
    return text;
}

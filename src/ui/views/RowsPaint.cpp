// How rows look, and where their parts stand.
#include "ui/Forms.h"

static const int BeforeText = 4;

int TEntry::Pictures() const {
    int count = Picture == TPicture::None ? 0 : 1;
    for (int i = 0; i < int(More.size()); i++)
        if (More[size_t(i)] != TPicture::None) count = i + 2;
    return Indent + (Check == TCheck::None ? 0 : 1) + std::max(count, Places);
}

int TRowView::RowHeight() const {
    return std::max(Desktop->PictureSize(), Desktop->Measure(L"X", Font).Height) + Desktop->Scaled(LineSpace);
}

TRect TRowView::RowRect(int row) const {
    return {-Left, HeaderHeight() + (row - Top) * RowHeight(), std::max(Area.Width, FullWidth()), RowHeight()};
}

int TRowView::RowAt(TPoint p) const {
    if (p.Y < HeaderHeight()) return -1;
    int row = Top + (p.Y - HeaderHeight()) / RowHeight();
    return row < RowCount() ? row : -1;
}

TRect TRowView::CheckRect(TRect label, const TEntry& entry) {
    int size = Desktop->PictureSize();
    return {label.Left + entry.Indent * size, label.Top, entry.Check == TCheck::None ? 0 : size, label.Height};
}

TRect TRowView::TextRect(TRect label, const TEntry& entry) {
    int before = entry.Pictures() * Desktop->PictureSize() + BeforeText;
    return {label.Left + before, label.Top, label.Width - before, label.Height};
}

TNeed TRowView::Need() const {
    const int border = HasBorder() ? 2 : 0;   // its upper and its lower line
    return {Chars * Desktop->Measure(L"x", Font).Width, HeaderHeight() + Lines * RowHeight() + border, true, true};
}

TPoint TRowView::MenuPoint() const {
    TRect r = Current() < 0 ? RowRect(Top) : LabelRect(Current());
    return {std::max(0, r.Left) + r.Height, r.Top + r.Height};
}

bool TRowView::HasKeys() const { return Form().HasFocus && (IsFocused() || IsEditing()); }

void TRowView::Paint(TCanvas& canvas) const {
    bool active = HasKeys();
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Window));
    if (!RowCount()) PaintEmptyText(canvas);
    for (int row = Top; row < RowCount() && RowRect(row).Top < Area.Height; row++) {
        TRect r = RowRect(row);
        if (TColor back = BackOf(row); back >= 0) canvas.Fill(r, back);
        if (active && row == Current())
            canvas.Outline({std::max(0, r.Left), r.Top, Area.Width, r.Height}, HotColor(60));
        if (row == DropRow && !DropsBetween) canvas.Frame(r, HotColor(100), HotColor(15));
        PaintRow(canvas, row);
    }
    if (DropRow >= 0 && DropsBetween) PaintGap(canvas, DropRow);
}

// Below an empty half row, if there is room for it.
void TRowView::PaintEmptyText(TCanvas& canvas) const {
    const int room = Area.Height - HeaderHeight();
    const int spare = room - Desktop->WrappedHeight(EmptyText, Font, Area.Width);
    const int above = std::clamp(spare / 2, 0, RowHeight() / 2);
    canvas.Wrapped({0, HeaderHeight() + above, Area.Width, room - above}, EmptyText, Font, Color(TShade::Grey));
}

TColor TRowView::BackOf(int row, const TEntry& entry) const {
    if (!IsMarked(row)) return entry.Back;
    if (Desktop->HighContrast()) return Color(TShade::Highlight);
    if (!HasKeys() && entry.Unfocused >= 0) return entry.Unfocused;
    const TColor window = Color(TShade::Window);
    const TColor usual = HasKeys() ? HotColor(30) : Mix(Color(TShade::Line), window, 40);
    // Among rows of a strong colour that one would look like a gap.
    const bool isPaler = entry.Back >= 0 && Contrast(usual, window) < Contrast(entry.Back, window);
    if (!isPaler) return usual;
    return HasKeys() ? Mix(Color(TShade::Highlight), entry.Back, 65) : Mix(Color(TShade::Text), entry.Back, 20);
}

// The dragged rows would come in here: above that row.
void TRowView::PaintGap(TCanvas& canvas, int row) const {
    const int height = Desktop->Scaled(2);
    TRect r = RowRect(row);
    canvas.Fill({r.Left, std::max(HeaderHeight(), r.Top - height / 2), r.Width, height}, HotColor(100));
}

void TRowView::PaintRow(TCanvas& canvas, int row) const { PaintLabel(canvas, row); }

void TRowView::PaintLabel(TCanvas& canvas, int row) const {
    TEntry entry = EntryOf(row);
    TRect label = LabelRect(row), place = CheckRect(label, entry);
    if (place.Width) canvas.CheckBox(place, entry.Check, IsEnabled());
    place.Left += place.Width;
    place.Width = Desktop->PictureSize();
    canvas.PictureIn(place, entry.Picture, Enabled);
    canvas.PictureIn(place, entry.Badge, Enabled);
    for (TPicture picture : entry.More) {
        place.Left += place.Width;
        canvas.PictureIn(place, picture, IsEnabled());
    }
    TRect text = TextRect(label, entry);
    entry.Back = BackOf(row, entry);
    if (OnPaintText)
        OnPaintText(canvas, row, text);
    else
        PaintText(canvas, text, LabelOf(row), entry);
}

void TRowView::PaintText(TCanvas& canvas, TRect r, const std::wstring& text, const TEntry& entry) const {
    canvas.Text(r, text, FontOf(entry), TextColor(entry));
}

TFont TRowView::FontOf(const TEntry& entry) const {
    TFont font = Font;
    if (entry.Bold) font.Bold = true;
    return font;
}

TColor TRowView::TextColor(const TEntry& entry) const {
    if (!IsEnabled()) return Color(TShade::Grey);
    if (entry.Back == Color(TShade::Highlight) && Desktop->HighContrast()) return Color(TShade::HighlightText);
    const TColor wanted = entry.Color < 0 ? Color(TShade::Text) : entry.Color;
    return entry.Back < 0 ? wanted : ReadableOn(entry.Back, wanted);
}

THint TRowView::HintFor(TRect label, const std::wstring& text, const TEntry& entry) const {
    TRect r = TextRect(label, entry);
    TFont font = FontOf(entry);
    if (Desktop->Measure(text, font).Width <= std::min(r.Width, Area.Width - r.Left)) return {};
    return {.Text = text, .Place = r, .AtOnce = true, .Covers = true, .Font = font};
}

THint TRowView::HintAt(TPoint p) const {
    int row = RowAt(p);
    if (row < 0) return TPaintedControl::HintAt(p);
    THint hint{.Place = LabelRect(row)};
    OnHint(row, hint);
    return hint.Text.empty() ? HintFor(LabelRect(row), LabelOf(row), EntryOf(row)) : hint;
}

std::wstring TRowView::Reading() const {
    std::wstring text = RowCount() ? L"" : EmptyText;
    for (int row = 0; row < RowCount(); row++)
        text += ReadingOf(row) + L"\r\n";
    return text;
}

TPart TRowView::PartAt(int row) const {
    TPart part{.Name = Trim(ReadingOf(row)), .Enabled = IsEnabled(), .Selected = IsMarked(row)};
    part.Checked = EntryOf(row).Check == TCheck::On;
    const TRect text = TextRect(row);
    const int left = std::max(0, text.Left), right = std::min(Area.Width, text.Left + text.Width);
    const bool isSeen = row >= Top && text.Top < Area.Height && left < right;
    if (isSeen) part.Place = {left, text.Top, right - left, text.Height};
    return part;
}

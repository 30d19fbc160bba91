#include "ui/views/Rows.h"
#include "ui/Forms.h"

int TEntry::Pictures() const {
    int count = Indent;
    if (Check != TCheck::None) count++;
    if (State != TPicture::None) count++;
    if (Picture != TPicture::None) count++;
    return count;
}

TRowView::TRowView(TControl& owner) : TPaintedControl(owner) {
    Editor.Visible = false;
    Editor.OnExit = [this] {
        if (!Editor.Visible) return;
        Editor.Visible = false;
        Rename();
        EndEdit();
    };
    EditTimer.SetInterval(500);
    EditTimer.OnTimer = [this] { Guard([this] { EditLabel(); }); };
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

std::vector<int> TRowView::Marked() const {
    std::vector<int> rows;
    for (int row = 0, count = RowCount(); row < count; row++)
        if (IsMarked(row)) rows.push_back(row);
    return rows;
}

void TRowView::MarkOnly(int first, int last) {
    for (int row = 0, count = RowCount(); row < count; row++)
        SetMark(row, row >= first && row <= last);
}

void TRowView::MoveTo(int row) {
    Picking = true;
    SetCurrent(row);
    Picking = false;
}

void TRowView::Pick(int row, TKey held) {
    if (row < 0 || row >= RowCount()) return;
    MoveTo(row);
    if (MultiSelect && held & kShift)
        MarkOnly(std::min(Anchor, row), std::max(Anchor, row));
    else if (MultiSelect && held & kCtrl)
        SetMark(row, !IsMarked(row));
    else
        MarkOnly(row, row);
    if (!(held & kShift)) Anchor = row;
    Happened(OnChange);
    TControl::Changed(TAspect::Selected);
}

void TRowView::Check(int row) {
    if (row < 0 || EntryOf(row).Check == TCheck::None) return;
    SetCheck(row, EntryOf(row).Check == TCheck::On ? TCheck::Off : TCheck::On);
    Happened(OnCheck);
    TControl::Changed(TAspect::Selected);
}

void TRowView::SelectAll() {
    MarkOnly(0, RowCount() - 1);
    Happened(OnChange);
    TControl::Changed(TAspect::Selected);
}

void TRowView::Reveal(int row) {
    if (row >= 0 && Area.Height) ScrollTo(std::clamp<int>(Top, row - PageRows() + 1, row));
}

void TRowView::ScrollTo(int row) { Top = std::clamp(row, 0, std::max(0, RowCount() - PageRows())); }

void TRowView::Changed(TAspect aspect) {
    if (aspect == TAspect::Selected && !Picking) {
        Anchor = Current();
        MarkOnly(Anchor, Anchor);
    }
    bool first = !Area.Height;   // until now nobody knew what can be seen
    TPaintedControl::Changed(aspect);
    if (aspect == TAspect::Selected || first) Reveal(Current());
    if (aspect != TAspect::Items && aspect != TAspect::Expanded && aspect != TAspect::Bounds) return;
    ScrollTo(Top);
    ScrollAcrossTo(Left);
}

std::optional<int> TRowView::RowAfter(TKey key) const {
    int row = std::max(0, Current());
    switch (key) {
    case kUp: return row - 1;
    case kDown: return Current() < 0 ? 0 : row + 1;
    case kPageUp: return row - PageRows() + 1;
    case kPageDown: return row + PageRows() - 1;
    case kHome: return 0;
    case kEnd: return RowCount() - 1;
    case kSpace: return row;
    default: return {};
    }
}

bool TRowView::Activate() {
    if (!OnActivate || Current() < 0) return false;
    Happened(OnActivate);
    return true;
}

bool TRowView::Key(TKey key) {
    Entering = Idle;
    EditTimer.SetEnabled(false);
    if (key == kEscape && Dragging) {
        Leave();
        return true;
    }
    if (key == (kCtrl | 'A') && MultiSelect) {
        SelectAll();
        return true;
    }
    TKey pressed = key & ~(kShift | kCtrl);
    if (pressed == kEnter) return Activate();
    if (pressed == kSpace && Current() >= 0 && EntryOf(Current()).Check != TCheck::None) {
        Check(Current());
        return true;
    }
    auto after = RowAfter(pressed);
    if (!after) return false;
    Typed.clear();
    if (!RowCount()) return true;
    int row = std::clamp(*after, 0, RowCount() - 1);
    bool moves = MultiSelect && key & kCtrl && key != (kCtrl | kSpace);   // the focus alone
    if (moves) {
        MoveTo(row);
        Happened(OnChange);
    } else
        Pick(row, key);
    return true;
}

// Goes to the next row that begins with what was typed quickly; the same letter again goes on to the next one.
bool TRowView::Char(wchar_t c) {
    if (c < 32) return false;
    auto now = Clock().Ticks();
    if (now - TypedAt > std::chrono::seconds(1)) Typed.clear();
    TypedAt = now;
    Typed += UpperCase(c);
    std::wstring_view wanted = Typed;
    if (Typed.find_first_not_of(Typed[0]) == std::wstring::npos) wanted = wanted.substr(0, 1);
    int count = RowCount(), from = std::max(0, wanted.size() == 1 ? Current() + 1 : Current());
    for (int i = 0; i < count; i++) {
        int row = (from + i) % count;
        if (!SameText(std::wstring_view(NameOf(row)).substr(0, wanted.size()), wanted)) continue;
        Pick(row);
        break;
    }
    return true;
}

void TRowView::Enter() {
    if (!IsFocused()) Entering = Entered;
    TPaintedControl::Enter();
}

void TRowView::Press(TPoint p, TKey held) {
    Entering = Entering == Entered ? EnteredByClick : Idle;
    EditTimer.SetEnabled(false);
    int row = RowAt(p);
    if (row >= 0 && CheckRect(LabelRect(row), EntryOf(row)).Holds(p)) {
        Pick(row);
        return Check(row);
    }
    MayEdit = row >= 0 && row == Current() && IsMarked(row) && !held && Entering == Idle && TextRect(row).Holds(p);
    PressedRow = row;
    WasMarked = row >= 0 && !held && IsMarked(row);
    Draggable = row >= 0 && CanDrag;
    PressedAt = p;
    if (!WasMarked) Pick(row, held);
}

void TRowView::Release(TPoint p) {
    auto* target = Target;
    TDrag drag{*this, target ? target->DropRow : -1, true};
    bool dragged = Dragging;
    Leave();
    if (target) return target->Happened([&] { target->OnDrop(drag); });
    int row = std::exchange(PressedRow, -1);
    if (dragged || row < 0 || row != RowAt(p)) return;
    if (WasMarked && Marked().size() > 1)
        Pick(row);
    else if (MayEdit && OnRename)
        EditTimer.SetEnabled(true);
    Click();
}

void TRowView::DoubleClick(TPoint p) {
    EditTimer.SetEnabled(false);
    if (RowAt(p) >= 0) Happened(OnActivate);
}

void TRowView::Leave() {
    if (Target) Target->SetDropRow(-1);
    Draggable = Dragging = false;
    Target = nullptr;
    AutoScroll.Step = 0;
}

void TRowView::SetDropRow(int row) {
    if (row == DropRow) return;
    DropRow = row;
    TControl::Changed(TAspect::Scrolled);
}

void TRowView::Move(TPoint p, bool pressed) {
    const int slack = 4;
    if (!pressed || !Draggable) return;
    if (abs(p.X - PressedAt.X) > slack || abs(p.Y - PressedAt.Y) > slack) Dragging = true;
    if (Dragging) DragTo(p);
}

static TPoint PlaceInForm(const TControl& control) {
    TPoint at;
    for (auto* around = &control; around->Parent(); around = around->Parent())
        at = {at.X + around->Bounds->Left, at.Y + around->Bounds->Top};
    return at;
}

// The mouse may be over another view, which then has to want the rows.
void TRowView::DragTo(TPoint p) {
    auto* former = std::exchange(Target, nullptr);
    TPoint here = PlaceInForm(*this);
    for (auto* control : Form().All()) {
        auto* view = dynamic_cast<TRowView*>(control);
        if (!view || !view->OnDrop || !view->Usable()) continue;
        TPoint there = PlaceInForm(*view), inside{p.X + here.X - there.X, p.Y + here.Y - there.Y};
        if (!TRect{0, 0, view->Bounds->Width, view->Bounds->Height}.Holds(inside)) continue;
        view->ScrollWhileDragging(inside);
        TDrag drag{*this, view->RowAt(inside)};
        if (view->MayDrop(drag)) view->OnDragOver(drag);
        if (drag.May) Target = view;
        view->SetDropRow(drag.May ? drag.Row : -1);
    }
    if (former && former != Target) former->SetDropRow(-1);
}

// Near the edges the rows move, slowly at first.
void TRowView::ScrollWhileDragging(TPoint p) {
    using namespace std::chrono_literals;
    const auto first = 250ms, fastest = 100ms;
    int zone = std::max(0, std::min((Area.Height - HeaderHeight() - RowHeight()) / 2, RowHeight()));
    int step = 0;
    if (p.Y < HeaderHeight() + zone)
        step = -1;
    else if (p.Y >= Area.Height - zone)
        step = 1;
    auto now = Clock().Ticks();
    if (step != AutoScroll.Step) {
        AutoScroll.Step = step;
        AutoScroll.Wait = first;
        AutoScroll.Next = now + first;
    }
    if (!step || now < AutoScroll.Next) return;
    ScrollTo(Top + step);
    if (AutoScroll.Wait > fastest) AutoScroll.Wait = std::max(fastest, AutoScroll.Wait * 3) / 4;
    AutoScroll.Next = now + AutoScroll.Wait;
}

TMouseCursor TRowView::CursorAt(TPoint) const {
    if (!Dragging) return TMouseCursor::Arrow;
    return Target ? TMouseCursor::Drop : TMouseCursor::NoDrop;
}

void TRowView::EditLabel() {
    int row = Current();
    bool may = row >= 0 && OnRename;
    if (may) OnEdit(may);
    if (!may) return;
    Reveal(row);
    std::wstring text = LabelOf(row);
    OnEditText(text);
    Editor.Bounds = TextRect(row);
    Editor.Text = text;
    Editor.Visible = true;
    Editor.SetFocus();
    Editor.SelectAll();
}

void TRowView::Rename() {
    std::wstring before = Current() < 0 ? std::wstring() : LabelOf(Current());
    if (Current() < 0) return;
    OnEditText(before);
    if (*Editor.Text != before) Happened([this] { OnRename(Editor.Text); });
}

void TRowView::EndEdit() { Happened(OnEditEnd); }

bool TRowView::TLabelEditor::Key(TKey key) {
    if (key != kEnter && key != kEscape && key != kTab) return false;
    if (key != kEscape) View.Rename();   // when the name is refused the editor stays open
    Visible = false;
    View.SetFocus();
    View.EndEdit();
    return true;
}

TNeed TRowView::Need() const {
    return {Chars * Desktop->Measure(L"x", Font).Width, HeaderHeight() + Lines * RowHeight(), true, true};
}

THint TRowView::HintFor(TRect label, const std::wstring& text, const TEntry& entry) const {
    TRect r = TextRect(label, entry);
    TFont font = Font;
    font.Bold |= entry.Bold;
    if (Desktop->Measure(text, font).Width <= std::min(r.Width, Area.Width - r.Left)) return {};
    return {{}, text, r, true};
}

THint TRowView::HintAt(TPoint p) const {
    int row = RowAt(p);
    if (row < 0) return TPaintedControl::HintAt(p);
    THint hint = HintFor(LabelRect(row), LabelOf(row), EntryOf(row));
    if (OnHint) hint.Place = LabelRect(row);
    OnHint(row, hint);
    return hint;
}

TPoint TRowView::MenuPoint() const {
    TRect r = Current() < 0 ? RowRect(Top) : LabelRect(Current());
    return {std::max(0, r.Left) + r.Height, r.Top + r.Height};
}

void TRowView::Paint(TCanvas& canvas) const {
    bool active = IsFocused() || IsEditing();
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Window));
    if (!RowCount()) {
        TRect r{0, HeaderHeight() + RowHeight() / 2, Area.Width, Area.Height - HeaderHeight()};
        canvas.Wrapped(r, EmptyText, Font, Color(TShade::Grey));
    }
    for (int row = Top; row < RowCount() && RowRect(row).Top < Area.Height; row++) {
        TRect r = RowRect(row);
        if (int back = EntryOf(row).Back; back >= 0) canvas.Fill(r, back);
        TColor selected = active ? HotColor(30) : Mix(Color(TShade::Line), Color(TShade::Window), 40);
        if (IsMarked(row)) canvas.Fill(r, selected);
        if (active && row == Current())
            canvas.Outline({std::max(0, r.Left), r.Top, Area.Width, r.Height}, HotColor(60));
        if (row == DropRow) canvas.Frame(r, HotColor(100), HotColor(15));
        if (OnPaintRow)
            OnPaintRow(canvas, row, r);
        else
            PaintRow(canvas, row);
    }
}

static const int BeforeText = 4;   // before a text
TRect TRowView::CheckRect(TRect label, const TEntry& entry) {
    int size = Desktop->PictureSize();
    return {label.Left + entry.Indent * size, label.Top, entry.Check == TCheck::None ? 0 : size, label.Height};
}
TRect TRowView::TextRect(TRect label, const TEntry& entry) {
    int before = entry.Pictures() * Desktop->PictureSize() + BeforeText;
    return {label.Left + before, label.Top, label.Width - before, label.Height};
}

TColor TRowView::TextColor(const TEntry& entry) const {
    if (!Enabled) return Color(TShade::Grey);
    return entry.Color < 0 ? Color(TShade::Text) : entry.Color;
}

void TRowView::PaintLabel(TCanvas& canvas, TRect r, const std::wstring& text, const TEntry& entry) const {
    TRect place = CheckRect(r, entry);
    if (place.Width) canvas.CheckBox(place, entry.Check, Enabled);
    place.Left += place.Width;
    place.Width = Desktop->PictureSize();
    for (TPicture picture : {entry.State, entry.Picture}) {
        if (picture == TPicture::None) continue;
        canvas.PictureIn(place, picture, Enabled);
        place.Left += place.Width;
    }
    TFont font = Font;
    font.Bold |= entry.Bold;
    canvas.Text(TextRect(r, entry), text, font, TextColor(entry));
}

std::wstring TRowView::Reading() const {
    std::wstring text;
    for (int row = 0; row < RowCount(); row++)
        text += ReadingOf(row) + L"\r\n";
    return text;
}

// Rows under the mouse: clicks, and what is dragged from view to view.
#include "ui/Forms.h"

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
    PressedAt = p;
    PressedWith = held;
    WasMarked = row >= 0 && IsMarked(row);
    if (!WasMarked) Pick(row, held);
    Draggable = row >= 0 && CanDrag;   // the owner may have decided that just now, for this row
}

// Its menu is for all selected rows, if it opens over one of them.
void TRowView::PressRight(TPoint p) {
    Entering = Idle;
    EditTimer.SetEnabled(false);
    int row = RowAt(p);
    if (row < 0) return;
    if (IsMarked(row))
        FocusOn(row);
    else
        Pick(row);
}

void TRowView::Release(TPoint p) {
    auto* target = Target;
    TDrag drag{*this, target ? target->DropRow : -1, true};
    bool dragged = Dragging;
    Leave();
    if (target) return target->Happened([&] { target->OnDrop(drag); });
    int row = std::exchange(PressedRow, -1);
    if (dragged || row < 0 || row != RowAt(p)) return;
    if (WasMarked && (PressedWith || Marked().size() > 1))
        Pick(row, PressedWith);
    else if (MayEdit && OnRename)
        EditTimer.SetEnabled(true);
    Click();
}

// Elsewhere than on a label it is just a second click.
void TRowView::DoubleClick(TPoint p) {
    int row = RowAt(p);
    if (row < 0 || CheckRect(LabelRect(row), EntryOf(row)).Holds(p)) return Press(p, 0);
    EditTimer.SetEnabled(false);
    Happened(OnDoubleClick ? OnDoubleClick : OnActivate);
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
    if (!pressed || !Draggable) return;
    const int slack = RowHeight();   // a hand that slips while it clicks changes nothing
    if (abs(p.X - PressedAt.X) >= slack || abs(p.Y - PressedAt.Y) >= slack) Dragging = true;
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
        TDrag drag{*this, view->DropPlace(inside)};
        if (view->MayDrop(drag)) view->OnDragOver(drag);
        if (drag.May) {
            Target = view;
            DragCursor = drag.Cursor;
        }
        view->SetDropRow(drag.May ? drag.Row : -1);
    }
    if (former && former != Target) former->SetDropRow(-1);
}

int TRowView::DropPlace(TPoint p) const {
    if (!DropsBetween) return RowAt(p);
    int gap = Top + (p.Y - HeaderHeight() + RowHeight() / 2) / RowHeight();
    return std::clamp(gap, 0, RowCount());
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
    return Target ? DragCursor : TMouseCursor::NoDrop;
}

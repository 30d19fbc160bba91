#include "ui/views/Rows.h"
#include "rtl/text/Letters.h"
#include "ui/Forms.h"

TRowView::TRowView(TControl& owner) : TPaintedControl(owner) {
    Editor.Visible = false;
    EditTimer.SetInterval(500);
    EditTimer.OnTimer = [this] {
        if (HasKeys()) Guard([this] { EditLabel(); });   // else he types elsewhere already
    };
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

void TRowView::FocusOn(int row) {
    MoveTo(row);
    Happened(OnChange);
}

void TRowView::Mark(const std::vector<int>& rows, int current) {
    MarkOnly(-1, -1);
    for (int row : rows)
        SetMark(row, true);
    MoveTo(current);
    Anchor = current;
    TControl::Changed(TAspect::Selected);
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
    if (aspect == TAspect::Items) Anchor = Current();
    bool first = !Area.Height;   // until now nobody knew what can be seen
    TPaintedControl::Changed(aspect);
    if (aspect == TAspect::Selected || first) Reveal(Current());
    if (aspect == TAspect::Items || aspect == TAspect::Expanded || aspect == TAspect::Bounds) {
        ScrollTo(Top);
        ScrollAcrossTo(Left);
    }
    if (IsEditing()) PlaceEditor();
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
    const bool isCommand = !MultiSelect && (key == (kCtrl | kUp) || key == (kCtrl | kDown));   // "Move Up" and the like
    auto after = isCommand ? std::nullopt : RowAfter(pressed);
    if (!after) return false;
    Typed.clear();
    if (!RowCount()) return true;
    int row = std::clamp(*after, 0, RowCount() - 1);
    bool moves = MultiSelect && key & kCtrl && key != (kCtrl | kSpace);   // the focus alone
    if (moves)
        FocusOn(row);
    else
        Pick(row, key);
    return true;
}

// Goes to the next row that begins with what was typed quickly; the same letter again goes on to the next one.
bool TRowView::Char(wchar_t c) {
    if (c < 32) return false;
    if (Clock().Ticks() - TypedAt > std::chrono::seconds(1)) Typed.clear();
    Typed += UpperLetter(c);
    std::wstring_view wanted = Typed;
    if (Typed.find_first_not_of(Typed[0]) == std::wstring::npos) wanted = wanted.substr(0, 1);
    int count = RowCount(), from = std::max(0, wanted.size() == 1 ? Current() + 1 : Current());
    for (int i = 0; i < count; i++) {
        int row = (from + i) % count;
        if (!SameLetters(std::wstring_view(NameOf(row)).substr(0, wanted.size()), wanted)) continue;
        Pick(row);
        break;
    }
    TypedAt = Clock().Ticks();   // what the choice does can take long, and is none of the user's time
    return true;
}

void TRowView::Enter() {
    if (!IsFocused()) Entering = Entered;
    TPaintedControl::Enter();
}

void TRowView::Return() { Entering = Entered; }

void TRowView::EditLabel() {
    int row = Current();
    bool may = row >= 0 && OnRename;
    if (may) OnEdit(may);
    if (!may) return;
    Reveal(row);
    Edited = LabelOf(row);
    std::wstring text = Edited;
    OnEditText(text);
    Editor.Text = text;
    Editor.Font = FontOf(EntryOf(row));
    PlaceEditor();
    Editor.Visible = true;
    Editor.SetFocus();
    Editor.SelectAll();
}

// The rows may move while a name is typed.
void TRowView::PlaceEditor() {
    if (EditsCurrent()) Editor.Bounds = TextRect(Current());
}

// Does nothing if another row has come in the place of the one that was edited.
void TRowView::Rename() {
    if (!EditsCurrent()) return;
    std::wstring before = Edited;
    OnEditText(before);
    if (*Editor.Text != before) Happened([this] { OnRename(Editor.Text); });
}

void TRowView::TakeLabel() {
    if (!IsEditing()) return;
    Editor.Visible = false;
    if (Editor.IsFocused()) Form().Focused = this;   // when he comes back from another window
    Guard([this] { Rename(); });
}

// Nobody could say which row the name is for.
void TRowView::Update() {
    TPaintedControl::Update();
    if (!IsEditing() || (EditsCurrent() && Usable())) return;
    Editor.Visible = false;
    if (Editor.IsFocused() && Form().HasFocus)
        SetFocus();
    else if (Editor.IsFocused())
        Form().Focused = this;
}

bool TRowView::TLabelEditor::Key(TKey key) {
    if (key != kEnter && key != kEscape && key != kTab) return false;
    if (key != kEscape) View.Rename();   // when the name is refused the editor stays open
    Visible = false;
    View.SetFocus();
    return true;
}

void TRowList::Select(int row) {
    ItemIndex = row;
    Happened(OnChange);
}

void TRowList::Changed(TAspect aspect) {
    if (aspect == TAspect::Items) {
        Marks.resize(size_t(RowCount()));
        if (ItemIndex >= RowCount()) ItemIndex = -1;
    }
    TRowView::Changed(aspect);
}

#pragma once
#include "shared/Timers.h"
#include "ui/controls/Texts.h"
#include "ui/views/Painted.h"
#include <algorithm>
#include <array>

// How a row looks, and what it stands for.
struct TEntry {
    TPicture Picture = TPicture::None;
    bool Bold = false;
    TColor Color = -1;                 // -1: the usual one
    int Item = -1;                     // the owner's own number
    std::array<TPicture, 2> More{};    // further pictures behind it; None leaves its place free
    TPicture Badge = TPicture::None;   // drawn over the first one
    int Places = 0;                    // the pictures take at least so many, so that texts begin below each other
    int Indent = 0;                    // in pictures
    TCheck Check = TCheck::None;       // a box that the user can check
    TColor Back = -1;
    TColor Unfocused = -1;   // what is behind it while it is selected and the keys go elsewhere

    int Pictures() const;   // how many pictures wide is what stands before the text
    bool operator==(const TEntry&) const = default;
};

// For what matters less.
inline TColor Faint() { return Mix(Color(TShade::Text), Color(TShade::Window), 60); }

// The selected rows of one view while they are dragged over a row of this or another view of the form.
class TRowView;
struct TDrag {
    TRowView& From;
    int Row;            // -1: below the last one. With DropsBetween the one below the gap, or the number of rows
    bool May = false;   // they can be dropped there
    TMouseCursor Cursor = TMouseCursor::Drop;   // and this one says what that does
};

// Rows one below the other, some of them selected: the common ground of lists and trees.
// A row is known by its place; what it shows is asked for when it is painted, so their number costs nothing.
class TRowView : public TPaintedControl {
public:
    explicit TRowView(TControl& owner);

    // OnChange tells of another selection, OnClick of each click: also of one on the row that is selected already.
    bool MultiSelect = false;
    int Lines = 8, Chars = 30;              // so much can always be seen
    int LineSpace = 3;                      // between the texts of two rows
    std::wstring EmptyText;                 // greyed, while there are no rows
    TEvent<> OnActivate;                    // Enter or double click on the current row
    TEvent<> OnDoubleClick;                 // in place of it, where that does something else than Enter
    TEvent<> OnCheck;                       // the user has checked or unchecked the current row
    TEvent<bool&> OnEdit;                   // may the label of the current row be edited?
    TEvent<std::wstring&> OnEditText;       // what the editor begins with, if that isn't the label
    TEvent<const std::wstring&> OnRename;   // has to take over the new label, or throws to refuse it
    bool CanDrag = false;
    bool DropsBetween = false;                       // rows are dropped into the gaps, not on other rows
    TEvent<TDrag&> OnDragOver, OnDrop;               // the first says whether the drop is possible
    TEvent<int, THint&> OnHint;                      // of a row, in place of its text where that is cut off
    TEvent<TCanvas&, int, TRect> OnPaintText;        // draws the text of a row instead of us
    TProperty<int, TAspect::Scrolled> Top{*this};    // the first row shown
    TProperty<int, TAspect::Scrolled> Left{*this};   // so many pixels are scrolled out on the left

    void Pick(int row, TKey held = 0);   // what a click on the row does
    void Check(int row);                 // and one on its box
    void SelectAll();                    // the user's
    void EditLabel();
    void TakeLabel();   // ends that: what was typed counts
    bool IsEditing() const { return Editor.Visible; }
    virtual bool HasKeys() const;                           // the keys come here now: it shows in the selection
    std::vector<int> Marked() const;                        // all selected rows
    void Mark(const std::vector<int>& rows, int current);   // selects these, and no others; without an event
    void Reveal(int row);

    virtual int RowCount() const = 0;
    virtual int Current() const = 0;   // the row with the focus, or -1
    virtual const std::wstring& LabelOf(int row) const = 0;
    virtual const std::wstring& NameOf(int row) const { return LabelOf(row); }   // what is typed to find it
    virtual TEntry EntryOf(int row) const = 0;
    virtual bool IsMarked(int row) const = 0;
    virtual TRect LabelRect(int row) const = 0;   // with its pictures
    TRect TextRect(int row) const { return TextRect(LabelRect(row), EntryOf(row)); }
    virtual std::wstring ReadingOf(int row) const { return LabelOf(row); }
    std::wstring Reading() const override;   // a line for each row
    std::optional<TPart::TRole> PartRole() const override { return TPart::Row; }
    int PartCount() const override { return RowCount(); }
    TPart PartAt(int row) const override;
    int PartUnder(TPoint p) const override { return RowAt(p); }
    int PartWithKeys() const override { return HasKeys() ? Current() : -1; }
    std::vector<int> SelectedParts() const override { return Marked(); }
    void SelectPart(int row) override { Pick(row); }
    int RowAt(TPoint) const;   // or -1
    TRect RowRect(int row) const;
    int RowHeight() const;

    void Enter() override;
    void Return() override;
    void Update() override;
    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    void PressRight(TPoint) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override;
    void DoubleClick(TPoint) override;
    void Leave() override;
    bool Char(wchar_t) override;
    bool Key(TKey) override;
    THint HintAt(TPoint) const override;
    TMouseCursor CursorAt(TPoint) const override;
    TPoint MenuPoint() const override;
    TScroll Scroll() const override { return {Top, PageRows(), RowCount()}; }
    void ScrollTo(int row) override;
    TScroll ScrollAcross() const override { return {Left, Area.Width, FullWidth()}; }
    void ScrollAcrossTo(int left) override { Left = std::clamp(left, 0, std::max(0, FullWidth() - Area.Width)); }
    TNeed Need() const override;
    void Changed(TAspect) override;
    bool TabStop() const override { return true; }
    bool HasBorder() const override { return true; }
    std::vector<TControl*> Children() const override { return {const_cast<TLabelEditor*>(&Editor)}; }

protected:
    virtual void SetMark(int row, bool) = 0;
    virtual void SetCurrent(int row) = 0;
    virtual void SetCheck(int /*row*/, TCheck) {}
    virtual bool MayDrop(const TDrag&) const { return true; }
    virtual int HeaderHeight() const { return 0; }
    virtual int FullWidth() const { return 0; }   // of the rows, where they can be wider than the view
    virtual void PaintRow(TCanvas&, int row) const;
    void PaintLabel(TCanvas&, int row) const;   // with its pictures
    void PaintText(TCanvas&, TRect, const std::wstring&, const TEntry&) const;
    TFont FontOf(const TEntry&) const;
    TColor BackOf(int row) const { return BackOf(row, EntryOf(row)); }   // -1: that of the view
    TColor TextColor(const TEntry&) const;                               // that can be read on its ground
    static TRect TextRect(TRect label, const TEntry&);                   // without its pictures
    THint HintFor(TRect, const std::wstring&, const TEntry&) const;      // the whole text, if it is cut off there
    int PageRows() const { return std::max(1, (Area.Height - HeaderHeight()) / RowHeight()); }
    void MoveTo(int row);   // the focus alone, without an event
    void MarkOnly(int first, int last);

private:
    class TLabelEditor : public TEdit {
    public:
        explicit TLabelEditor(TRowView& view) : TEdit(view, {}), View(view) {}
        bool Key(TKey) override;
        bool Keeps(TKey) const override { return true; }   // no command runs while a name is typed
        void Left() override { View.TakeLabel(); }
        TNeed Need() const override { return {}; }
        TRowView& View;
    };
    std::optional<int> RowAfter(TKey) const;   // where the key moves the focus to; nothing for other keys
    bool Activate();
    void FocusOn(int row);   // the user has moved the focus alone
    bool EditsCurrent() const { return Current() >= 0 && LabelOf(Current()) == Edited; }
    void PlaceEditor();
    void Rename();

    int DropPlace(TPoint) const;
    void DragTo(TPoint);
    void SetDropRow(int row);
    void ScrollWhileDragging(TPoint);

    TColor BackOf(int row, const TEntry&) const;
    void PaintGap(TCanvas&, int row) const;
    void PaintEmptyText(TCanvas&) const;
    static TRect CheckRect(TRect label, const TEntry&);

    TLabelEditor Editor{*this};
    std::wstring Edited;   // the label that it began with: meanwhile the rows may have become others
    int Anchor = 0;        // where a selection with Shift begins
    bool Picking = false;
    int PressedRow = -1;
    TPoint PressedAt;
    TKey PressedWith = 0;
    bool WasMarked = false;   // the pressed row: what is selected stays so until it is released, and can be dragged
    std::wstring Typed;       // the beginning of the row to go to
    std::chrono::milliseconds TypedAt{};

    // A click on the selected row edits its label after a moment, but not the click that brought the focus here.
    enum { Idle, Entered, EnteredByClick } Entering = Idle;
    bool MayEdit = false;
    TOneShotTimer EditTimer;

    bool Draggable = false, Dragging = false;
    TRowView* Target = nullptr;   // where the dragged rows would be dropped
    TMouseCursor DragCursor = TMouseCursor::NoDrop;
    int DropRow = -1;   // in this view
    struct {
        int Step = 0;                           // up or down, while the mouse is near an edge
        std::chrono::milliseconds Wait, Next;   // the steps become faster
    } AutoScroll;
};

// Gathers these rows in the gap above that one, or below the last one, in their order; returns their places there.
template <class T> std::vector<int> MoveRows(std::vector<T>& rows, std::vector<int> moved, int gap) {
    std::vector<T> taken;
    for (int row : moved)
        taken.push_back(std::move(rows[size_t(row)]));
    for (auto row = moved.rbegin(); row != moved.rend(); ++row) {
        rows.erase(rows.begin() + *row);
        if (*row < gap) gap--;
    }
    rows.insert(rows.begin() + gap, std::make_move_iterator(taken.begin()), std::make_move_iterator(taken.end()));
    for (int& row : moved)
        row = gap++;
    return moved;
}

// Rows that are known by their number and nothing else. A class derived from this one reads them straight from its data,
// and calls Changed(Items) when that is another; a selected number stays selected.
class TRowList : public TRowView {
public:
    using TRowView::TRowView;
    TProperty<int, TAspect::Selected> ItemIndex{*this, -1};
    void Select(int row);

    int Current() const override { return ItemIndex; }
    bool IsMarked(int row) const override { return size_t(row) < Marks.size() && Marks[size_t(row)]; }
    TRect LabelRect(int row) const override { return RowRect(row); }
    void Changed(TAspect) override;

protected:
    void SetMark(int row, bool marked) override { Marks[size_t(row)] = marked; }
    void SetCurrent(int row) override { ItemIndex = row; }
    std::vector<bool> Marks;
};

#pragma once
#include "ui/Painted.h"
#include "ui/Texts.h"
#include <algorithm>

// How a row looks, and what it stands for.
struct TEntry {
    TPicture Picture = TPicture::None;
    bool Bold = false;
    TColor Color = -1;   // -1: the usual one
    int Item = -1;       // the owner's own number
    bool operator==(const TEntry&) const = default;
};

// For what matters less.
inline TColor Faint() { return Mix(Color(TShade::Text), Color(TShade::Window), 60); }

// Rows one below the other, some of them selected: the common ground of lists and trees.
// A row is known by its place; what it shows is asked for when it is painted, so their number costs nothing.
class TRowView : public TPaintedControl {
public:
    explicit TRowView(TControl& owner);

    bool MultiSelect = false;
    int Lines = 8;                                  // so many can always be seen
    TEvent<> OnActivate;                            // Enter or double click on the current row
    TEvent<bool&> OnEdit;                           // may the label of the current row be edited?
    TEvent<const std::wstring&> OnRename;           // has to take over the new label, or throws to refuse it
    TProperty<int, TAspect::Scrolled> Top{*this};   // the first row shown

    void Pick(int row, TKey held = 0);   // what a click on the row does
    void EditLabel();
    std::vector<int> Marked() const;   // all selected rows

    virtual int RowCount() const = 0;
    virtual int Current() const = 0;   // the row with the focus, or -1
    virtual const std::wstring& LabelOf(int row) const = 0;
    virtual const TEntry& EntryOf(int row) const = 0;
    virtual TRect LabelRect(int row) const = 0;   // with its picture
    virtual std::wstring ReadingOf(int row) const { return LabelOf(row); }
    std::wstring Reading() const override;   // a line for each row
    int RowAt(TPoint) const;                 // or -1
    TRect RowRect(int row) const;

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    void Release(TPoint) override;
    void DoubleClick(TPoint) override;
    bool Char(wchar_t) override;
    bool Key(TKey) override;
    THint HintAt(TPoint) const override;
    TPoint MenuPoint() const override;
    TScroll Scroll() const override { return {Top, PageRows(), RowCount()}; }
    void ScrollTo(int row) override;
    TNeed Need() const override;
    void Changed(TAspect) override;
    bool TabStop() const override { return true; }
    bool HasBorder() const override { return true; }
    std::vector<TControl*> Children() const override { return {const_cast<TLabelEditor*>(&Editor)}; }

protected:
    virtual bool IsMarked(int row) const = 0;
    virtual void SetMark(int row, bool) = 0;
    virtual void SetCurrent(int row) = 0;
    virtual int HeaderHeight() const { return 0; }
    virtual void PaintRow(TCanvas&, int row) const = 0;
    void PaintLabel(TCanvas&, TRect, const std::wstring&, const TEntry&) const;
    THint HintFor(TRect, const std::wstring&, const TEntry&) const;   // the whole text, if it is cut off there
    int RowHeight() const;
    int PageRows() const { return std::max(1, (Area.Height - HeaderHeight()) / RowHeight()); }
    void MoveTo(int row);   // the focus alone
    void MarkOnly(int first, int last);
    void Reveal(int row);

private:
    class TLabelEditor : public TEdit {
    public:
        explicit TLabelEditor(TRowView& view) : TEdit(view, {}), View(view) {}
        bool Key(TKey) override;
        TNeed Need() const override { return {}; }
        TRowView& View;
    };
    void Rename();
    static TRect TextRect(TRect label, const TEntry&);

    TLabelEditor Editor{*this};
    int Anchor = 0;   // where a selection with Shift begins
    bool Picking = false;
    int Pressed = -1;     // one of several selected rows: the others stay selected until it is released
    std::wstring Typed;   // the beginning of the row to go to
    unsigned TypedAt = 0;
};

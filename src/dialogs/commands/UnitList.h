#pragma once
#include "ui/Forms.h"

// The names of units: one below the other with their files behind them, or in several columns of names alone.
class TUnitList : public TListView {
public:
    explicit TUnitList(TControl& owner);
    TProperty<int, TAspect::Items> Across{*this, 1};   // so many columns
    TProperty<bool, TAspect::Items> ShowPaths{*this, true};
    TMenu ColumnsMenu();

    TRect LabelRect(int row) const override;
    std::wstring ReadingOf(int row) const override;
    void Paint(TCanvas&) const override;
    void Press(TPoint p, TKey held) override { TListView::Press(Unfolded(p), held); }
    void PressRight(TPoint p) override { TListView::PressRight(Unfolded(p)); }
    void Release(TPoint p) override { TListView::Release(Unfolded(p)); }
    void DoubleClick(TPoint p) override { TListView::DoubleClick(Unfolded(p)); }
    THint HintAt(TPoint p) const override { return TListView::HintAt(Unfolded(p)); }
    TPoint MenuPoint() const override;
    bool Key(TKey) override;
    TScroll Scroll() const override;
    void ScrollTo(int row) override;
    TNeed Need() const override;
    std::wstring State() const override;   // the number of columns; 0: one
    void SetState(const std::wstring&) override;

protected:
    int HeaderHeight() const override;
    void PaintRow(TCanvas&, int row) const override;

private:
    // To the views above us all columns are one long strip of rows, whose last part is where we are. Its other parts,
    // which would be above us, are the columns before the last one.
    TPoint Unfolded(TPoint) const;
    int LinesShown() const { return std::max(1, Area.Height / RowHeight()); }
    int ColumnHeight() const { return LinesShown() * RowHeight(); }
    int ColumnWidth() const { return std::max(1, Area.Width / Across); }
    int ColumnsFilled() const { return (RowCount() + LinesShown() - 1) / LinesShown(); }
    bool ShowsPaths() const { return ShowPaths && Across == 1; }
};

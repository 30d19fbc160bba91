#pragma once
#include "ui/Rows.h"

class TListView : public TRowView {
public:
    struct TColumn {
        std::wstring Text;
        int Chars;
    };
    struct TRow : std::vector<std::wstring>, TEntry {   // a text for each column
        using vector::vector;
        bool operator==(const TRow&) const = default;
    };
    TListView(TControl& owner, std::vector<TColumn> columns) : TRowView(owner), Columns(std::move(columns)) {}
    const std::vector<TColumn> Columns;
    TProperty<std::vector<TRow>, TAspect::Items> Rows{*this};
    TProperty<int, TAspect::Selected> ItemIndex{*this, -1};
    TProperty<int, TAspect::Items> SortBy{*this};   // 1: the first column, -1: the same backwards, 0: as given
    void Select(int row);
    TEvent<TCanvas&, int, TRect> OnPaintRow;   // draws a row instead of us

    int RowCount() const override { return int(Rows->size()); }
    int Current() const override { return ItemIndex; }
    const std::wstring& LabelOf(int row) const override { return Rows->at(row).at(0); }
    const TEntry& EntryOf(int row) const override { return Rows->at(row); }
    TRect LabelRect(int row) const override { return CellRect(row, 0); }
    std::wstring ReadingOf(int row) const override;
    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    THint HintAt(TPoint) const override;
    std::wstring State() const override { return std::to_wstring(SortBy); }
    void SetState(const std::wstring& state) override;
    TNeed Need() const override;
    void Changed(TAspect) override;

protected:
    bool IsMarked(int row) const override { return Marks[row]; }
    void SetMark(int row, bool marked) override { Marks[row] = marked; }
    void SetCurrent(int row) override { ItemIndex = row; }
    int HeaderHeight() const override { return RowHeight() + 2; }
    void PaintRow(TCanvas&, int row) const override;

private:
    bool Sort();   // false: nothing to do
    int ColumnAt(TPoint) const;
    TRect CellRect(int row, size_t column) const;   // the first column takes the rest
    std::vector<bool> Marks;
};

#pragma once
#include "ui/views/Rows.h"

// Keeps its rows, which have a text for each of its columns.
class TListView : public TRowList {
public:
    enum class TAlign : uint8_t { Left, Right, Middle };
    struct TColumn {
        std::wstring Text;
        int Chars;
        TAlign Align = TAlign::Left;   // of all but the first, which has the pictures
    };
    struct TRow : std::vector<std::wstring>, TEntry {   // a text for each column
        using vector::vector;
        bool operator==(const TRow&) const = default;
    };
    TListView(TControl& owner, std::vector<TColumn> columns);
    const std::vector<TColumn> Columns;
    bool HasHeader = true;
    bool SortsByClick = true;   // on a column; else OnColumnClick alone
    bool OwnerSorts = false;    // after a click on a column, in OnColumnClick: SortBy only shows the arrow
    TProperty<std::vector<TRow>, TAspect::Items> Rows{*this};
    TProperty<int, TAspect::Items> SortBy{*this};   // 1: the first column, -1: the same backwards, 0: as given
    TEvent<int> OnColumnClick;
    void MoveRow(int from, int to);   // and select it there

    int RowCount() const override { return int(Rows->size()); }
    const std::wstring& LabelOf(int row) const override { return Rows->at(size_t(row)).at(0); }
    TEntry EntryOf(int row) const override { return Rows->at(size_t(row)); }
    TRect LabelRect(int row) const override { return CellRect(row, 0); }
    TRect CellRect(int row, size_t column) const;   // the first column takes the rest, until the user gives it a width
    std::wstring ReadingOf(int row) const override;
    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    void Move(TPoint, bool pressed) override;
    void Leave() override;
    TMouseCursor CursorAt(TPoint) const override;
    THint HintAt(TPoint) const override;
    std::wstring State() const override;   // sorting and column widths
    void SetState(const std::wstring& state) override;
    TNeed Need() const override;
    void Changed(TAspect) override;

protected:
    void SetCheck(int row, TCheck check) override;
    int HeaderHeight() const override { return HasHeader ? RowHeight() + 2 : 0; }
    int FullWidth() const override;
    void PaintRow(TCanvas&, int row) const override;

private:
    bool Sort();   // false: nothing to do
    int ColumnAt(TPoint) const;
    int EdgeAt(TPoint) const;   // the column whose right edge can be dragged there; -1: none
    int WidthOf(size_t column) const;
    void PaintCell(TCanvas&, TRect cell, size_t column, const std::wstring& text, const TEntry&) const;
    TRect Aligned(TRect cell, size_t column, const std::wstring& text) const;
    std::vector<int> Widths;             // in hundredths of a character; 0: as the column wants it
    int Dragged = -1, DraggedLeft = 0;   // the column whose edge is dragged, and where it begins
};

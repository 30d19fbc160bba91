#pragma once
#include "ui/Rows.h"
#include <list>

struct TTreeNode : TEntry {
    explicit TTreeNode(std::wstring text = {}, TTreeNode* parent = nullptr) : Text(std::move(text)), Parent(parent) {}
    TTreeNode(const TTreeNode&) = delete;
    TTreeNode& Add(std::wstring text, TEntry entry = {});

    std::wstring Text;
    TTreeNode* const Parent;
    bool Expanded = false, Marked = false;
    int Row = -1;   // the tree's own note
    std::list<TTreeNode> Nodes;
};

class TTreeView : public TRowView {
public:
    using TRowView::TRowView;
    TTreeNode Root;   // not shown; call Changed(Items) after a change
    TProperty<TTreeNode*, TAspect::Selected> Selected{*this};
    void Select(TTreeNode* node);
    void Expand(TTreeNode& node, bool expand);
    std::vector<TTreeNode*> SelectedNodes() const;   // from top to bottom
    TEvent<TTreeNode&> OnExpand;                     // may add the nodes only now
    TEvent<TTreeNode&, bool&> OnDragOver;            // may the selected nodes be dropped on this one?
    TEvent<TTreeNode&> OnDrop;

    int RowCount() const override { return int(Rows().size()); }
    int Current() const override;
    const std::wstring& LabelOf(int row) const override { return Rows()[row]->Text; }
    const TEntry& EntryOf(int row) const override { return *Rows()[row]; }
    TRect LabelRect(int row) const override;
    std::wstring ReadingOf(int row) const override;
    void Press(TPoint, TKey held) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override;
    void DoubleClick(TPoint) override;
    void Leave() override;
    bool Key(TKey) override;
    TCursor CursorAt(TPoint) const override;
    void Changed(TAspect) override;

protected:
    bool IsMarked(int row) const override { return Rows()[row]->Marked; }
    void SetMark(int row, bool marked) override { Rows()[row]->Marked = marked; }
    void SetCurrent(int row) override { Selected = Rows()[row]; }
    void PaintRow(TCanvas&, int row) const override;

private:
    int DepthOf(int row) const;
    const std::vector<TTreeNode*>& Rows() const;   // the nodes that are not inside a collapsed one
    mutable std::vector<TTreeNode*> Flat;
    mutable bool Stale = true;
    TPoint PressedAt;
    bool Draggable = false, Dragging = false;
    TTreeNode* Target = nullptr;   // where the dragged nodes would be dropped
};

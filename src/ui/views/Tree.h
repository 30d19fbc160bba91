#pragma once
#include "ui/views/Rows.h"
#include <functional>
#include <list>

struct TTreeNode : TEntry {
    explicit TTreeNode(std::wstring text = {}, TTreeNode* parent = nullptr) : Text(std::move(text)), Parent(parent) {}
    TTreeNode(const TTreeNode&) = delete;
    TTreeNode& Add(std::wstring text, TEntry entry = {});
    bool HasNodes() const { return MayHaveNodes || !Nodes.empty(); }
    bool IsInside(const TTreeNode& outer) const;   // or is that one

    std::wstring Text;
    TTreeNode* const Parent;
    bool Expanded = false, Marked = false;
    bool MayHaveNodes = false;   // OnExpand adds them
    int Row = -1;                // the tree's own note
    std::list<TTreeNode> Nodes;
};

class TTreeView : public TRowView {
public:
    using TRowView::TRowView;
    TTreeNode Root;   // not shown; call Changed(Items) after a change
    TProperty<TTreeNode*, TAspect::Selected> Selected{*this};
    // Replaces all nodes. New ones with the texts of old ones, from the root on, stay expanded or collapsed and selected.
    void Refill(const std::function<void()>& fill);
    void Select(TTreeNode* node);
    void Expand(TTreeNode& node, bool expand);
    void ExpandAll(TTreeNode& from, bool expand);    // the nodes in it, and in those
    std::vector<TTreeNode*> SelectedNodes() const;   // from top to bottom
    TTreeNode& NodeAt(int row) const { return *Rows()[size_t(row)]; }
    TEvent<TTreeNode&> OnExpand;   // may add the nodes only now
    bool DoubleClickExpands = true;

    int RowCount() const override { return int(Rows().size()); }
    int Current() const override;
    const std::wstring& LabelOf(int row) const override { return NodeAt(row).Text; }
    const TEntry& EntryOf(int row) const override { return NodeAt(row); }
    bool IsMarked(int row) const override { return NodeAt(row).Marked; }
    TRect LabelRect(int row) const override;
    std::wstring ReadingOf(int row) const override;
    void Press(TPoint, TKey held) override;
    void DoubleClick(TPoint) override;
    bool Key(TKey) override;
    void Changed(TAspect) override;

protected:
    void SetMark(int row, bool marked) override { NodeAt(row).Marked = marked; }
    void SetCurrent(int row) override { Selected = &NodeAt(row); }
    void SetCheck(int row, TCheck check) override { NodeAt(row).Check = check; }
    bool MayDrop(const TDrag&) const override;   // not into itself
    int FullWidth() const override { return Widest; }
    void PaintRow(TCanvas&, int row) const override;

private:
    int DepthOf(int row) const;
    void MeasureRows();
    const std::vector<TTreeNode*>& Rows() const;   // the nodes that are not inside a collapsed one
    TRect ButtonRect(int row) const;               // empty where nothing can be expanded
    void Inherit(std::list<TTreeNode>& before, std::list<TTreeNode>& now, TTreeNode*& selected);
    bool ExpandByKey(TTreeNode&, TKey);
    template <class F> void KeepSelection(F change);
    mutable std::vector<TTreeNode*> Flat;
    mutable bool Stale = true;
    int Widest = 0;   // of the rows seen since they were changed
};

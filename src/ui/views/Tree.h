#pragma once
#include "ui/views/TreePast.h"
#include <functional>

struct TTreeNode : TEntry {
    explicit TTreeNode(std::wstring text = {}, TTreeNode* parent = nullptr) : Text(std::move(text)), Parent(parent) {}
    TTreeNode(const TTreeNode&) = delete;
    TTreeNode& Add(std::wstring text, TEntry entry = {});
    bool HasNodes() const { return MayHaveNodes || !Nodes.empty(); }
    bool IsInside(const TTreeNode& outer) const;   // or is that one
    const std::wstring& KnownAs() const { return Key.empty() ? Text : Key; }

    std::wstring Text;
    std::wstring Key;   // by which a refilled tree finds it again, where that isn't its text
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
    // Replaces all nodes. New ones look as those with their keys did: expanded or collapsed, selected, the first one shown.
    // So do those that come back after a while, and one that has only got another key.
    void Refill(const std::function<void()>& fill);
    // The same for a tree that shows something else from now on, with what it remembers of that.
    void Refill(const std::function<void()>& fill, TTreePast past);
    TTreePast Past() const;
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
    TEntry EntryOf(int row) const override { return NodeAt(row); }
    bool IsMarked(int row) const override { return NodeAt(row).Marked; }
    TRect LabelRect(int row) const override;
    std::wstring ReadingOf(int row) const override;
    std::optional<TPart::TRole> PartRole() const override { return TPart::Node; }
    TPart PartAt(int row) const override;
    void Press(TPoint, TKey held) override;
    void DoubleClick(TPoint) override;
    bool Key(TKey) override;
    void Changed(TAspect) override;

protected:
    void SetMark(int row, bool marked) override { NodeAt(row).Marked = marked; }
    void SetCurrent(int row) override { Selected = row < 0 ? nullptr : &NodeAt(row); }
    void SetCheck(int row, TCheck check) override { NodeAt(row).Check = check; }
    bool MayDrop(const TDrag&) const override;   // not into itself
    int FullWidth() const override { return Widest; }
    void PaintRow(TCanvas&, int row) const override;

private:
    // While it lives the nodes are replaced, and nobody hears of changes.
    struct TSilence {
        explicit TSilence(TTreeView& tree) : Tree(tree) { Tree.Silent = Tree.Stale = true; }
        ~TSilence() {
            Tree.Silent = false;
            Tree.Stale = true;   // also when the owner could not fill it
        }
        TTreeView& Tree;
    };
    void Replace(const std::function<void()>& fill);
    int DepthOf(int row) const;
    void MeasureRows();
    const std::vector<TTreeNode*>& Rows() const;   // the nodes that are not inside a collapsed one
    TRect ButtonRect(int row) const;               // empty where nothing can be expanded
    bool ExpandByKey(TTreeNode&, TKey);
    void SetExpanded(TTreeNode&, bool expand);
    void SetAllExpanded(TTreeNode& from, bool expand);
    template <class F> void ChangeExpanded(F change);
    mutable std::vector<TTreeNode*> Flat;
    mutable bool Stale = true;
    int Widest = 0;    // of the rows seen since they were changed
    TTreePast Known;   // what it showed before it was refilled
    bool Silent = false;
};

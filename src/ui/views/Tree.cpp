#include "ui/views/Tree.h"
#include "ui/Forms.h"
#include <unordered_map>

TTreeNode& TTreeNode::Add(std::wstring text, TEntry entry) {
    auto& node = Nodes.emplace_back(std::move(text), this);
    static_cast<TEntry&>(node) = entry;
    return node;
}

bool TTreeNode::IsInside(const TTreeNode& outer) const {
    auto* node = this;
    while (node && node != &outer)
        node = node->Parent;
    return node;
}

static void Flatten(std::list<TTreeNode>& nodes, std::vector<TTreeNode*>& rows) {
    for (auto& node : nodes) {
        node.Row = int(rows.size());
        rows.push_back(&node);
        if (node.Expanded) Flatten(node.Nodes, rows);
    }
}

const std::vector<TTreeNode*>& TTreeView::Rows() const {
    if (std::exchange(Stale, false)) {
        Flat.clear();
        Flatten(const_cast<TTreeNode&>(Root).Nodes, Flat);
    }
    return Flat;
}

int TTreeView::Current() const {
    Rows();
    return *Selected ? Selected->Row : -1;
}

void TTreeView::Refill(const std::function<void()>& fill) {
    auto marked = SelectedNodes();
    TTreeNode *before = *Selected, *selected = before;
    Selected = nullptr;
    // For those that take their places
    for (auto* node : marked)
        node->Marked = true;
    std::list<TTreeNode> old;
    old.swap(Root.Nodes);
    fill();
    Inherit(old, Root.Nodes, selected);
    int top = Top;
    Changed(TAspect::Items);
    if (selected != before && selected->Row >= 0) MoveTo(selected->Row);
    ScrollTo(top);
}

void TTreeView::Inherit(std::list<TTreeNode>& before, std::list<TTreeNode>& now, TTreeNode*& selected) {
    std::unordered_map<std::wstring_view, std::vector<TTreeNode*>> old;   // the last one first
    for (auto node = before.rbegin(); node != before.rend(); ++node)
        old[node->Text].push_back(&*node);
    for (auto& node : now) {
        auto found = old.find(node.Text);
        if (found == old.end() || found->second.empty()) continue;
        auto& former = *found->second.back();
        found->second.pop_back();
        if (former.Expanded && node.MayHaveNodes && node.Nodes.empty()) OnExpand(node);
        node.Expanded = former.Expanded && node.HasNodes();
        node.Marked = former.Marked;
        if (selected == &former) selected = &node;
        if (!former.Nodes.empty()) Inherit(former.Nodes, node.Nodes, selected);
    }
}

void TTreeView::Select(TTreeNode* node) {
    Selected = node;
    Happened(OnChange);
}

void TTreeView::Expand(TTreeNode& node, bool expand) {
    if (expand)
        OnExpand(node);
    else
        for (auto* marked : SelectedNodes())
            marked->Marked = marked == &node || !marked->IsInside(node);
    bool hides = !expand && *Selected && Selected->IsInside(node) && Selected != &node;
    node.Expanded = expand;
    Changed(TAspect::Expanded);
    if (hides) Select(&node);
}

void TTreeView::ExpandAll(TTreeNode& from, bool expand) {
    for (auto& node : from.Nodes) {
        if (expand && !node.Expanded) OnExpand(node);
        node.Expanded = expand && node.HasNodes();
        ExpandAll(node, expand);
    }
    if (&from == &Root) Changed(TAspect::Expanded);
}

std::vector<TTreeNode*> TTreeView::SelectedNodes() const {
    std::vector<TTreeNode*> nodes;
    for (int row : Marked())
        nodes.push_back(&NodeAt(row));
    return nodes;
}

void TTreeView::Changed(TAspect aspect) {
    if (aspect == TAspect::Items || aspect == TAspect::Expanded) Stale = true;
    if (aspect == TAspect::Selected && *Selected)
        for (auto* outer = Selected->Parent; outer; outer = outer->Parent) {
            if (outer->Expanded) continue;
            outer->Expanded = true;
            Stale = true;
        }
    // It is gone
    if (aspect == TAspect::Items && !std::count(Rows().begin(), Rows().end(), *Selected)) Selected = nullptr;
    if (aspect == TAspect::Items || aspect == TAspect::Expanded) Widest = 0;
    if (aspect != TAspect::Selected) MeasureRows();
    TRowView::Changed(aspect);
}

// The selected node may vanish in a collapsed one, which is selected then.
template <class F> void TTreeView::KeepSelection(F change) {
    auto* node = *Selected;
    change();
    for (auto* outer = node->Parent; outer && outer != &Root; outer = outer->Parent)
        if (!outer->Expanded) node = outer;
    if (node != *Selected)
        Select(node);
    else
        Reveal(Current());
}

// Ctrl with the arrows: the whole tree; Shift: the node and its neighbours; alone: the node, or a step in or out.
bool TTreeView::ExpandByKey(TTreeNode& node, TKey key) {
    bool expand = (key & 0xFF) == kRight;
    if (key & kCtrl)
        KeepSelection([&] { ExpandAll(Root, expand); });
    else if (key & kShift)
        KeepSelection([&] {
            for (auto& sibling : node.Parent->Nodes)
                if (sibling.HasNodes() && sibling.Expanded != expand) Expand(sibling, expand);
        });
    else if (node.Expanded != expand && node.HasNodes())
        Expand(node, expand);
    else if (expand && !node.Nodes.empty())
        Pick(node.Row + 1);
    else if (!expand && node.Parent != &Root)
        Pick(node.Parent->Row);
    return true;
}

bool TTreeView::Key(TKey key) {
    TKey pressed = key & ~(kShift | kCtrl);
    bool steps = pressed == kLeft || pressed == kRight;
    if (!steps && pressed != kAdd && pressed != kSubtract) return TRowView::Key(key);
    auto* node = *Selected;
    if (!node) return false;
    if (steps) return ExpandByKey(*node, key);
    Expand(*node, pressed == kAdd);
    return true;
}

int TTreeView::DepthOf(int row) const {
    int depth = 0;
    for (auto* outer = NodeAt(row).Parent; outer != &Root; outer = outer->Parent)
        depth++;
    return depth;
}

std::wstring TTreeView::ReadingOf(int row) const { return std::wstring(size_t(2 * DepthOf(row)), L' ') + LabelOf(row); }

TRect TTreeView::LabelRect(int row) const {
    TRect r = RowRect(row);
    int indent = (1 + DepthOf(row)) * Desktop->PictureSize();
    return {r.Left + indent, r.Top, r.Width - indent, r.Height};
}

TRect TTreeView::ButtonRect(int row) const {
    TRect label = LabelRect(row);
    int size = NodeAt(row).HasNodes() ? Desktop->PictureSize() : 0;
    return {label.Left - size, label.Top, size, label.Height};
}

void TTreeView::MeasureRows() {
    int indent = Desktop->PictureSize();
    for (int row = Top; row < std::min(RowCount(), Top + PageRows()); row++) {
        auto& node = NodeAt(row);
        int depth = 1 + DepthOf(row) + node.Pictures();
        Widest = std::max(Widest, depth * indent + Desktop->Measure(node.Text, {.Bold = node.Bold}).Width + Gap());
    }
}

void TTreeView::PaintRow(TCanvas& canvas, int row) const {
    auto& node = NodeAt(row);
    if (TRect button = ButtonRect(row); button.Width)
        canvas.PictureIn(button, node.Expanded ? TPicture::Open : TPicture::Closed);
    PaintLabel(canvas, LabelRect(row), node.Text, node);
}

void TTreeView::Press(TPoint p, TKey held) {
    int row = RowAt(p);
    if (row >= 0 && ButtonRect(row).Holds(p)) return Expand(NodeAt(row), !NodeAt(row).Expanded);
    TRowView::Press(p, held);
}

bool TTreeView::MayDrop(const TDrag& drag) const {
    if (&drag.From != this || drag.Row < 0) return true;
    auto nodes = SelectedNodes();
    return std::none_of(nodes.begin(), nodes.end(), [&](auto* node) { return NodeAt(drag.Row).IsInside(*node); });
}

void TTreeView::DoubleClick(TPoint p) {
    int row = RowAt(p);
    if (row >= 0 && DoubleClickExpands && NodeAt(row).HasNodes()) Expand(NodeAt(row), !NodeAt(row).Expanded);
    TRowView::DoubleClick(p);
}

#include "ui/views/Tree.h"
#include "ui/Forms.h"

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
    Rows();
    Known.Remember(Root.Nodes, *Selected, Top);
    Replace(fill);
}

void TTreeView::Refill(const std::function<void()>& fill, TTreePast past) {
    Known = std::move(past);
    Replace(fill);
}

TTreePast TTreeView::Past() const {
    Rows();
    TTreePast past = Known;
    past.Remember(Root.Nodes, *Selected, Top);
    return past;
}

void TTreeView::Replace(const std::function<void()>& fill) {
    {
        TSilence silence(*this);
        Selected = nullptr;
        Root.Nodes.clear();
        fill();
        auto found = Known.Recall(Root.Nodes, OnExpand);
        Stale = true;
        Rows();
        Selected = found.Selected;
        Top = found.First && found.First->Row >= 0 ? found.First->Row : Known.Top;
    }
    Changed(TAspect::Items);
    Known.Top = Top;
}

void TTreeView::Select(TTreeNode* node) {
    Selected = node;
    Happened(OnChange);
}

void TTreeView::Expand(TTreeNode& node, bool expand) {
    ChangeExpanded([&] { SetExpanded(node, expand); });
}

void TTreeView::ExpandAll(TTreeNode& from, bool expand) {
    ChangeExpanded([&] { SetAllExpanded(from, expand); });
}

void TTreeView::SetExpanded(TTreeNode& node, bool expand) {
    if (expand && !node.Expanded) OnExpand(node);
    node.Expanded = expand && node.HasNodes();
}

void TTreeView::SetAllExpanded(TTreeNode& from, bool expand) {
    for (auto& node : from.Nodes) {
        SetExpanded(node, expand);
        SetAllExpanded(node, expand);
    }
}

// The outermost collapsed node around this one, or null.
static TTreeNode* HiddenBy(const TTreeNode& node) {
    TTreeNode* hidden = nullptr;
    for (auto* outer = node.Parent; outer && outer->Parent; outer = outer->Parent)
        if (!outer->Expanded) hidden = outer;
    return hidden;
}

// What vanishes in a collapsed node is no longer selected. If the current one does, that node takes its place.
template <class F> void TTreeView::ChangeExpanded(F change) {
    auto marked = SelectedNodes();
    change();
    for (auto* node : marked)
        if (HiddenBy(*node)) node->Marked = false;
    Stale = true;
    auto* taker = *Selected ? HiddenBy(**Selected) : nullptr;
    if (taker) Selected = taker;
    Changed(TAspect::Expanded);
    if (taker) Happened(OnChange);
}

std::vector<TTreeNode*> TTreeView::SelectedNodes() const {
    std::vector<TTreeNode*> nodes;
    for (int row : Marked())
        nodes.push_back(&NodeAt(row));
    return nodes;
}

void TTreeView::Changed(TAspect aspect) {
    if (aspect == TAspect::Items || aspect == TAspect::Expanded) Stale = true;
    if (Silent) return;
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

// Ctrl with the arrows: the whole tree; Shift: the node and its neighbours; alone: the node, or a step in or out.
bool TTreeView::ExpandByKey(TTreeNode& node, TKey key) {
    bool expand = (key & 0xFF) == kRight;
    if (key & (kCtrl | kShift)) {
        ChangeExpanded([&] {
            if (key & kCtrl) return SetAllExpanded(Root, expand);
            for (auto& sibling : node.Parent->Nodes)
                SetExpanded(sibling, expand);
        });
        Reveal(Current());
    } else if (node.Expanded != expand && node.HasNodes())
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

TPart TTreeView::PartAt(int row) const {
    auto part = TRowView::PartAt(row);
    auto& node = NodeAt(row);
    if (node.HasNodes()) part.Expanded = node.Expanded;
    return part;
}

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
        Widest = std::max(Widest, depth * indent + Desktop->Measure(node.Text, FontOf(node)).Width + Gap());
    }
}

void TTreeView::PaintRow(TCanvas& canvas, int row) const {
    auto& node = NodeAt(row);
    if (TRect button = ButtonRect(row); button.Width)
        canvas.PictureIn(button, node.Expanded ? TPicture::Open : TPicture::Closed);
    PaintLabel(canvas, row);
}

void TTreeView::Press(TPoint p, TKey held) {
    int row = RowAt(p);
    if (row >= 0 && ButtonRect(row).Holds(p)) return Expand(NodeAt(row), !NodeAt(row).Expanded);
    TRowView::Press(p, held);
}

bool TTreeView::MayDrop(const TDrag& drag) const {
    if (&drag.From != this || drag.Row < 0 || drag.Row >= RowCount()) return true;
    auto nodes = SelectedNodes();
    return std::none_of(nodes.begin(), nodes.end(), [&](auto* node) { return NodeAt(drag.Row).IsInside(*node); });
}

void TTreeView::DoubleClick(TPoint p) {
    int row = RowAt(p);
    if (row >= 0 && ButtonRect(row).Holds(p)) return Press(p, 0);
    if (row >= 0 && DoubleClickExpands && NodeAt(row).HasNodes()) Expand(NodeAt(row), !NodeAt(row).Expanded);
    TRowView::DoubleClick(p);
}

#include "ui/Tree.h"

TTreeNode& TTreeNode::Add(std::wstring text, TEntry entry) {
    auto& node = Nodes.emplace_back(std::move(text), this);
    static_cast<TEntry&>(node) = entry;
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
    return *Selected ? (*Selected)->Row : -1;
}

void TTreeView::Select(TTreeNode* node) {
    Selected = node;
    Happened(OnChange);
}

static bool IsInside(const TTreeNode* node, const TTreeNode& outer) {
    while (node && node != &outer) node = node->Parent;
    return node;
}

void TTreeView::Expand(TTreeNode& node, bool expand) {
    if (expand) OnExpand(node);
    else
        for (auto* marked : SelectedNodes()) marked->Marked = marked == &node || !IsInside(marked, node);
    bool hides = !expand && IsInside(*Selected, node);
    node.Expanded = expand;
    Changed(TAspect::Expanded);
    if (hides && Selected != &node) Select(&node);
}

std::vector<TTreeNode*> TTreeView::SelectedNodes() const {
    std::vector<TTreeNode*> nodes;
    for (int row : Marked()) nodes.push_back(Rows()[row]);
    return nodes;
}

void TTreeView::Changed(TAspect aspect) {
    if (aspect == TAspect::Items || aspect == TAspect::Expanded) Stale = true;
    if (aspect == TAspect::Selected && *Selected)
        for (auto* outer = (*Selected)->Parent; outer; outer = outer->Parent) Stale |= !std::exchange(outer->Expanded, true);
    if (aspect == TAspect::Items && !std::count(Rows().begin(), Rows().end(), *Selected)) Selected = nullptr;   // it is gone
    TRowView::Changed(aspect);
}

bool TTreeView::Key(TKey key) {
    if (key == kEscape && Dragging) return Leave(), true;
    auto* node = *Selected;
    if (!node || (key != kLeft && key != kRight)) return TRowView::Key(key);
    bool expand = key == kRight;
    if (node->Expanded != expand && !node->Nodes.empty()) Expand(*node, expand);
    else if (expand && !node->Nodes.empty()) Pick(node->Row + 1);
    else if (!expand && node->Parent != &Root) Pick(node->Parent->Row);
    return true;
}

int TTreeView::DepthOf(int row) const {
    int depth = 0;
    for (auto* outer = Rows()[row]->Parent; outer != &Root; outer = outer->Parent) depth++;
    return depth;
}

std::wstring TTreeView::ReadingOf(int row) const { return std::wstring(2 * DepthOf(row), L' ') + LabelOf(row); }

TRect TTreeView::LabelRect(int row) const {
    TRect r = RowRect(row);
    r.Left = (1 + DepthOf(row)) * Desktop->PictureSize();
    r.Width -= r.Left;
    return r;
}

void TTreeView::PaintRow(TCanvas& canvas, int row) const {
    auto& node = *Rows()[row];
    TRect label = LabelRect(row);
    int button = Desktop->PictureSize();
    if (&node == Target) canvas.Frame(RowRect(row), HotColor(100), HotColor(15));
    if (!node.Nodes.empty())
        canvas.PictureIn({label.Left - button, label.Top, button, label.Height},
                         node.Expanded ? TPicture::Open : TPicture::Closed);
    PaintLabel(canvas, label, node.Text, node);
}

void TTreeView::Press(TPoint p, TKey held) {
    int row = RowAt(p);
    auto* node = row < 0 ? nullptr : Rows()[row];
    bool onButton = node && !node->Nodes.empty() && p.X < LabelRect(row).Left &&
                    p.X >= LabelRect(row).Left - Desktop->PictureSize();
    if (onButton) return Expand(*node, !node->Expanded);
    Draggable = node && OnDrop;
    PressedAt = p;
    TRowView::Press(p, held);
}

void TTreeView::Move(TPoint p, bool pressed) {
    const int slack = 4;
    if (!pressed || !Draggable) return;
    Dragging |= abs(p.X - PressedAt.X) > slack || abs(p.Y - PressedAt.Y) > slack;
    if (!Dragging) return;
    if (p.Y < RowHeight() / 2) ScrollTo(Top - 1);
    if (p.Y > Area.Height - RowHeight() / 2) ScrollTo(Top + 1);
    int row = RowAt(p);
    Target = row < 0 ? nullptr : Rows()[row];
    bool may = Target;
    for (auto* node : SelectedNodes()) may &= !IsInside(Target, *node);
    if (may) OnDragOver(*Target, may);
    if (!may) Target = nullptr;
    TControl::Changed(TAspect::Selected);
}

void TTreeView::Release(TPoint p) {
    auto* target = Target;
    bool dragged = Dragging;
    Leave();
    if (!dragged) return TRowView::Release(p);
    if (target) Happened([&] { OnDrop(*target); });
}

void TTreeView::Leave() {
    Draggable = Dragging = false;
    Target = nullptr;
    TControl::Changed(TAspect::Selected);
}

TCursor TTreeView::CursorAt(TPoint) const { return !Dragging ? TCursor::Arrow : Target ? TCursor::Drop : TCursor::NoDrop; }

void TTreeView::DoubleClick(TPoint p) {
    int row = RowAt(p);
    if (row >= 0 && !OnActivate && !Rows()[row]->Nodes.empty()) return Expand(*Rows()[row], !Rows()[row]->Expanded);
    TRowView::DoubleClick(p);
}

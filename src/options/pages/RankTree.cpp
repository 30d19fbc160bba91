#include "options/pages/RankTree.h"
#include "rtl/text/Format.h"
#include <set>

TRankTree::TRankTree(TControl& owner, int groups) : TTreeView(owner), Groups(groups) {
    CanDrag = true;
    OnDragOver = [this](TDrag& drag) {
        drag.May = &drag.From == this && drag.Row >= 0 && Selected && Selected->Parent != &Root &&
                   &GroupAt(drag.Row) != Selected->Parent;
    };
    OnDrop = [this](TDrag& drag) { MoveTo(**Selected, GroupAt(drag.Row)); };
}

std::wstring TRankTree::GroupName(int group) const {
    if (group == 0) return L"Top Group";
    return group == Groups - 1 ? L"Bottom Group" : Format(L"Group %d", group);
}

void TRankTree::Show(std::span<const int> ranks, const std::function<std::wstring(int)>& nameOf) {
    const std::set<int> used(ranks.begin(), ranks.end());
    Selected = nullptr;
    Root.Nodes.clear();
    for (int i = 0; i < Groups; i++)
        Root.Add(GroupName(i)).Expanded = true;
    for (int i = 0; i < int(ranks.size()); i++) {
        const auto group = std::distance(used.begin(), used.find(ranks[size_t(i)]));
        std::next(Root.Nodes.begin(), group)->Add(nameOf(i), {.Item = i});
    }
    Changed(TAspect::Items);
}

std::vector<int> TRankTree::Ranks() const {
    std::map<int, int> ranks;
    int group = 0;
    for (auto& node : Root.Nodes) {
        for (auto& thing : node.Nodes)
            ranks[thing.Item] = group;
        group++;
    }
    std::vector<int> all;
    for (auto& [thing, rank] : ranks)
        all.push_back(rank);
    return all;
}

TTreeNode& TRankTree::GroupAt(int row) const {
    auto& node = NodeAt(row);
    return node.Parent == &Root ? node : *node.Parent;
}

void TRankTree::MoveTo(TTreeNode& thing, TTreeNode& group) {
    auto& from = thing.Parent->Nodes;
    auto& moved = group.Add(thing.Text, {.Item = thing.Item});
    group.Expanded = true;
    Selected = nullptr;
    from.remove_if([&](auto& node) { return &node == &thing; });
    Changed(TAspect::Items);
    Select(&moved);
}

bool TRankTree::Key(TKey key) {
    const bool up = key == (kCtrl | kUp), down = key == (kCtrl | kDown);
    if ((!up && !down) || !Selected || Selected->Parent == &Root) return TTreeView::Key(key);
    auto group = std::ranges::find_if(Root.Nodes, [&](auto& node) { return &node == Selected->Parent; });
    if (up && group != Root.Nodes.begin()) MoveTo(**Selected, *std::prev(group));
    if (down && std::next(group) != Root.Nodes.end()) MoveTo(**Selected, *std::next(group));
    return true;
}

#pragma once
#include "ui/views/Tree.h"
#include <span>

// An order of things: those in a group have the same rank, and the upper groups come first. The user drags them from
// group to group, or moves them by Ctrl+Up and Ctrl+Down.
class TRankTree : public TTreeView {
public:
    TRankTree(TControl& owner, int groups);
    void Show(std::span<const int> ranks, const std::function<std::wstring(int)>& nameOf);
    std::vector<int> Ranks() const;   // of each thing

    bool Key(TKey) override;

private:
    void MoveTo(TTreeNode& thing, TTreeNode& group);
    TTreeNode& GroupAt(int row) const;
    std::wstring GroupName(int group) const;
    const int Groups;
};

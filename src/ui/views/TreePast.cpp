#include "ui/views/Tree.h"
#include <unordered_map>

// Gives each node once.
class TTreePast::TFinder {
public:
    explicit TFinder(TNodes& nodes) {
        for (auto node = nodes.rbegin(); node != nodes.rend(); ++node)
            Left[node->Key].push_back(&*node);
    }
    TNode* Take(const std::wstring& key) {
        auto found = Left.find(key);
        if (found == Left.end() || found->second.empty()) return nullptr;
        TNode* node = found->second.back();
        found->second.pop_back();
        return node;
    }
    // The only one that is left of those that were there the last time.
    TNode* TakeLast() const {
        TNode* last = nullptr;
        for (auto& [key, nodes] : Left)
            for (TNode* node : nodes) {
                if (node->Gone) continue;
                if (last) return nullptr;
                last = node;
            }
        return last;
    }

private:
    std::unordered_map<std::wstring_view, std::vector<TNode*>> Left;   // of one key the first one stands last
};

template <class F> void TTreePast::ForAll(TNodes& nodes, F change) {
    for (auto& node : nodes) {
        change(node);
        ForAll(node.Nodes, change);
    }
}

void TTreePast::Remember(const TTreeNodes& nodes, const TTreeNode* selected, int top) {
    bool scrolled = top != Top;
    ForAll(Nodes, [&](TNode& node) {
        node.Gone = true;
        if (selected) node.Marked = node.Selected = false;   // what has gone is selected until something else is
        if (scrolled) node.Row = INT_MAX;
    });
    bool begins = top == 0;   // then it goes on doing so, whatever comes in there
    Note(Nodes, nodes, selected, scrolled && !begins ? top : INT_MAX);
    Top = top;
}

void TTreePast::Note(TNodes& known, const TTreeNodes& nodes, const TTreeNode* selected, int top) {
    TFinder finder(known);
    for (auto& node : nodes) {
        TNode* noted = finder.Take(node.KnownAs());
        if (!noted) noted = &known.emplace_back(TNode{node.KnownAs()});
        noted->Gone = false;
        noted->Picture = node.Picture;
        if (node.HasNodes()) noted->Expanded = node.Expanded;
        if (node.Marked) noted->Marked = true;
        if (&node == selected) noted->Selected = true;
        if (node.Row >= top) noted->Row = node.Row;
        Note(noted->Nodes, node.Nodes, selected, node.Expanded ? top : INT_MAX);
    }
}

TTreePast::TFound TTreePast::Recall(TTreeNodes& nodes, const TEvent<TTreeNode&>& expand) {
    TFound found;
    Recall(Nodes, nodes, found, expand);
    return found;
}

void TTreePast::Recall(TNodes& known, TTreeNodes& nodes, TFound& found, const TEvent<TTreeNode&>& expand) {
    TFinder finder(known);
    std::vector<TTreeNode*> strangers;
    for (auto& node : nodes)
        if (TNode* former = finder.Take(node.KnownAs()))
            Recall(*former, node, found, expand);
        else
            strangers.push_back(&node);

    // One has come and one has gone: its name is being typed.
    if (strangers.size() != 1) return;
    TNode* former = finder.TakeLast();
    if (!former || former->Picture != strangers[0]->Picture) return;
    former->Key = strangers[0]->KnownAs();
    Recall(*former, *strangers[0], found, expand);
}

void TTreePast::Recall(TNode& former, TTreeNode& node, TFound& found, const TEvent<TTreeNode&>& expand) {
    bool expanded = former.Expanded.value_or(node.Expanded);
    if (expanded && node.MayHaveNodes && node.Nodes.empty()) expand(node);
    node.Expanded = expanded && node.HasNodes();
    node.Marked = former.Marked;
    if (former.Selected) found.Selected = &node;
    if (former.Row < found.FirstRow) {
        found.First = &node;
        found.FirstRow = former.Row;
    }
    Recall(former.Nodes, node.Nodes, found, expand);
}

#pragma once
#include "ui/views/Rows.h"
#include <climits>
#include <list>

struct TTreeNode;

// How the nodes of a tree looked, for those that take their places. A node is known by its key among its neighbours, and
// nodes that share one by their order. What has gone is not forgotten: a passing error may only have hidden it.
class TTreePast {
public:
    using TTreeNodes = std::list<TTreeNode>;
    void Remember(const TTreeNodes&, const TTreeNode* selected, int top);   // the tree shows them from that row on

    struct TFound {
        TTreeNode* Selected = nullptr;   // null, as the next: it isn't among them
        TTreeNode* First = nullptr;      // the first one shown
        int FirstRow = INT_MAX;          // the row where that one stood
    };
    TFound Recall(TTreeNodes&, const TEvent<TTreeNode&>& expand);   // gives new nodes the looks of the former ones

    int Top = 0;   // where the tree begins since then: if it changes, the user has scrolled

private:
    struct TNode {
        std::wstring Key;
        TPicture Picture = TPicture::None;
        std::optional<bool> Expanded;   // nothing: there was never anything in it
        bool Marked = false, Selected = false;
        bool Gone = false;
        int Row = INT_MAX;   // INT_MAX: above the first one shown
        std::list<TNode> Nodes;
    };
    using TNodes = std::list<TNode>;
    class TFinder;
    template <class F> static void ForAll(TNodes&, F change);
    static void Note(TNodes&, const TTreeNodes&, const TTreeNode* selected, int top);
    static void Recall(TNodes&, TTreeNodes&, TFound&, const TEvent<TTreeNode&>& expand);
    static void Recall(TNode&, TTreeNode&, TFound&, const TEvent<TTreeNode&>& expand);
    TNodes Nodes;
};

#pragma once
#include "engine/DesignerInterface.h"
#include "session/MainOptions.h"
#include "sourcemodel/model/CodeItems.h"
#include "ui/views/Tree.h"
#include <map>
#include <set>

// What a node of the contents tree stands for. References are names that the module mentions and doesn't declare.
enum TNodeKind : uint8_t { nkItem, nkMessages, nkAncestor, nkInterface, nkRegion, nkModuleSearch };
struct TContentsNode {
    TNodeKind Kind = nkItem;
    TCodeItem* Item = nullptr;               // the entity or the messages
    TClassKind ReferredKind = clUndefined;   // of an ancestor or interface, whose name is the node's text
    const TSourceRegion* Region = nullptr;
};

// What the user wants to see in the tree.
struct TContentsView {
    TContentsDisplayMode Mode = dmHierarchy;
    bool QualifyNestedClasses = true;   // in the hierarchy
    bool Ancestors = false, Interfaces = false, Regions = false;
    TCodeItems ModuleSubItems;   // in Pascal
};

// Fills the explorer's contents tree from a module. The number of a tree's node (TEntry::Item) is its place in Nodes.
class TClassTreeBuilder {
public:
    TClassTreeBuilder(TTreeNode& root, std::vector<TContentsNode>& nodes, TModuleItem&, TDesignerInterface&,
                      TContentsView);

    void Build();
    bool HasRecursion() const { return Recursion; }   // of classes that inherit from each other
    TTreeNode* AddMessages(TMessagesItem&);           // null when there are none
    void AddModuleSearch();

private:
    TTreeNode& Add(TTreeNode& parent, const std::wstring& text, TPicture, TContentsNode);
    void AddItemTree(TTreeNode& parent, TCodeItem&, TCodeItems kinds);
    TTreeNode& AddClass(TTreeNode& parent, TClassItem&);
    void AddRegions(TTreeNode& parent, const TSourceRegion&, const TCodeItem& owner);
    void AddModuleNode();
    TTreeNode* AddMessagesTo(TTreeNode& parent, TMessagesItem&);

    void BuildHierarchy();
    TClassItem* AncestorInModule(const TClassItem&) const;
    void AddWithDescendants(TTreeNode& parent, TClassItem&);
    std::wstring ClassText(const TClassItem&) const;

    TTreeNode& Root;
    std::vector<TContentsNode>& Nodes;
    TModuleItem& Module;
    TDesignerInterface& Designer;
    const TContentsView View;
    bool Recursion = false;

    std::multimap<std::wstring, TClassItem*> ClassesByName;
    std::map<const TClassItem*, std::vector<TClassItem*>> Descendants;
    std::set<const TClassItem*> Placed;
};

#pragma once
#include "engine/editor/CopyBuffer.h"
#include "explorer/views/ContentsTree.h"
#include "explorer/views/MembersView.h"
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/model/Messages.h"

// What is selected in an explorer. Its items are gone with the next parse, so each command gets it anew.
struct TExplorerSelection {
    TSourceLanguageKind Language = lanPascal;
    bool HasModule = false;   // one whose kind is known
    bool CanUndo = false;     // the last command
    TRearrangeMode Mode = rmOff;

    const TContentsNode* Node = nullptr;   // of the tree; null: none
    std::wstring NodeText;
    TCodeItem* Item = nullptr;   // the entity of the node; of a section or uses clause its module

    TCodeItem* Member = nullptr;   // the row with the focus, if it is selected or nothing is
    TItemList Members;             // all selected rows
    bool HasRows = false;
    std::vector<TMessageDetails> Messages;   // the selected ones of a group

    TCodeItemKind NodeKind() const;
    std::wstring MessageCategory() const;   // of the group of messages; empty: it is none
    bool IsModuleSearch() const { return Node && Node->Kind == nkModuleSearch; }
    TClassItem* Class() const { return dynamic_cast<TClassItem*>(Item); }
    TProcItem* Routine() const { return dynamic_cast<TProcItem*>(Member); }
    const TClassifierKind& Classifier() const;   // of the node
    bool Takes(TCodeItemKind member) const { return Classifier().ChildKinds.Has(member); }
    TCodeItem& ContainerForNew() const;   // where new types go

    // The selected members and the type that they are in. A search shows members of many types; they are refused together.
    struct TGroup {
        TCodeItem* Container = nullptr;
        TItemList Members;
    };
    TGroup OneType() const;
    TEntityCopy Copy() const;   // of these members
};

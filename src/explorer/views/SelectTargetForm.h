#pragma once
#include "explorer/views/ContentsTree.h"
#include "ui/Forms.h"

enum class TMemberTransfer { Copy, Move };

// Asks for the type to which members of another one go.
class TLWSelectTargetForm : public TDialog {
public:
    TLWSelectTargetForm(TMemberTransfer, const TCodeItem& source, TModuleItem&, TDesignerInterface&);
    TCodeItem* SelectedTarget() const;
    void Accept() override;

    TTreeView Tree{*this};

private:
    const TMemberTransfer Transfer;
    const TCodeItem& Source;
    std::vector<TContentsNode> Nodes;   // of the tree, by their numbers
};

// Null: the user changed his mind. The module's model must stay while he thinks: the caller holds an edit bracket.
TCodeItem* SelectTarget(TMemberTransfer, const TCodeItem& source, TModuleItem&, TDesignerInterface&);

TLines SplitEntityPath(std::wstring_view path);   // TOuter::TInner::Run

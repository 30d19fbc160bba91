#pragma once
#include "ui/Forms.h"

// What the explorer's control shows: the module in the front editor.
class TExplorerPane : public TForm {
public:
    TExplorerPane() : TForm(L"Explorer") { Layout = Column(Tree); }
    void ShowModule(const std::wstring& fileName) {
        Tree.Selected = nullptr;
        Tree.Root.Nodes.clear();
        if (!fileName.empty()) Tree.Root.Add(fileName.substr(fileName.find_last_of(L"\\/") + 1));
        Tree.Changed(TAspect::Items);
    }

private:
    TTreeView Tree{*this};
};

#include "explorer/ExplorerPane.h"

// A node's number is the line of its entity: the model may have gone when the user clicks.
static void AddEntities(TTreeNode& parent, const TCodeItem& container) {
    static constexpr TCodeItems shown = EntityKinds + TCodeItems{ckNameSpace} - TCodeItems{ckMethodImpl};
    for (auto& item : container.Children) {
        if (!shown.Has(item->Kind)) {
            AddEntities(parent, *item);
            continue;
        }
        auto& node = parent.Add(item->Name, {.Bold = NameScopeKinds.Has(item->Kind), .Item = item->LineNr});
        node.Expanded = true;
        if (NameScopeKinds.Has(item->Kind)) AddEntities(node, *item);
    }
}

static TTreeNode* FindLine(TTreeNode& parent, int line) {
    for (auto& node : parent.Nodes) {
        if (node.Item == line) return &node;
        if (auto* inner = FindLine(node, line)) return inner;
    }
    return nullptr;
}

TExplorerPane::TExplorerPane()
    : TForm(L"Explorer"), FontObserver(MainOptions(), [this](TORVELOptions::TChanges changes) {
          auto& options = MainOptions();
          if (changes.Has(mcFont)) Font = options.DefaultFont ? TFont() : TFont{options.FontName, options.FontSize};
      }) {
    Layout = Column(Tree);
    Tree.OnChange = [this] { GoToEntity(); };
    Tree.OnActivate = [this] {
        GoToEntity();
        FrontModule().EditorInterface().FocusEditor();
    };
    FontObserver.OnChange(mcFont);
    ShowModule();
}

void TExplorerPane::ShowModule() {
    Tree.Refill([this] { AddEntities(Tree.Root, FrontModule().GetModuleItem()); });
    if (!FrontModule().IsAttaching()) ShowEntity(CurrentEntityTracker().Current());
}

void TExplorerPane::ShowEntity(const TCurrentEntityInfo& info) {
    auto* item = info.Item;
    if (auto* routine = dynamic_cast<TProcItem*>(item); routine && routine->DeclRef) item = routine->DeclRef;
    if (item) Tree.Selected = FindLine(Tree.Root, item->LineNr);
}

void TExplorerPane::GoToEntity() {
    constexpr int linesAbove = 3;
    if (TTreeNode* node = Tree.Selected)
        FrontModule().EditorInterface().SetScrollPos(std::max(node->Item - linesAbove, 0), {node->Item, 0});
}

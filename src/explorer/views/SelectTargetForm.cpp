#include "explorer/views/SelectTargetForm.h"

TLWSelectTargetForm::TLWSelectTargetForm(TMemberTransfer transfer, const TCodeItem& source, TModuleItem& module,
                                         TDesignerInterface& designer)
    : TDialog(transfer == TMemberTransfer::Move ? L"Move To" : L"Copy To"), Transfer(transfer), Source(source) {
    Name = L"LWSelectTargetForm";
    Layout = Column(Tree);
    Bounds = {0, 0, Desktop->Scaled(320), Desktop->Scaled(401)};
    Tree.OnActivate = [this] { Close(mrOk); };
    Tree.Refill([&] { TClassTreeBuilder(Tree.Root, Nodes, module, designer, {.Mode = dmCode}).Build(); });
    for (auto& node : Tree.Root.Nodes)
        Tree.ExpandAll(node, true);
    Tree.Selected = nullptr;   // nothing is proposed
}

TCodeItem* TLWSelectTargetForm::SelectedTarget() const {
    const TTreeNode* node = Tree.Selected;
    return node ? Nodes[size_t(node->Item)].Item : nullptr;
}

void TLWSelectTargetForm::Accept() {
    if (!SelectedTarget()) Tree.Refuse(L"No target selected");
    if (Transfer == TMemberTransfer::Move && SelectedTarget() == &Source)
        Tree.Refuse(L"Target should be different from source for this operation");
}

TCodeItem* SelectTarget(TMemberTransfer transfer, const TCodeItem& source, TModuleItem& module,
                        TDesignerInterface& designer) {
    TLWSelectTargetForm form(transfer, source, module, designer);
    return form.ShowModal() == mrOk ? form.SelectedTarget() : nullptr;
}

TLines SplitEntityPath(std::wstring_view path) {
    TLines names;
    for (size_t end; (end = path.find(L"::")) != path.npos; path.remove_prefix(end + 2))
        names.emplace_back(path.substr(0, end));
    if (!path.empty()) names.emplace_back(path);
    return names;
}

#include "explorer/ExplorerSelection.h"
#include "rtl/system/Errors.h"
#include "session/TopModuleTracker.h"

TCodeItemKind TExplorerSelection::NodeKind() const {
    if (!Node) return ckNone;
    if (Node->Kind == nkItem) return Node->Item->Kind;
    return Node->Kind == nkMessages ? ckError : ckCustom;
}

std::wstring TExplorerSelection::MessageCategory() const {
    if (!Node || Node->Kind != nkMessages) return {};
    return static_cast<const TMessagesItem*>(Node->Item)->Category;
}

const TClassifierKind& TExplorerSelection::Classifier() const {
    return FrontModule().GetLanguage().ClassifierOfItemKind(NodeKind());
}

TCodeItem& TExplorerSelection::ContainerForNew() const {
    const bool takesTypes = Item && ContainerKinds.Has(Item->Kind);
    return takesTypes ? *Item : FrontModule().GetModuleItem();
}

TExplorerSelection::TGroup TExplorerSelection::OneType() const {
    if (!IsModuleSearch()) return {Item, Members};
    static constexpr TCodeItems kinds = DelegateKinds + TCodeItems{ckUnhandledType, ckProcedure, ckField,    ckMethod,
                                                                   ckProperty,      ckEvent,     ckResClause};
    TGroup group;
    for (auto* member : Members) {
        if (!kinds.Has(member->Kind)) continue;
        if (!group.Container) group.Container = member->GetOwnerItem();
        if (member->GetOwnerItem() != group.Container)
            throw EZERavuvException(L"Operation not allowed for members in different classifiers");
        group.Members.push_back(member);
    }
    if (group.Members.empty()) throw EZERavuvException(L"No (valid) members selected for this operation");
    return group;
}

TEntityCopy TExplorerSelection::Copy() const {
    auto group = OneType();
    const bool ofModule = group.Container &&
                          (group.Container->Kind == ckModule || group.Container->Kind == ckNameSpace);
    return {ofModule ? copyModule : copyMembers, group.Container, std::move(group.Members)};
}

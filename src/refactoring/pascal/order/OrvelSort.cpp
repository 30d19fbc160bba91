#include "refactoring/pascal/OrvelEditor.h"
#include "sourcemodel/services/PascalCodeItemSort.h"

// Sorting members as the user has chosen it.

static bool InUsersOrder(TCodeItem& container, TItemList& members, TItemList& implementations,
                         TSet<TRearrangePart>& parts) {
    const auto sorted = PascalSortOrder(container, members, implementations);
    parts.Set(rpMembers, sorted.Declarations);
    parts.Set(rpImplementations, sorted.Implementations);
    return true;
}

void TOrvelEditor::SortClassAtCursor() { RearrangeMembers(&ClassAtCursor(), InUsersOrder); }

// One that can't be sorted doesn't stop the others.
void TOrvelEditor::SortContainer(TCodeItem& container) {
    try {
        RearrangeMembers(&container, InUsersOrder);
    } catch (const ENothingToArrange&) {
    } catch (const EZERavuvException& error) {
        Prompts().ShowError(error.Message());
    } catch (const EAbort&) {}
}

void TOrvelEditor::SortClasses(const TItemList& items) {
    TEditBracket edit(*this);
    auto types = items;
    RemoveRepeatedItems(types);
    RemoveContainedItems(types);
    SortByPosition(types);
    for (auto type = types.rbegin(); type != types.rend(); ++type)
        SortContainer(**type);
}

void TOrvelEditor::SortAllClasses(bool andModule) {
    Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(*this);
    TItemList types;
    for (auto& child : GetModule().Children)
        if ((ClassKinds - ckRecord).Has(child->Kind) && child->LineNr >= 0) types.push_back(child.get());
    SortClasses(types);
    if (andModule) SortContainer(GetModule());
}

#include "engine/editor/ItemLists.h"
#include <tuple>

void SortByPosition(TItemList& items) {
    auto place = [](const TCodeItem* item) { return std::tuple(item->LineNr, item->ItemStartPos); };
    std::stable_sort(items.begin(), items.end(), [=](auto* a, auto* b) { return place(a) < place(b); });
}

void RemoveStructuralItems(TItemList& items) {
    std::erase_if(items, [](auto* item) { return StructuralKinds.Has(item->Kind); });
}

bool Contains(const TItemList& items, const TCodeItem* item) {
    return std::find(items.begin(), items.end(), item) != items.end();
}

void AddOnce(TItemList& items, TCodeItem* item) {
    if (item && !Contains(items, item)) items.push_back(item);
}

void RemoveRepeatedItems(TItemList& items) {
    TItemList once;
    for (auto* item : items)
        AddOnce(once, item);
    items = once;
}

void RemoveContainedItems(TItemList& items) {
    auto all = items;
    std::erase_if(items, [&](auto* item) {
        for (auto* parent = item->Parent; parent; parent = parent->Parent)
            if (Contains(all, parent)) return true;
        return false;
    });
}

TItemList FindOverlappingEntities(const TCodeItem& item) {
    TItemList neighbours;
    int first = item.GetFirstLine(), last = item.GetEndLine();
    auto* next = item.GetNextSibling();
    if (next && next->LineNr >= 0 && next->GetFirstLine() == last) neighbours.push_back(next);
    auto* previous = item.GetPrevSibling();
    if (previous && previous->LineNr >= 0 && previous->GetEndLine() == first) neighbours.push_back(previous);
    auto* parent = item.Parent;
    if (!parent || parent->Kind == ckModule) return neighbours;
    bool shares = parent->GetHeaderEndLine() == first || parent->GetEndLine() == last;
    if (parent->BlockPos) shares = shares || parent->BlockPos->OpenLine == first || parent->BlockPos->CloseLine == last;
    if (shares) neighbours.push_back(parent);
    return neighbours;
}

void LeaveSource(TCodeItem& item) {
    item.LineNr = item.PrologLine = -1;
    for (auto& child : item.Children)
        LeaveSource(*child);
}

#include "engine/editor/EntityCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/editor/TextCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/csharp/MemberSorter.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/CSKeptOrder.h"
#include "sourcemodel/services/SortingOpts.h"
#include <unordered_map>

static bool MembersInUsersOrder(TCodeItem& container, TItemList& members) {
    SortMembersOf(container, members, CSharpSortingOptions().SortMode);
    return true;
}

static TItemList MembersOf(const TCodeItem& container) {
    TItemList members;
    for (auto& child : container.Children)
        if (child->LineNr >= 0) members.push_back(child.get());
    return members;
}

void TCSharpModuleEditor::RearrangeMembers(TCodeItem* container, const TMemberArrangement& arrange) {
    if (!container || !ContainerKinds.Has(container->Kind)) return;
    CheckNotBadFormat(*container);
    auto members = MembersOf(*container);
    if (members.size() < 2) throw ENothingToArrange(L"Nothing to rearrange");
    if (!container->BlockPos) throw EZERavuvException(L"Cannot rearrange entity without Block");
    if (!HasMultiLineBlock(*container))
        throw EZERavuvException(Format(
            L"%s can't be rearranged, as its members stand in one line: give each a line of its own", container->Name));
    TEditBracket edit(*this);
    if (!arrange(*container, members)) return;
    KeepCursorEntity(*this);
    GiveBracesOwnLines(*container);
    SortLines(*container, members, container->BlockPos->OpenLine + 1, container->BlockPos->CloseLine);
}

void TCSharpModuleEditor::SortLines(TCodeItem& container, const TItemList& members, int first, int end) {
    std::unordered_map<const TCodeItem*, size_t> places;
    for (auto* member : members)
        places.emplace(member, places.size());
    const auto placeOf = [&](const TCodeItem* member) {
        const auto place = places.find(member);
        return place == places.end() ? members.size() : place->second;
    };
    auto pairs = CSKeptPairs(container);
    std::erase_if(pairs, [&](auto& pair) { return placeOf(pair.first) > placeOf(pair.second); });   // the user's wish
    const auto lines = SortCSharpMembers(*this, container, members, first, end, pairs);
    for (auto* member : members)
        LeaveSource(*member);
    ReplaceLines(first, end - first, lines, rtKeep);
}

void TCSharpModuleEditor::SortClassAtCursor() { RearrangeMembers(&ClassAtCursor(), MembersInUsersOrder); }

void TCSharpModuleEditor::SortClasses(const TItemList& types) {
    TEditBracket edit(*this);
    auto items = types;
    RemoveRepeatedItems(items);
    std::erase_if(items, [](auto* item) { return MembersOf(*item).size() < 2; });
    SortByPosition(items);
    for (size_t i = items.size(); i--;)   // what stands in another one comes before that
        RearrangeMembers(items[i], MembersInUsersOrder);
}

void TCSharpModuleEditor::SortAllClasses(bool) {
    if (!Synchronizer().EnsureModuleCurrent()) throw EAbort();
    TItemList types;
    GetModule().CollectTypes(types, ClassKinds);
    std::erase_if(types, [&](auto* type) { return !HasMultiLineBlock(*type); });   // their members share a line
    SortClasses(types);
}

// The member at a line, also from inside
static TCodeItem* MemberAtLine(TModuleItem& module, int line) {
    auto* item = FindChildItemAtLine(module, line);
    return item && dynamic_cast<TPropertyItem*>(item->Parent) ? item->Parent : item;
}

void TCSharpModuleEditor::SortSelectedMembers(const TItemList&) {
    if (!Synchronizer().EnsureModuleCurrent()) throw EAbort();
    if (!EditorInterface->HasSelection()) throw EZERavuvException(L"No members selected in source");
    const auto selection = SelectedRange(*this);
    TEditBracket edit(*this);
    int first = selection->Start.Line, last = selection->LastLine();
    while (first < last && IsBlankLine(first))
        first++;
    while (last > first && IsBlankLine(last))
        last--;
    auto *from = MemberAtLine(GetModule(), first), *to = MemberAtLine(GetModule(), last);
    if (!from || !to || from == to)
        throw EZERavuvException(L"For sorting multiple members within the same class should be selected");
    auto& container = *from->Parent;
    if (to->Parent != &container) throw EZERavuvException(L"Only members of the same class can be sorted");
    if (container.Kind != ckNameSpace && !ClassKinds.Has(container.Kind))
        throw EZERavuvException(L"Only members of classes and namespaces can be sorted");
    const int begin = from->GetFirstLine(), end = to->GetEndLine() + 1;
    if (auto* cut = Conditionals().CutBy(begin, end))
        throw EZERavuvException(Format(L"Sorting aborted: The selection has only a part of %s.", cut->Text));
    KeepCursorEntity(*this);
    PrepareContainer(container);
    auto members = MembersOf(container);
    MembersInUsersOrder(container, members);
    SortLines(container, members, from->GetFirstLine(), to->GetEndLine() + 1);
}

// Moving one up or down. The commas between the values of an enumeration stay between them.

void TCSharpModuleEditor::MoveValue(TCodeItem& value, TCodeItem& neighbour) {
    CheckOwnLines({&value});
    CheckOwnLines({&neighbour});
    TEditBracket edit(*this);
    auto& container = *value.Parent;
    auto members = MembersOf(container);
    std::iter_swap(std::find(members.begin(), members.end(), &value),
                   std::find(members.begin(), members.end(), &neighbour));
    const bool up = neighbour.LineNr < value.LineNr;
    const int first = (up ? neighbour : value).GetFirstLine(), end = (up ? value : neighbour).GetEndLine() + 1;
    const int line = up ? first + value.LineNr - value.GetFirstLine() : end - 1 - (value.GetEndLine() - value.LineNr);
    SortLines(container, members, first, end);
    EditResult.AddEntityLine(line);
    EditResult.SetCursor(line, line, -1);
}

void TCSharpModuleEditor::MoveUp() {
    auto* item = EntityAtCursor(false);
    auto* neighbour = item && item->Kind == ckEnumValue ? item->GetPrevSibling() : nullptr;
    neighbour ? MoveValue(*item, *neighbour) : TCustomCSModuleEditor::MoveUp();
}

void TCSharpModuleEditor::MoveDown() {
    auto* item = EntityAtCursor(false);
    auto* neighbour = item && item->Kind == ckEnumValue ? item->GetNextSibling() : nullptr;
    neighbour ? MoveValue(*item, *neighbour) : TCustomCSModuleEditor::MoveDown();
}

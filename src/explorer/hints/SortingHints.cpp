/*
 * Finds types whose members are out of the user's order, and Pascal types that stand above their
 * ancestors. For the first, the members are listed as they stand, a copy is given to the sorting
 * functions, and any difference between the two lists makes a hint. The options decide beforehand
 * whether there is an order to check at all and which types are looked at. The second check needs
 * no options and compares only line numbers.
 */
#include "explorer/hints/SortingHints.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/services/CSKeptOrder.h"
#include "sourcemodel/services/PascalCodeItemSort.h"
#include <map>

// They are asked of the functions that sort, so that sorting a type always ends its hint.

using TItemList = std::vector<TCodeItem*>;

// Routines in a region or a conditional stay there when others are sorted.
static bool CanMove(const TProcItem& routine) {
    return !routine.IsConditional && !routine.GetModule()->IsInRegion(routine);
}

// Declarations and method bodies are checked together, because PascalSortOrder arranges both lists
// in one call. Sorting by position first gives the order in the source, whatever the order in the
// model.
static bool IsSortedPascal(TClassItem& type, const TRoutineRuns& runs) {
    TItemList declarations, implementations;
    for (auto& child : type.Children)
        if (TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}.Has(child->Kind) && child->LineNr > 0)
            declarations.push_back(child.get());
    std::vector<TProcItem*> bodies;
    type.CollectMethodImpls(bodies);
    std::erase_if(bodies, [](auto* body) { return !CanMove(*body); });
    implementations.assign(bodies.begin(), bodies.end());
    SortItems(declarations, CompareItemPositions);
    SortItems(implementations, CompareItemPositions);

    // The lists hold pointers, so they are equal only if each item kept its place. With A, C, B in
    // the source and names in order, the copy becomes A, B, C and the type counts as unsorted.
    auto sortedDeclarations = declarations, sortedImplementations = implementations;
    PascalSortOrder(type, sortedDeclarations, sortedImplementations, &runs);
    return declarations == sortedDeclarations && implementations == sortedImplementations;
}

static bool IsSortedCSharp(const TClassItem& type) {
    TItemList members;
    for (auto& child : type.Children)
        members.push_back(child.get());
    auto sorted = members;
    SortMembersOf(type, sorted, CSharpSortingOptions().SortMode);
    return members == sorted;
}

static bool HasOrder(bool csharp) {
    if (csharp) return CSharpSortingOptions().SortMode != moCode;
    return PascalSortingOptions().ClassIntfSortMode != moCode || PascalSortingOptions().ClassImplSortMode != moCode;
}

static bool IsChecked(const TClassItem& type, TDesignerInterface& designer, TSortingCheck check) {
    auto& options = SortingOptionsOf(type.GetLanguageKind());
    if (type.LineNr < 0 || type.Stub() || type.HasVariantPart()) return false;
    if (type.Kind == ckRecord && !options.HintRecords()) return false;
    if (type.HasRegionOrDirectiveWarning() && !options.HintDirectiveClass()) return false;
    if (type.Kind == ckClass && !options.HintDesignerClass() && designer.IsDesignClass(type.Name)) return false;
    // Pascal types that contain type declarations are checked only with All; C# types are checked
    // in both cases.
    return type.IsCSharp() || check == TSortingCheck::All || !ContainsTypeDeclarations(type);
}

void AddSortingHints(TMessagesItem& hints, TModuleItem& module, TDesignerInterface& designer, TSortingCheck check) {
    const bool csharp = module.IsCSharp();
    if (!HasOrder(csharp)) return;
    if (check == TSortingCheck::AsHints && !SortingOptionsOf(module.GetLanguageKind()).ShowHints()) return;
    TItemList types;
    module.CollectTypes(types, ClassKinds);
    const TRoutineRuns runs(module);
    for (auto* item : types) {
        auto& type = static_cast<TClassItem&>(*item);
        if (!IsChecked(type, designer, check)) continue;
        if (csharp ? IsSortedCSharp(type) : IsSortedPascal(type, runs)) continue;
        hints.AddMessage(type.Name + L" is not sorted", type.LineNr + 1, msgInformation, type.ItemStartPos).Category =
            UnsortedClasses;
    }
}

void AddClassOrderWarnings(TMessagesItem& messages, const TModuleItem& module) {
    TItemList types;
    module.CollectTypes(types, ClassKinds);
    std::erase_if(types, [](auto* type) { return type->LineNr < 0; });
    // Sorted by position, so that of several types with the same kind and name the lowest one
    // stays in the map.
    SortItems(types, CompareItemPositions);

    std::map<std::pair<TCodeItemKind, std::wstring>, const TCodeItem*> below;   // the types, by kind and name
    for (auto* type : types)
        below[{type->Kind, LowerLetters(type->Name)}] = type;
    for (auto* item : types) {
        auto& type = static_cast<const TClassItem&>(*item);
        auto ancestors = type.GetAdditionalAncestorList();
        ancestors.push_back(type.Ancestor);
        for (auto& name : ancestors) {
            auto found = below.find({type.Kind, LowerLetters(name)});
            if (found == below.end() || found->second->LineNr <= type.LineNr) continue;
            messages.AddMessage(Format(L"%s %s declared before ancestor %s",
                                       std::wstring(KindCaption(type.Kind, type.GetLanguageKind())), type.Name,
                                       found->second->Name),
                                type.LineNr + 1, msgWarning);
        }
    }
}

#pragma once
#include "sourcemodel/services/SortingOpts.h"
#include <unordered_map>

class TPropertyItem;

// What comes before what in an order by kinds.
enum TMemberCategory : uint8_t {
    caUses,
    caNameSpace,
    caDelegate,
    caClass,
    caEnum,
    caConstant,
    caField,
    caStaticField,
    caResolution,
    caConstructor,
    caDestructor,
    caRoutine,
    caOperator,
    caAccessor,
    caMessageHandler,
    caProperty,
    caEvent
};
TMemberCategory PascalMemberCategory(const TCodeItem& item, TDetailsSortOptions options = {});

// Delphi has two words for some visibilities, the plain one counts 0: "strict private" comes before "private", "published"
// behind "public".
int RankOfSection(const TCodeItem& section);
TVisibility PlainVisibility(const TCodeItem&);   // what both words have in common

// An implementation counts as its declaration. Declared members above the first visibility keyword stay there in every
// order but that of the source: there is no word for what they are.
void SortPascalMembers(std::vector<TCodeItem*>& members, TMemberOrder, TDetailsSortOptions = {});

bool NamesMember(const TPropertyItem&, const TCodeItem& member);   // as a field, a method or a constant

// The order nearest to this one in which groups of a type's members compile: a property stands below the members that it
// names, everything below the constants that it uses, and what others know by its place in the type keeps that,
// unless the user wants it otherwise.
std::vector<size_t> OrderBelowNeeds(const std::vector<std::vector<TCodeItem*>>& groups,
                                    const std::vector<TCodeItem*>& wanted = {});

// Sorts what a class or a module declares and implements by the user's options, as far as it still compiles. false: the list
// has no order, and stays.
struct TPascalListsSorted {
    bool Declarations, Implementations;
};
class TRoutineRuns;
TPascalListsSorted PascalSortOrder(
    TCodeItem& container, std::vector<TCodeItem*>& declarations, std::vector<TCodeItem*>& implementations,
    const TRoutineRuns* known = nullptr);   // of the module: for who asks about many types

// The routines of a module in runs that no other declaration interrupts, as those below it may use it.
class TRoutineRuns {
public:
    explicit TRoutineRuns(const TModuleItem&);
    // Some of them; each run has the order of the list.
    std::vector<std::vector<TCodeItem*>> Of(const std::vector<TCodeItem*>& routines) const;

private:
    std::unordered_map<const TCodeItem*, size_t> Places;   // of all that the module declares
    std::vector<size_t> Interruptions;                     // above each of them
};

#pragma once
#include "sourcemodel/services/SortingOpts.h"

// What comes before what in an order by kinds: constants, fields, constructors, methods, properties, events.
int PascalMemberCategory(const TCodeItem& item, TDetailsSortOptions options = {});

// An implementation counts as its declaration. Declared members above the first visibility keyword stay there in every
// order but that of the source: there is no word for what they are.
int ComparePascalMembers(const TCodeItem& a, const TCodeItem& b, TMemberOrder, TDetailsSortOptions = {});
void SortPascalMembers(std::vector<TCodeItem*>& members, TMemberOrder, TDetailsSortOptions = {});

// Sorts what a class or a module declares and implements by the user's options. false: the list has none, and stays.
struct TPascalListsSorted {
    bool Declarations, Implementations;
};
TPascalListsSorted PascalSortOrder(TCodeItem& container, std::vector<TCodeItem*>& declarations,
                                   std::vector<TCodeItem*>& implementations);

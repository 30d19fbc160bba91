#pragma once
#include "sourcemodel/services/CodeItemSort.h"

// Members of a C# type that can't change places without changing what the program does: fields whose places in memory
// others know, the methods of a COM interface, static fields whose initial values need one another. The first of each pair
// stands above the second.
using TCSKeptPairs = std::vector<std::pair<const TCodeItem*, const TCodeItem*>>;
TCSKeptPairs CSKeptPairs(const TCodeItem& type);

// The numbers below "count" in their order, but the second of each pair somewhere behind the first.
std::vector<size_t> OrderWithPairs(size_t count, const std::vector<std::pair<size_t, size_t>>& pairs);

// All members of a type in the user's order, as far as those pairs allow it.
void SortMembersOf(const TCodeItem& type, std::vector<TCodeItem*>& members, TMemberOrder);

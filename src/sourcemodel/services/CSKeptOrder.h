#pragma once
#include "sourcemodel/services/CodeItemSort.h"

// Members of a C# type that can't change places without changing what the program does: fields whose places in memory
// others know, the methods of a COM interface, static fields whose initial values need one another. The first of each pair
// stands above the second.
using TCSKeptPairs = std::vector<std::pair<const TCodeItem*, const TCodeItem*>>;
TCSKeptPairs CSKeptPairs(const TCodeItem& type);

// Those static fields among the pairs that would change places when the members stood in this order.
TCSKeptPairs CSBrokenPairs(const TCodeItem& type, const std::vector<TCodeItem*>& members);
// Where a static field comes that is no member yet: the wanted place among them, or the nearest one where its own value and
// those of the others have what they need.
size_t CSPlaceForValue(const TCodeItem& type, const std::vector<TCodeItem*>& members, const TCodeItem& field,
                       size_t wanted);

// The numbers below "count" in their order, but the second of each pair somewhere behind the first.
std::vector<size_t> OrderWithPairs(size_t count, const std::vector<std::pair<size_t, size_t>>& pairs);

// All members of a type in the user's order, as far as those pairs allow it.
void SortMembersOf(const TCodeItem& type, std::vector<TCodeItem*>& members, TMemberOrder);

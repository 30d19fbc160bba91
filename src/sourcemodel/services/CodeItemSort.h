#pragma once
#include "sourcemodel/model/CodeItem.h"

enum TMemberOrder : uint8_t { moCode, moName, moVisibility, moKind, moVisibilityKind, moKindVisibility };

// Orders of items: below 0 when "a" comes first, 0 when they stay as they are. How the user has C# and Pascal members
// sorted is told by CSCodeItemSort.h and PascalCodeItemSort.h.
int CompareItemPositions(const TCodeItem& a, const TCodeItem& b);
int CompareItemNames(const TCodeItem& a, const TCodeItem& b);
int CompareMethodKinds(const TCodeItem& a, const TCodeItem& b);   // constructors, destructors, procedures, operators
int CompareKinds(const TCodeItem& a, const TCodeItem& b);         // and within a kind, methods and fields by theirs
int CompareKindName(const TCodeItem& a, const TCodeItem& b);
int CompareVisibilityKindName(const TCodeItem& a, const TCodeItem& b);
int CompareVisibilityPlainKindName(const TCodeItem& a, const TCodeItem& b);   // methods of all kinds are one

// Items that are equal in this order are sorted by their positions.
using TItemCompare = std::function<int(const TCodeItem&, const TCodeItem&)>;
void SortItems(std::vector<TCodeItem*>& items, const TItemCompare& compare);

template <class T> int CompareValues(const T& a, const T& b) {
    if (a < b) return -1;
    return b < a ? 1 : 0;
}

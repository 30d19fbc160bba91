#pragma once
#include "rtl/system/Files.h"
#include "sourcemodel/services/CodeItemSort.h"
#include <array>

// What sorting tells apart in C#.
enum TCSItemKind : uint8_t {
    csikUsing,
    csikNameSpace,
    csikDelegate,
    csikEnum,
    csikInterface,
    csikStruct,
    csikClass,
    csikConstant,
    csikInstanceField,
    csikStaticField,
    csikStaticConstructor,
    csikConstructor,
    csikDestructor,
    csikMethod,
    csikOperator,
    csikProperty,
    csikIndexer,
    csikEvent,
    csikUndefined
};
constexpr size_t CSItemKindCount = csikUndefined + 1;
using TCSItemKinds = TSet<TCSItemKind>;

TCSItemKind CSItemKindOf(const TCodeItem&);
std::wstring CSItemKindName(TCSItemKind);   // "Using"

// The user's order of kinds and visibilities: the smaller rank comes first.
struct TCSSortOrder {
    std::array<int, CSItemKindCount> KindRanks;
    TCSItemKinds AlphaKinds;   // sorted by name among those of their rank, and standing before the others
    std::array<int, scAutomated + 1> VisibilityRanks;
    bool operator==(const TCSSortOrder&) const = default;
};
const TCSSortOrder& CSSortOrder();
void SetSortOrder(const TCSSortOrder&);   // and keeps it in the user's file

TPath SortingOrderFileName();
void LoadSortingOrder(const TPath& file = SortingOrderFileName());   // when the product starts; makes the file
void SaveSortingOrder(const TPath& file = SortingOrderFileName());

// 0 also between members that keep the order of the source: those of a kind that is not sorted by name.
int CompareCSMembers(const TCodeItem& a, const TCodeItem& b, TMemberOrder);
void SortCSMembers(std::vector<TCodeItem*>& members, TMemberOrder);

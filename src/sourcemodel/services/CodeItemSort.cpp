#include "sourcemodel/services/CodeItemSort.h"
#include "sourcemodel/model/PropertyItems.h"
#include <algorithm>

// The first difference decides.
using TComparisons = std::initializer_list<int (*)(const TCodeItem&, const TCodeItem&)>;
static int FirstOf(const TCodeItem& a, const TCodeItem& b, TComparisons comparisons) {
    for (auto* compare : comparisons)
        if (const int order = compare(a, b)) return order;
    return 0;
}

static int ComparePlainKinds(const TCodeItem& a, const TCodeItem& b) { return a.Kind - b.Kind; }
static int CompareVisibilities(const TCodeItem& a, const TCodeItem& b) { return a.Visibility - b.Visibility; }

int CompareItemPositions(const TCodeItem& a, const TCodeItem& b) {
    return a.LineNr != b.LineNr ? a.LineNr - b.LineNr : a.ItemStartPos - b.ItemStartPos;
}

void SortItems(std::vector<TCodeItem*>& items, const TItemCompare& compare) {
    std::ranges::stable_sort(items, [&](const TCodeItem* a, const TCodeItem* b) {
        const int order = compare(*a, *b);
        return order ? order < 0 : CompareItemPositions(*a, *b) < 0;
    });
}

int CompareItemNames(const TCodeItem& a, const TCodeItem& b) { return a.CompareName(b); }

static const TProcItem* AsRoutine(const TCodeItem& item) { return dynamic_cast<const TProcItem*>(&item); }

int CompareMethodKinds(const TCodeItem& a, const TCodeItem& b) {
    auto first = AsRoutine(a), second = AsRoutine(b);
    return first && second ? ProcedureMethodKind(first->MethodKind) - ProcedureMethodKind(second->MethodKind) : 0;
}

int CompareKinds(const TCodeItem& a, const TCodeItem& b) {
    if (a.Kind != b.Kind) return ComparePlainKinds(a, b);
    if (a.Kind == ckField)
        return static_cast<const TFieldItem&>(a).FieldKind - static_cast<const TFieldItem&>(b).FieldKind;
    return CompareMethodKinds(a, b);
}

int CompareKindName(const TCodeItem& a, const TCodeItem& b) { return FirstOf(a, b, {CompareKinds, CompareItemNames}); }

int CompareVisibilityKindName(const TCodeItem& a, const TCodeItem& b) {
    return FirstOf(a, b, {CompareVisibilities, CompareKinds, CompareItemNames});
}

int CompareVisibilityPlainKindName(const TCodeItem& a, const TCodeItem& b) {
    return FirstOf(a, b, {CompareVisibilities, ComparePlainKinds, CompareItemNames});
}

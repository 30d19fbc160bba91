#include "sourcemodel/services/PascalCodeItemSort.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"

namespace {
// The gaps are those of the rows in lists, which have more kinds.
enum TCategory {
    caUses = 0,
    caNameSpace = 1,
    caDelegate = 2,
    caClass = 3,
    caEnum = 4,
    caConstant = 7,
    caField = 8,
    caStaticField = 9,
    caResolution = 10,
    caConstructor = 13,
    caDestructor = 14,
    caRoutine = 16,
    caOperator = 17,
    caAccessor = 18,
    caMessageHandler = 19,
    caProperty = 20,
    caEvent = 21
};

TCategory CategoryOfField(const TFieldItem& field) {
    if (field.FieldKind == fkConst) return caConstant;
    return field.FieldKind == fkStatic ? caStaticField : caField;
}

TCategory CategoryOfMethod(const TMethodItem& method, TDetailsSortOptions options) {
    if (options.Has(dsoAccessLast) && method.PropRef) return caAccessor;
    if (options.Has(dsoMsgHandlersLast) && method.GetBindingKind() == bkMessage) return caMessageHandler;
    switch (method.MethodKind) {
    case mkConstructor: return caConstructor;
    case mkDestructor: return caDestructor;
    case mkOperator: return caOperator;
    default: return caRoutine;
    }
}

const TCodeItem& DeclarationOf(const TCodeItem& item) {
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    return routine && routine->DeclRef ? *routine->DeclRef : item;
}

// Those of one property stand together, the getter first.
int CompareAccessors(const TCodeItem& a, const TCodeItem& b) {
    auto& first = static_cast<const TMemberItem&>(a);
    auto& second = static_cast<const TMemberItem&>(b);
    if (const int order = first.PropRef->CompareName(*second.PropRef)) return order;
    return CompareValues(first.GetDataName().empty(), second.GetDataName().empty());
}

bool HasNoVisibility(const TCodeItem& item) { return item.Visibility == scDefault && item.Kind != ckMethodImpl; }
}

int PascalMemberCategory(const TCodeItem& item, TDetailsSortOptions options) {
    switch (item.Kind) {
    case ckUses: return caUses;
    case ckNameSpace: return caNameSpace;
    case ckDelegate:
    case ckFunctionPointer:
    case ckMethodReference: return caDelegate;
    case ckEnum: return caEnum;
    case ckProcedure: return caRoutine;
    case ckField: return CategoryOfField(static_cast<const TFieldItem&>(item));
    case ckMethod:
    case ckMethodImpl: return CategoryOfMethod(static_cast<const TMethodItem&>(DeclarationOf(item)), options);
    case ckProperty: return caProperty;
    case ckEvent: return caEvent;
    case ckResClause: return caResolution;
    default: return ClassKinds.Has(item.Kind) ? caClass : caField;
    }
}

int ComparePascalMembers(const TCodeItem& a, const TCodeItem& b, TMemberOrder order, TDetailsSortOptions options) {
    if (order == moCode) return CompareItemPositions(a, b);
    const bool first = HasNoVisibility(a);
    if (first != HasNoVisibility(b)) return first ? -1 : 1;

    const bool byVisibility = order != moName && order != moKind;
    const bool byCategory = first || order >= moKind;
    const int category = byCategory ? PascalMemberCategory(a, options) : 0;
    const int categories = byCategory ? CompareValues(category, PascalMemberCategory(b, options)) : 0;
    if (categories && order == moKindVisibility) return categories;
    if (byVisibility)
        if (const int visibilities = CompareValues(DeclarationOf(a).Visibility, DeclarationOf(b).Visibility))
            return visibilities;
    if (categories) return categories;
    if (category == caAccessor)
        if (const int accessors = CompareAccessors(DeclarationOf(a), DeclarationOf(b))) return accessors;
    return CompareItemNames(a, b);
}

void SortPascalMembers(std::vector<TCodeItem*>& members, TMemberOrder order, TDetailsSortOptions options) {
    SortItems(members, [=](auto& a, auto& b) { return ComparePascalMembers(a, b, order, options); });
}

TPascalListsSorted PascalSortOrder(TCodeItem& container, std::vector<TCodeItem*>& declarations,
                                   std::vector<TCodeItem*>& implementations) {
    auto& options = PascalSortingOptions();
    TMemberOrder intfOrder = options.ModuleIntfSortMode, implOrder = options.ModuleImplSortMode;
    TDetailsSortOptions intfOptions, implOptions;
    if (auto* type = dynamic_cast<TClassItem*>(&container)) {
        intfOrder = options.ClassIntfSortMode;
        implOrder = options.ClassImplSortMode;
        intfOptions = options.ClassIntfSortOptions;
        implOptions = options.ClassImplSortOptions;
        if ((intfOptions + implOptions).Has(dsoAccessLast)) type->UpdatePropertyLinks();
    }
    if (intfOrder != moCode) SortPascalMembers(declarations, intfOrder, intfOptions);
    if (implOrder != moCode) SortPascalMembers(implementations, implOrder, implOptions);
    return {intfOrder != moCode, implOrder != moCode};
}

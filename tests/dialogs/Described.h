#pragma once
#include "engine/EditData.h"
#include "engine/editor/PropertyLinks.h"

// An entity of a module as its command hands it to the dialog; null for what has none.
inline std::unique_ptr<TCodeItem> Described(TCodeItem& item, TDesignerInterface& designer) {
    auto* owner = item.GetOwnerItem();
    std::unique_ptr<TCodeItem> copy;
    if (item.Kind == ckProcedure) copy = std::make_unique<TProcedureInfoItem>();
    if (item.Kind == ckMethod) copy = std::make_unique<TMethodInfoItem>(imSorted, mdEdit);
    if (item.Kind == ckField) copy = std::make_unique<TFieldEditInfo>(owner, designer);
    if (item.Kind == ckProperty) copy = std::make_unique<TPropertyEditInfo>(owner, designer);
    if (item.Kind == ckEvent) copy = std::make_unique<TEventInfoItem>();
    if (item.Kind == ckResClause) copy = std::make_unique<TResClauseItem>();
    if (DelegateKinds.Has(item.Kind)) copy = std::make_unique<TDelegateItem>();
    if (auto* type = dynamic_cast<TClassItem*>(&item)) copy = std::make_unique<TClassItem>(type->ClassKind());
    if (!copy) return nullptr;
    copy->DetachedOwner = owner;
    copy->Assign(item);
    copy->AssignData(item);
    auto* property = dynamic_cast<TPropertyItem*>(copy.get());
    if (property && property->IsCSharp()) {
        auto& links = property->GetLinksAs<TCSharpPropertyEditLinks>();
        links.AssignMatching(&dynamic_cast<TCSharpPropertyLinks&>(dynamic_cast<TPropertyItem&>(item).GetLinks()));
    } else if (property)
        property->GetLinksAs<TPascalPropertyEditLinks>().Update();
    return copy;
}

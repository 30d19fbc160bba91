#include "controls/DisplayCache.h"
#include "controls/KindPictures.h"
#include "rtl/settings/EnumTables.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include <algorithm>
#include <map>

// Rows

static TPicture BindingPicture(TBindingKind binding) {
    static constexpr TPicture pictures[] = {TPicture::NonVirtual, TPicture::Virtual, TPicture::Abstract,
                                            TPicture::Override,   TPicture::Dynamic, TPicture::Message};
    static_assert(HasEach<TBindingKind>(pictures));
    return pictures[binding];
}

static TPicture InfoOfMethod(const TMethodItem& method) {
    const bool csharp = method.IsCSharp();
    const bool isStatic = method.HasDirective(pdStatic) || method.IsClassMethod();
    if (method.MethodKind == mkOperator) return TPicture::Operator;
    if (method.MethodKind == mkConstructor) return isStatic ? TPicture::ClassConstructor : TPicture::Constructor;
    if (method.MethodKind == mkDestructor && (csharp || isStatic)) return TPicture::Destructor;
    if (isStatic) return TPicture::Static;
    if (method.IsAbstract()) return TPicture::Abstract;   // virtual as well
    if (csharp && method.HasDirective(pdSealed)) return TPicture::Sealed;
    return BindingPicture(method.GetBindingKind());
}

static TPicture InfoOfField(const TFieldItem& field) {
    if (field.FieldKind == fkStatic) return TPicture::Static;
    return TPicture::None;
}

static TPicture InfoOfProperty(const TPropertyItem& property) {
    static constexpr TPicture plain[] = {TPicture::NoAccess, TPicture::ReadOnly, TPicture::WriteOnly,
                                         TPicture::ReadWrite};
    static constexpr TPicture overriding[] = {TPicture::NoAccessOverride, TPicture::ReadOnlyOverride,
                                              TPicture::WriteOnlyOverride, TPicture::ReadWriteOverride};
    const bool reads = !property.ReadSpec.empty();
    const bool writes = !property.WriteSpec.empty();
    if (property.Kind == ckEvent && property.IsCSharp() && !reads && !writes) return TPicture::None;
    auto* owner = property.GetOwnerClass();
    if (owner && owner->Kind == ckDispInterface) {
        if (property.HasDirective(prReadOnly)) return TPicture::ReadOnly;
        return property.HasDirective(prWriteOnly) ? TPicture::WriteOnly : TPicture::ReadWrite;
    }
    const int access = (reads ? 1 : 0) + (writes ? 2 : 0);
    return !property.IsCSharp() && property.HasDirective(prOverride) ? overriding[access] : plain[access];
}

static bool HasVisibility(const TCodeItem& item) {
    static constexpr TCodeItems none{ckNameSpace, ckEnumValue, ckUses, ckModuleSection, ckVariantSection, ckError};
    auto* routine = dynamic_cast<const TProcData*>(&item);
    return !none.Has(item.Kind) && !(routine && routine->IsNestedProc());
}

TCacheItem::TCacheItem(TCodeItem& item) : Item(&item) {
    if (auto* routine = dynamic_cast<TProcItem*>(Item)) Item = &routine->DeclOrSelf();
    Category = PascalMemberCategory(*Item);
    Picture = KindPicture(Item->Kind);
    if (HasVisibility(*Item)) Visibility = VisibilityPicture(Item->Visibility);

    if (auto* method = dynamic_cast<TMethodItem*>(Item)) {
        Info = InfoOfMethod(*method);
    } else if (auto* field = dynamic_cast<TFieldItem*>(Item)) {
        Info = InfoOfField(*field);
        if (field->FieldKind == fkConst || field->FieldKind == fkResourceString) Picture = TPicture::Constant;
    } else if (auto* property = dynamic_cast<TPropertyItem*>(Item)) {
        Info = InfoOfProperty(*property);
    } else if (auto* routine = dynamic_cast<TProcData*>(Item)) {
        Indented = routine->IsNestedProc();
        Level = routine->NestingLevel();
        Picture = routine->HasResult() ? TPicture::Function : TPicture::Procedure;
        if (Indented) Picture = TPicture::LocalProcedure;
    } else if (Item->Kind == ckModuleSection) {
        Visibility = VisibilityPicture(Item->IsPublic() ? scPublic : scPrivate);
    }
}

std::wstring TCacheItem::Text() const {
    if (NameOnly) return Item->Name;
    auto text = Item->GetSignature();
    return text.empty() && Item->Kind == ckModule ? L"module" : text;
}

TCodeItem* ServedProperty(const TCodeItem& item) {
    auto* member = dynamic_cast<const TMemberItem*>(&item);
    return member ? member->PropRef : nullptr;
}

// Finding

int TDisplayCache::IndexOfItem(const TCodeItem* item) const {
    auto found = std::ranges::find(Rows, item, &TCacheItem::Item);
    return found == Rows.end() ? -1 : int(found - Rows.begin());
}

// Order

int TDisplayCache::ComparePascal(const TCacheItem& a, const TCacheItem& b) const {
    int visibility = a.Item->Visibility - b.Item->Visibility;
    if (ReverseVisibility) visibility = -visibility;
    const int kind = a.Category - b.Category;
    switch (SortMode) {
    case moVisibility: return visibility;
    case moKind: return kind;
    case moVisibilityKind: return visibility ? visibility : kind;
    case moKindVisibility: return kind ? kind : visibility;
    default: return 0;
    }
}

int TDisplayCache::Compare(const TCacheItem& a, const TCacheItem& b) const {
    if (FavoritesFirst && a.Item->IsFavorite != b.Item->IsFavorite) return a.Item->IsFavorite ? -1 : 1;
    const int order = Language == lanCSharp ? CompareCSMembers(*a.Item, *b.Item, SortMode) : ComparePascal(a, b);
    if (order) return order;
    if (const int names = a.Item->CompareName(*b.Item)) return names;
    return CompareItemPositions(*a.Item, *b.Item);
}

void TDisplayCache::Sort() {
    if (SortMode == moCode) return;
    const bool pascal = Language != lanCSharp;
    if (pascal) {
        const auto last = SortOptions - dsoGroupAccess;
        for (auto& row : Rows)
            if (row.Item->Kind == ckMethod) row.Category = PascalMemberCategory(*row.Item, last);
    }
    std::ranges::stable_sort(Rows, [this](auto& a, auto& b) { return Compare(a, b) < 0; });
    if (pascal && SortOptions.Has(dsoGroupAccess)) GroupAccessors();
}

static int RankOfAccessor(const TCacheItem& row) {
    if (row.Item->Kind == ckField) return 0;
    const bool reads = !static_cast<TMemberItem*>(row.Item)->GetDataName().empty();
    return reads ? 1 : 2;
}

// Accessors stand below their property, the field first and the setter last. Those of a property that isn't shown come
// last of all.
void TDisplayCache::GroupAccessors() {
    auto isAccessor = [](const TCacheItem& row) { return ServedProperty(*row.Item) != nullptr; };
    auto firstAccessor = std::stable_partition(Rows.begin(), Rows.end(), std::not_fn(isAccessor));
    std::vector<TCacheItem> accessors(firstAccessor, Rows.end());
    std::vector<TCacheItem> others(Rows.begin(), firstAccessor);

    std::ranges::stable_sort(accessors, {}, RankOfAccessor);
    std::multimap<const TCodeItem*, TCacheItem> ofProperty;
    for (auto& accessor : accessors)
        ofProperty.emplace(ServedProperty(*accessor.Item), accessor);

    Rows.clear();
    for (auto& row : others) {
        Rows.push_back(row);
        auto [first, last] = ofProperty.equal_range(row.Item);
        for (auto accessor = first; accessor != last; ++accessor) {
            Rows.push_back(accessor->second);
            Rows.back().Indented = true;
        }
        ofProperty.erase(first, last);
    }
    for (auto& accessor : accessors)
        if (ofProperty.contains(ServedProperty(*accessor.Item))) Rows.push_back(accessor);
}

#include "sourcemodel/services/CachedTypes.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/services/NamedTypes.h"
#include <algorithm>

TCachedTypeItem CachedTypeOf(const TCodeItem& type) {
    TCachedTypeItem cached{type.GetArityName(), type.Kind};
    cached.Scope = ScopeOf(type);
    if (auto* item = dynamic_cast<const TClassItem*>(&type)) {
        cached.Ancestor = item->Ancestor;
        cached.Interfaces = item->GetInterfaceList();
    }
    return cached;
}

void TCachedTypeList::Assign(std::vector<TCachedTypeItem> types) {
    Types = std::move(types);
    std::ranges::stable_sort(Types, [&](auto& a, auto& b) { return Compare(a.Name, b.Name) < 0; });
    auto areSame = [&](auto& a, auto& b) { return Compare(a.Name, b.Name) == 0; };
    Types.erase(std::unique(Types.begin(), Types.end(), areSame), Types.end());
}

const TCachedTypeItem* TCachedTypeList::FindTypeOfKinds(std::wstring_view name, TCodeItems kinds) const {
    const auto place = std::lower_bound(Types.begin(), Types.end(), name,
                                        [&](auto& type, auto wanted) { return Compare(type.Name, wanted) < 0; });
    const bool found = place != Types.end() && Compare(place->Name, name) == 0 && kinds.Has(place->Kind);
    return found ? &*place : nullptr;
}

int TTypeLocationList::FindModule(std::wstring_view fileName) const {
    auto at = std::find_if(begin(), end(), [&](auto& location) { return SameText(location.FileName, fileName); });
    return at == end() ? -1 : int(at - begin());
}

void TTypeLocationList::RemoveModule(std::wstring_view fileName) {
    if (int i = FindModule(fileName); i >= 0) erase(begin() + i);
}

void TTypeLocationList::RemoveDuplicateModules(bool reduceToModuleName) {
    TTypeLocationList kept;
    for (auto& location : *this) {
        if (reduceToModuleName && !std::exchange(location.ModuleNameOnly, true))
            location.FileName = ExtractFileNameOnly(location.FileName);
        if (kept.FindModule(location.FileName) < 0) kept.push_back(std::move(location));
    }
    *this = std::move(kept);
}

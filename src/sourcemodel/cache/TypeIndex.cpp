#include "sourcemodel/cache/TypeIndex.h"
#include <algorithm>

static size_t HashOf(std::wstring_view name) {
    size_t hash = 5381;
    for (wchar_t c : name)
        hash = hash * 33 + size_t(LowerCase(c));
    return hash;
}

void TTypeIndex::Update(const TModulePtr& module) {
    Remove(*module);
    for (auto* type : module->ModuleItem().AllItems()) {
        module->TypeNames.push_back(HashOf(type->GetArityName()));
        Entries[{module->TypeNames.back(), module->ModuleId}] = module;
    }
}

void TTypeIndex::Remove(TModuleInfo& module) {
    for (size_t hash : std::exchange(module.TypeNames, {}))
        Entries.erase({hash, module.ModuleId});
}

std::vector<TModulePtr> TTypeIndex::Find(std::wstring_view arityName) const {
    std::vector<TModulePtr> found;
    size_t hash = HashOf(arityName);
    for (auto at = Entries.lower_bound({hash, 0}); at != Entries.end() && at->first.first == hash; ++at)
        found.push_back(at->second);
    std::sort(found.begin(), found.end(), [](auto& a, auto& b) { return a->Place < b->Place; });
    return found;
}

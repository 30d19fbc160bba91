#include "sourcemodel/cache/ModuleInfoList.h"

void TModuleInfoList::Add(TModulePtr module) {
    Last++;
    module->Place = Last;
    States[module->State()][Last] = module;
    Places[Last] = module;
    Ids[module->ModuleId] = module;
    Names[module->FileName] = module;
}

void TModuleInfoList::MoveToFront(TModuleInfo& module) {
    const int64_t former = module.Place;
    First--;
    module.Place = First;
    for (auto* places : {&Places, &States[module.State()]}) {
        auto node = places->extract(former);
        node.key() = First;
        places->insert(std::move(node));
    }
}

void TModuleInfoList::SetState(TModuleInfo& module, TModuleState state) {
    States[state].insert(States[module.State()].extract(module.Place));
    module.CurrentState = state;
}

std::vector<TModulePtr> TModuleInfoList::Clear() {
    std::vector<TModulePtr> modules;
    for (auto& [place, module] : Places)
        modules.push_back(module);
    *this = {};
    return modules;
}

template <class TMap, class TKey> static TModulePtr Find(const TMap& map, const TKey& key) {
    auto at = map.find(key);
    return at == map.end() ? nullptr : at->second;
}

TModulePtr TModuleInfoList::FindById(int id) const { return Find(Ids, id); }
TModulePtr TModuleInfoList::FindByFileName(std::wstring_view name) const { return Find(Names, name); }

#pragma once
#include "sourcemodel/cache/ModuleInfo.h"
#include <array>
#include <map>

// The modules of the cache, those used last first. Thousands of them make none of its functions slow.
class TModuleInfoList {
public:
    void Add(TModulePtr);   // as the last one
    void MoveToFront(TModuleInfo&);
    void SetState(TModuleInfo&, TModuleState);
    std::vector<TModulePtr> Clear();   // gives those that were in it

    TModulePtr FindById(int id) const;   // null: not there
    TModulePtr FindByFileName(std::wstring_view name) const;
    bool Has(const TModuleInfo& module) const { return FindById(module.ModuleId).get() == &module; }

    using TPlaces = std::map<int64_t, TModulePtr>;
    const TPlaces& All() const { return Places; }
    const TPlaces& InState(TModuleState state) const { return States[state]; }

private:
    TPlaces Places;
    std::array<TPlaces, msRemoved + 1> States;
    std::map<int, TModulePtr> Ids;
    std::map<std::wstring_view, TModulePtr, TNoCase> Names;
    int64_t First = 0, Last = 0;
};

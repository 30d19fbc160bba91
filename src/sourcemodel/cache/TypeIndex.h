#pragma once
#include "sourcemodel/cache/ModuleInfo.h"
#include <set>

// Knows in which modules to look for a type. Names are kept without case, as hashes: what it finds has to be looked at.
class TTypeIndex {
public:
    void Update(const TModulePtr&);   // has a new model
    void Remove(TModuleInfo&);
    std::vector<TModulePtr> Find(std::wstring_view arityName) const;   // those used last first

private:
    std::map<std::pair<size_t, int>, TModulePtr> Entries;   // by name and module
};

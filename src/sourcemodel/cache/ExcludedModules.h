#pragma once
#include "rtl/text/Strings.h"

// Files that the user doesn't want in the cache: by full name, or by bare name in every folder.
class TExcludedModules {
public:
    std::wstring ExcludedKey;   // of the registry, for the current user; empty: they are not kept
    TStringList Names;

    void LoadExcludedModules();
    void SaveExcludedModules() const;
    bool ExcludeModule(const std::wstring& fileName);   // and saves; false: it was already
    bool IsExcluded(std::wstring_view fileName) const;
};

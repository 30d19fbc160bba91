#pragma once
#include "rtl/system/Files.h"
#include <functional>

// Walks through a folder and those in it, except such whose names begin with a dot.
class TDirectoryScanner {
public:
    using THandler = std::function<bool(const std::wstring& path)>;

    std::wstring Extension;   // ".pas": no other files
    bool Recursive = true;
    THandler OnFile, OnFolder;   // false: go on with the folder above
    THandler OnSkipFolder;       // true: don't look into it

    void Scan(const std::wstring& folder) const { Scan(folder, false); }

private:
    void Scan(const std::wstring& folder, bool inLink) const;
};

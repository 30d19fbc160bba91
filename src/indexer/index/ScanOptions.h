#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// What is indexed, how words are read there, and when it happens by itself.
struct TSourceIndexerScanOptions : TPersistent {
    std::wstring SearchPath, ExcludedPath;   // folders with ";" between them
    bool IncludeSubDirs = true;
    std::wstring FileType = L"*.pas;*.inc;*.int;*.dpr";
    TSourceLanguageKind LanguageMode = lanUndefined;   // a language skips comments and strings
    bool CaseSensitive = false;
    bool AutoScan = false, AutoScanWithDebugger = false;
    int ScanDelay = 10;   // seconds
    std::vector<TPublished> Published() override;
};

// Which files a scan reads.
class TScanFilter {
public:
    explicit TScanFilter(const TSourceIndexerScanOptions&);
    TLines Roots;        // the folders where it begins
    TLines Extensions;   // ".pas"; a mask for all files gives none
    bool IsIndexed(std::wstring_view file) const;
    bool IsExcluded(std::wstring_view folder, std::wstring_view root) const;   // of one below this root

private:
    TLines ExcludedPaths;   // one folder each
    TLines ExcludedParts;   // "obj" or "\lib\old": all folders with that in their path below the root
};

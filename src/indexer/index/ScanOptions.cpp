#include "indexer/index/ScanOptions.h"
#include "rtl/text/Letters.h"
#include "shared/files/FileUtil.h"
#include <algorithm>

std::vector<TPublished> TSourceIndexerScanOptions::Published() {
    using T = TSourceIndexerScanOptions;
    auto published = Publish<&T::SearchPath, &T::ExcludedPath, &T::IncludeSubDirs, &T::FileType, &T::LanguageMode,
                             &T::CaseSensitive, &T::AutoScan, &T::AutoScanWithDebugger>(this);
    published.push_back(Property(
        L"ScanDelay", [this] { return ScanDelay; }, [this](int seconds) { ScanDelay = std::clamp(seconds, 0, 1000); }));
    return published;
}

static TLines SplitMasks(std::wstring masks) {
    std::ranges::replace(masks, L';', L',');
    TLines extensions;
    for (auto& mask : SplitDelimited(masks)) {
        auto extension = Trim(mask);
        if (extension.starts_with('*')) extension.erase(0, 1);
        if (extension.empty() || extension == L".*") continue;
        extensions.push_back(extension.starts_with('.') ? extension : L"." + extension);
    }
    return extensions;
}

static TLines SplitFolders(std::wstring folders) {
    std::ranges::replace(folders, L';', L'\n');
    std::ranges::replace(folders, L'/', L'\\');
    TLines found;
    for (auto& line : SplitLines(folders)) {
        if (!IsBlank(line)) found.push_back(Trim(line));
    }
    return found;
}

static bool EndsInOneOf(const TLines& ends, std::wstring_view path) {
    return std::ranges::any_of(ends, [&](const std::wstring& end) {
        return path.size() > end.size() && SameLetters(path.substr(path.size() - end.size()), end);
    });
}

TScanFilter::TScanFilter(const TSourceIndexerScanOptions& options)
    : Roots(SplitFolders(options.SearchPath)), Extensions(SplitMasks(options.FileType)) {
    for (auto& excluded : SplitFolders(options.ExcludedPath)) {
        if (excluded.ends_with('\\')) excluded.pop_back();
        if (excluded.empty()) continue;
        (IsAbsolutePath(excluded) ? ExcludedPaths : ExcludedParts).push_back(excluded);
    }
}

bool TScanFilter::IsIndexed(std::wstring_view file) const { return EndsInOneOf(Extensions, file); }

bool TScanFilter::IsExcluded(std::wstring_view folder, std::wstring_view root) const {
    const auto below = folder.substr(root.size() - size_t(root.ends_with('\\')));
    return std::ranges::any_of(ExcludedParts, [&](auto& part) { return FindText(part, below) != below.npos; }) ||
           std::ranges::any_of(ExcludedPaths, [&](auto& path) { return SameLetters(path, folder); });
}

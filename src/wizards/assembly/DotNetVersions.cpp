/*
 * Finds the .NET Framework folders below the install root named in the registry and answers
 * questions about them in both directions, from major version to folder and back. The constructor
 * reads the folder list once and keeps it sorted; the queries work on that list. Without an
 * install root the list stays empty.
 */
#include "wizards/assembly/DotNetVersions.h"
#include "rtl/settings/Registry.h"
#include "rtl/settings/Values.h"
#include "rtl/system/Files.h"
#include "shared/files/FileUtil.h"
#include <algorithm>
#include <tuple>

// The name needs at least one character for substr(1), which the caller checks. "v2.0.50727" gives
// 2, 0 and 50727; "v3.5" has two parts and gives an empty version. A part that is no number
// becomes -1, so the caller's range test drops it.
static TDotNetVersion VersionOf(const std::wstring& folder) {
    const auto parts = SplitWords(std::wstring_view(folder).substr(1), L".");
    if (!folder.starts_with('v') || parts.size() != 3) return {};
    return {IntegerDef(parts[0], -1), IntegerDef(parts[1], -1), IntegerDef(parts[2], -1), folder};
}

TDotNetFrameworkVersions::TDotNetFrameworkVersions()
    : TDotNetFrameworkVersions(
          EnsureTrailingBackslash(TRegistryStore(L"Software\\Microsoft\\.NETFramework", TRootKey::LocalMachine)
                                      .ReadString(L"", L"InstallRoot"))) {}

TDotNetFrameworkVersions::TDotNetFrameworkVersions(std::wstring installRoot) : InstallRoot(std::move(installRoot)) {
    if (InstallRoot.empty()) return;
    for (auto& entry : ListFolder(InstallRoot)) {
        if (!entry.IsFolder || entry.Name.size() < 2) continue;
        const auto version = VersionOf(entry.Name);
        if (version.Major > 0 && version.Minor >= 0 && version.Build > 0) Versions.push_back(version);
    }
    // GetFolder searches from the back and relies on this order to find the latest version first.
    std::ranges::sort(Versions, {}, [](auto& v) { return std::tie(v.Major, v.Minor, v.Build, v.FolderName); });
}

std::wstring TDotNetFrameworkVersions::GetFolder(int major) const {
    for (auto version = Versions.rbegin(); version != Versions.rend(); ++version)
        if (version->Major == major) return InstallRoot + version->FolderName + L"\\";
    return {};
}

int TDotNetFrameworkVersions::MajorOfFolder(const std::wstring& folder) const {
    for (auto& version : Versions)
        if (SameText(InstallRoot + version.FolderName + L"\\", EnsureTrailingBackslash(folder))) return version.Major;
    return 0;
}

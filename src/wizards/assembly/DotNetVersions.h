#pragma once
#include <string>
#include <vector>

struct TDotNetVersion {
    int Major = 0, Minor = 0, Build = 0;
    std::wstring FolderName;   // such as v2.0.50727
};

// The .NET frameworks on this machine.
class TDotNetFrameworkVersions {
public:
    TDotNetFrameworkVersions();
    explicit TDotNetFrameworkVersions(std::wstring installRoot);   // with a backslash at the end
    std::wstring GetFolder(int major) const;   // of the latest one, with a backslash at the end; empty: there is none
    int MajorOfFolder(const std::wstring& folder) const;   // 0: none is installed there

private:
    const std::wstring InstallRoot;
    std::vector<TDotNetVersion> Versions;
};

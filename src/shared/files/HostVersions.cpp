#include "shared/files/HostVersions.h"
#include "rtl/settings/EnumTables.h"

static constexpr struct {
    const wchar_t *Name, *Registry;
    int MajorVersion;
} Hosts[] = {{L"VS2003", L"7.1", 7}, {L"VS2005", L"8.0", 8}, {L"VS2008", L"9.0", 9}, {L"VS2010", L"10.0", 10}};
static_assert(HasEach<THostKind>(Hosts));

std::wstring HostVersionName(THostKind kind) { return Hosts[kind].Name; }
std::wstring HostRegistryRoot(THostKind kind) {
    return L"Software\\Microsoft\\VisualStudio\\" + std::wstring(Hosts[kind].Registry);
}

std::optional<THostKind> HostKindOf(std::wstring_view program, int majorVersion) {
    if (!SameText(program.substr(program.find_last_of(L"\\/") + 1), L"devenv.exe")) return {};
    for (auto& host : Hosts)
        if (host.MajorVersion == majorVersion) return THostKind(&host - Hosts);
    return {};
}

#include "shared/files/Paths.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "shared/EngineDefs.h"
#include "shared/files/FileUtil.h"
#include <set>

static std::wstring VersionFolder(const std::wstring& base, int majorVersion) {
    return Format(L"%s\\%s\\%s\\%d.%d", base, L"LoomwrightTools", L"Source Atlas VS", majorVersion, 0);
}

std::wstring AppDataVersionFolder(int majorVersion) { return VersionFolder(Folders().AppData(), majorVersion); }
std::wstring LocalAppDataVersionFolder(int majorVersion) {
    const auto local = Folders().LocalAppData();
    return local.empty() ? AppDataVersionFolder(majorVersion) : VersionFolder(local, majorVersion);
}

static std::wstring Ensured(std::wstring_view folder, const wchar_t* message) {
    static std::set<std::wstring> checked;
    auto path = EnsureTrailingBackslash(folder);
    bool first = checked.insert(path).second;
    if (first && !MakeFolders(path)) Prompts().ShowError(Format(message, path));
    return path;
}

std::wstring ProductAppDataDir() {
    return Ensured(AppDataVersionFolder(ProductVersion), L"Unable to create App Data Directory:\r\n%s");
}

std::wstring ProductLocalAppDataDir() {
    return Ensured(LocalAppDataVersionFolder(ProductVersion), L"Unable to create Local App Data Directory:\r\n%s");
}

constexpr auto SharedKey = L"Software\\Loomwright\\Shared";

// Empty: none was chosen, or one among the programs, where users may not write.
static std::wstring ChosenSharedDir() {
    for (auto root : {TRootKey::CurrentUser, TRootKey::LocalMachine}) {
        auto folder = TRegistryStore(SharedKey, root).ReadString(L"", L"RootDir");
        if (folder.empty()) continue;
        auto programs = Folders().ProgramFiles();
        return programs.empty() || !StartsText(programs, folder) ? folder : L"";
    }
    return {};
}

std::wstring SharedDataDir() {
    auto folder = ChosenSharedDir();
    if (folder.empty()) {
        folder = Format(L"%s\\%s\\Shared\\", Folders().AppData(), L"LoomwrightTools");
        TRegistryStore(SharedKey).WriteString(L"", L"RootDir", folder);
    }
    return Ensured(folder, L"Unable to create Loomwright Tools Shared Directory:\r\n%s");
}

std::wstring SharedTemplatesDir() {
    auto folder = SharedDataDir() + L"Templates";
    MakeFolders(folder);
    return folder;
}

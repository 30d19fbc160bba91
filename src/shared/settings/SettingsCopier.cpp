#include "shared/settings/SettingsCopier.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "shared/EngineDefs.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"

constexpr int Previous = ProductVersion - 1;

static void Delete(const std::wstring& ident, const std::wstring& key) {
    TRegistryStore store(key);
    store.DeleteKey(L"", ident);
    for (auto& name : store.ReadSections())
        Delete(ident, key + L"\\" + name);
}

static void CopyRegistry() {
    auto key = ProductRegistryKeyOfVersion(ProductVersion);
    if (TRegistryStore(ProductRegistryKeyOfVersion(Previous)).CopyTo(TRegistryStore(key)))
        return Delete(L"DocMRUSize", key);
    TRegistryStore(key).EraseSection(L"");   // half of the settings would pass for all of them next time
    throw EZERavuvException(L"Unable to copy LWQ-VS settings from previous version.");
}

static void CopyFolder(const std::wstring& from, const std::wstring& to) {
    if (FolderExists(to) || !FolderExists(from)) return;
    MakeFolders(to);
    for (auto& entry : ListFolder(from))
        if (!entry.IsFolder) CopyFileContents(from + L"\\" + entry.Name, to + L"\\" + entry.Name);
}

// A step that fails doesn't keep the others from their work.
template <class F> static void Try(F step) {
    try {
        step();
    } catch (const EError& e) {
        Prompts().ShowError(e.Message());
    }
}

void TLWQVSSettingsCopier::Execute() {
    if (TRegistryStore(ProductRegistryKeyOfVersion(ProductVersion)).Exists()) return;
    if (!TRegistryStore(ProductRegistryKeyOfVersion(Previous)).Exists()) return;
    TQuestion question{Format(L"Use Source Atlas VS v%d settings?", Previous),
                       {TAnswer::Yes, TAnswer::No},
                       L"Loomwright Source Atlas VS"};
    if (Prompts().Ask(question) != TAnswer::Yes) return;

    Try(CopyRegistry);
    Try([] { CopyFolder(LocalAppDataVersionFolder(Previous), LocalAppDataVersionFolder(ProductVersion)); });
    Try([] { CopyFolder(AppDataVersionFolder(Previous), AppDataVersionFolder(ProductVersion)); });
}

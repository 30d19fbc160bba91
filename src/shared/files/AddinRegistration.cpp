#include "shared/files/AddinRegistration.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"

// The first host keeps its add-ins in the registry, the others in files.
static constexpr const wchar_t* AddinFiles[] = {nullptr, L"LWQVS2005.Addin", L"LWQVS2008.Addin", L"LWQVS2010.Addin"};

void RemoveAddinRegistration(THostKind host) {
    if (auto file = AddinFiles[host]) {
        auto folder = Folders().AppData();
        if (!folder.empty()) RemoveFile(folder + L"\\Microsoft\\MSEnvShared\\Addins\\" + file);
        return;
    }
    for (auto root : {TRootKey::CurrentUser, TRootKey::LocalMachine})
        TRegistryStore(HostRegistryRoot(host) + L"\\AddIns", root).EraseSection(L"LWQ.VS2003");
}

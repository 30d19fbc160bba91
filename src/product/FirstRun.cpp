#include "product/FirstRun.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"

void ShowFirstRunPage(const std::wstring& rootKey) {
    TRegistryStore settings(rootKey);
    if (settings.Find(L"", L"JumpStart")) return;
    auto page = TPath(Folders().ThisModule()).parent_path() / L"lwqvsjumpstart.html";
    if (!FileExists(page)) return;
    settings.WriteString(L"", L"JumpStart", L"1");
    Programs().Open(page.wstring());
}

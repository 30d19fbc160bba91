#include "options/FirstRun.h"
#include "rtl/Registry.h"
#include "rtl/Services.h"

void ShowFirstRunPage(const std::wstring& rootKey) {
    TRegistryStore settings(rootKey);
    if (settings.Find(L"", L"JumpStart")) return;
    auto page = TPath(Folders().ThisModule()).parent_path() / L"lwqvsjumpstart.html";
    if (!FileExists(page)) return;
    settings.WriteString(L"", L"JumpStart", L"1");
    Programs().Open(page.wstring());
}

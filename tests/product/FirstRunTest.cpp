#include "product/FirstRun.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"
#include <gtest/gtest.h>

TEST(FirstRun, ShowsItsPageOnce) {
    auto folder = std::filesystem::temp_directory_path() / "first-run";
    struct TLibrary : TFolders {
        std::wstring File;
        std::wstring ThisModule() override { return File; }
    } library;
    struct TBrowser : TPrograms {
        int Opened = 0;
        bool Open(const std::wstring& page) override {
            if (page.ends_with(L"lwqvsjumpstart.html")) Opened++;
            return true;
        }
    } browser;
    library.File = (folder / "LWQVSHost.dll").wstring();
    const std::wstring key = L"Software\\Loomwright\\FirstRun";

    ShowFirstRunPage(key);   // there is no page yet: a later version may bring one
    MakeFolders(folder);
    SaveBytes(folder / "lwqvsjumpstart.html", "");
    ShowFirstRunPage(key);
    ShowFirstRunPage(key);
    EXPECT_EQ(browser.Opened, 1);
    TRegistryStore(key).EraseSection(L"");
    std::filesystem::remove_all(folder);
}

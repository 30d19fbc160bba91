#pragma once
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"

// The user's folders as a test finds them: empty, and gone when it ends.
struct TOwnFolders : TFolders {
    TOwnFolders() { Shared.WriteString(L"", L"RootDir", (Root / "shared").wstring()); }
    ~TOwnFolders() override {
        Shared.DeleteKey(L"", L"RootDir");
        std::filesystem::remove_all(Root);
    }
    std::wstring AppData() override { return (Root / "roaming").wstring(); }
    std::wstring LocalAppData() override { return (Root / "local").wstring(); }
    std::wstring ThisModule() override { return (Root / "LWQVSHost.dll").wstring(); }

    const TPath Root = NewRoot();

private:
    static TPath NewRoot() {   // the product makes a folder only once
        static int count = 0;
        const auto now = std::chrono::system_clock::now();   // a test's own clock may stand still, in several programs
        auto name = "lwq-test-" + std::to_string(now.time_since_epoch().count()) + "-" + std::to_string(count++);
        return std::filesystem::temp_directory_path() / name;
    }
    TRegistryStore Shared{L"Software\\Loomwright\\Shared"};
};

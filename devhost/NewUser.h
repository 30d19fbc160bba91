#pragma once
#include "Host.h"
#include "rtl/settings/Registry.h"

// Somebody who has never used the product before: for this process the user's registry is an empty key, and his folders are
// the host's own.
class TNewUser {
public:
    TNewUser() {
        RegCreateKeyExW(HKEY_CURRENT_USER, Name.c_str(), 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &Key, nullptr);
        RegOverridePredefKey(HKEY_CURRENT_USER, Key);
        TRegistryStore folders(L"Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders");
        folders.WriteString(L"", L"AppData", (THost::Scratch() / "Roaming").wstring());
        folders.WriteString(L"", L"Local AppData", (THost::Scratch() / "Local").wstring());
        TRegistryStore(L"Software\\Loomwright\\LWQVS\\3.0").WriteString(L"", L"JumpStart", L"1");   // no browser opens
        // A tip of the day would stand in everything that he sees
        TRegistryStore tips(L"Software\\Loomwright\\LWQVS\\3.0\\Tips");
        tips.WriteString(L"", L"TipsAtStartup", L"False");
        tips.WriteString(L"", L"MessageTip", L"False");
    }
    ~TNewUser() {
        RegOverridePredefKey(HKEY_CURRENT_USER, nullptr);
        RegCloseKey(Key);
        TRegistryStore(Name).EraseSection(L"");
    }
    TNewUser(const TNewUser&) = delete;

    // The product keeps up with him at once, so that nobody has to wait for it, and leaves the caret where he opens a file.
    static void PlaysTranscript() {
        TRegistryStore options(L"Software\\Loomwright\\LWQVS\\3.0\\Options");
        options.WriteString(L"", L"GeneralSyncDelay", L"10");
        options.WriteString(L"", L"ModifiedSyncDelay", L"10");
        options.WriteString(L"", L"SelectDefaultClass", L"False");
    }

private:
    const std::wstring Name = L"Software\\StandInHost\\" + std::to_wstring(GetCurrentProcessId());
    HKEY Key = nullptr;
};

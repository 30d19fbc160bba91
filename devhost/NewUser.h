#pragma once
#include "Host.h"
#include "rtl/settings/Registry.h"

// Whoever plays a transcript has never used the product before: for this process the user's registry is an empty key, and
// his folders are those of the transcript. The product keeps up with him quickly, so that nobody has to wait for it.
class TNewUser {
public:
    TNewUser() {
        RegCreateKeyExW(HKEY_CURRENT_USER, Name.c_str(), 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &Key, nullptr);
        RegOverridePredefKey(HKEY_CURRENT_USER, Key);
        TRegistryStore folders(L"Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders");
        folders.WriteString(L"", L"AppData", (THost::Scratch() / "Roaming").wstring());
        folders.WriteString(L"", L"Local AppData", (THost::Scratch() / "Local").wstring());
        TRegistryStore options(L"Software\\Loomwright\\LWQVS\\3.0\\Options");
        options.WriteString(L"", L"GeneralSyncDelay", L"10");
        options.WriteString(L"", L"ModifiedSyncDelay", L"10");
        options.WriteString(L"", L"SelectDefaultClass", L"False");   // it moves the caret in each file that is opened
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

private:
    const std::wstring Name = L"Software\\StandInHost\\" + std::to_wstring(GetCurrentProcessId());
    HKEY Key = nullptr;
};

/*
 * Maps HKEY_CURRENT_USER to an emptied scratch key for the whole process.
 */
#include "shared/TestRegistry.h"
#include <windows.h>

constexpr auto Key = L"LWQVSTest";

TTestRegistry::TTestRegistry() {
    TRegistryStore(Key).EraseSection(L"");
    HKEY key;
    RegCreateKeyExW(HKEY_CURRENT_USER, Key, 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key, nullptr);
    RegOverridePredefKey(HKEY_CURRENT_USER, key);
    RegCloseKey(key);
}

TTestRegistry::~TTestRegistry() {
    // The mapping has to end first, or Key would be looked up inside itself.
    RegOverridePredefKey(HKEY_CURRENT_USER, nullptr);
    TRegistryStore(Key).EraseSection(L"");
}

#include "rtl/Registry.h"
#include <windows.h>
#include <shlwapi.h>   // one call where the registry's own functions need three, and there since Windows 2000

std::optional<std::wstring> TRegistryStore::Find(const std::wstring& section, const std::wstring& ident) const {
    DWORD type = 0, size = 0;
    std::wstring key = Key(section);
    if (SHGetValueW(HKEY_CURRENT_USER, key.c_str(), ident.c_str(), &type, nullptr, &size)) return {};
    if (type == REG_DWORD) {
        int number = 0;
        if (SHGetValueW(HKEY_CURRENT_USER, key.c_str(), ident.c_str(), nullptr, &number, &size)) return {};
        return std::to_wstring(number);
    }
    if (type != REG_SZ) return {};
    std::wstring value(size / sizeof(wchar_t) + 1, 0);
    size = DWORD(value.size() * sizeof(wchar_t));
    if (SHGetValueW(HKEY_CURRENT_USER, key.c_str(), ident.c_str(), nullptr, value.data(), &size)) return {};
    return value.c_str();
}

void TRegistryStore::WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) {
    if (SHSetValueW(HKEY_CURRENT_USER, Key(section).c_str(), ident.c_str(), REG_SZ, value.c_str(),
                    DWORD((value.size() + 1) * sizeof(wchar_t))))
        throw EError(L"Failed to set data for '" + ident + L"'");
}

void TRegistryStore::WriteNumber(const std::wstring& section, const std::wstring& ident, int value) {
    if (SHSetValueW(HKEY_CURRENT_USER, Key(section).c_str(), ident.c_str(), REG_DWORD, &value, sizeof value))
        throw EError(L"Failed to set data for '" + ident + L"'");
}

void TRegistryStore::DeleteKey(const std::wstring& section, const std::wstring& ident) {
    SHDeleteValueW(HKEY_CURRENT_USER, Key(section).c_str(), ident.c_str());
}

void TRegistryStore::EraseSection(const std::wstring& section) { SHDeleteKeyW(HKEY_CURRENT_USER, Key(section).c_str()); }

template <class F> static TLines Names(const std::wstring& path, F next) {
    TLines names;
    HKEY key;
    if (RegOpenKeyExW(HKEY_CURRENT_USER, path.c_str(), 0, KEY_READ, &key)) return names;
    wchar_t name[16384];
    for (DWORD i = 0, size; size = 16384, next(key, i, name, &size) == ERROR_SUCCESS; i++) names.emplace_back(name);
    RegCloseKey(key);
    return names;
}

TLines TRegistryStore::ReadSection(const std::wstring& section) const {
    return Names(Key(section), [](HKEY key, DWORD i, wchar_t* name, DWORD* size) {
        return SHEnumValueW(key, i, name, size, nullptr, nullptr, nullptr);
    });
}

TLines TRegistryStore::ReadSections() const {
    return Names(KeyPath, [](HKEY key, DWORD i, wchar_t* name, DWORD* size) { return SHEnumKeyExW(key, i, name, size); });
}

#include "rtl/settings/Registry.h"
#include <windows.h>
#include <cstring>
#include <shlwapi.h>   // one call where the registry's own functions need three, and there since Windows 2000

static HKEY Of(TRootKey root) { return root == TRootKey::LocalMachine ? HKEY_LOCAL_MACHINE : HKEY_CURRENT_USER; }

static std::optional<std::wstring> TextOf(DWORD type, const std::wstring& data) {
    if (type == REG_DWORD) {
        int number;
        std::memcpy(&number, data.data(), sizeof number);
        return std::to_wstring(number);
    }
    if (type != REG_SZ && type != REG_EXPAND_SZ) return {};
    return data.c_str();
}

// Most values fit at once: each further question opens the key anew.
std::optional<std::wstring> TRegistryStore::Find(const std::wstring& section, const std::wstring& ident) const {
    const std::wstring key = Key(section);
    std::wstring value(256, 0);
    DWORD type = 0, size = 0;
    auto read = [&] {
        size = DWORD((value.size() - 1) * sizeof(wchar_t));
        return SHGetValueW(Of(Root), key.c_str(), ident.c_str(), &type, value.data(), &size);
    };
    auto error = read();
    if (error == ERROR_MORE_DATA) {
        value.assign(size / sizeof(wchar_t) + 2, 0);
        error = read();
    }
    if (error) return {};
    return TextOf(type, value);
}

TRegistryStore::TValues TRegistryStore::ReadValues(const std::wstring& section) const {
    TValues values;
    HKEY key;
    if (RegOpenKeyExW(Of(Root), Key(section).c_str(), 0, KEY_READ, &key)) return values;
    DWORD longestName = 0, largestValue = 0;
    RegQueryInfoKeyW(key, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &longestName, &largestValue,
                     nullptr, nullptr);
    for (DWORD i = 0;;) {
        std::wstring name(longestName + 1, 0), data(largestValue / sizeof(wchar_t) + 2, 0);   // a text may lack its end
        DWORD nameSize = DWORD(name.size()), type = 0, size = DWORD((data.size() - 1) * sizeof(wchar_t));
        const auto error = RegEnumValueW(key, i, name.data(), &nameSize, nullptr, &type,
                                         reinterpret_cast<BYTE*>(data.data()), &size);
        if (error == ERROR_MORE_DATA) {   // somebody writes there just now
            longestName += 100;
            largestValue = largestValue * 2 + 100;
            continue;
        }
        if (error) break;
        if (auto value = TextOf(type, data)) values.emplace(name.substr(0, nameSize), *std::move(value));
        i++;
    }
    RegCloseKey(key);
    return values;
}

static void Write(HKEY root, const std::wstring& key, const std::wstring& ident, DWORD type, const void* data,
                  size_t size) {
    if (SHSetValueW(root, key.c_str(), ident.c_str(), type, data, DWORD(size)))
        throw EError(L"Failed to set data for '" + ident + L"'");
}

void TRegistryStore::WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) {
    Write(Of(Root), Key(section), ident, REG_SZ, value.c_str(), (value.size() + 1) * sizeof(wchar_t));
}

void TRegistryStore::WriteNumber(const std::wstring& section, const std::wstring& ident, int value) {
    Write(Of(Root), Key(section), ident, REG_DWORD, &value, sizeof value);
}

void TRegistryStore::DeleteKey(const std::wstring& section, const std::wstring& ident) {
    SHDeleteValueW(Of(Root), Key(section).c_str(), ident.c_str());
}

void TRegistryStore::EraseSection(const std::wstring& section) { SHDeleteKeyW(Of(Root), Key(section).c_str()); }

template <class F> static TLines Names(HKEY root, const std::wstring& path, F next) {
    TLines names;
    HKEY key;
    if (RegOpenKeyExW(root, path.c_str(), 0, KEY_READ, &key)) return names;
    wchar_t name[16384];
    for (DWORD i = 0;; i++) {
        DWORD size = DWORD(std::size(name));
        if (next(key, i, name, &size) != ERROR_SUCCESS) break;
        names.emplace_back(name);
    }
    RegCloseKey(key);
    return names;
}

TLines TRegistryStore::ReadSection(const std::wstring& section) const {
    return Names(Of(Root), Key(section), [](HKEY key, DWORD i, wchar_t* name, DWORD* size) {
        return SHEnumValueW(key, i, name, size, nullptr, nullptr, nullptr);
    });
}

TLines TRegistryStore::ReadSections() const {
    return Names(Of(Root), KeyPath,
                 [](HKEY key, DWORD i, wchar_t* name, DWORD* size) { return SHEnumKeyExW(key, i, name, size); });
}

bool TRegistryStore::Exists() const {
    HKEY key;
    if (RegOpenKeyExW(Of(Root), KeyPath.c_str(), 0, KEY_READ, &key)) return false;
    RegCloseKey(key);
    return true;
}

bool TRegistryStore::CopyTo(const TRegistryStore& other) const {
    HKEY to;
    if (!Exists() ||
        RegCreateKeyExW(Of(other.Root), other.KeyPath.c_str(), 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &to, nullptr))
        return false;
    bool copied = SHCopyKeyW(Of(Root), KeyPath.c_str(), to, 0) == ERROR_SUCCESS;
    RegCloseKey(to);
    return copied;
}

#include "rtl/settings/Registry.h"
#include <algorithm>

// Each key that holds values is a section, by its whole path.
static TMemoryStore& Keys(TRootKey root) {
    static TMemoryStore roots[2];
    return roots[int(root)];
}

static bool IsWithin(std::wstring_view key, std::wstring_view path) {
    return StartsText(path, key) && (key.size() == path.size() || key[path.size()] == '\\');
}

std::optional<std::wstring> TRegistryStore::Find(const std::wstring& section, const std::wstring& ident) const {
    return Keys(Root).Find(Key(section), ident);
}

void TRegistryStore::WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) {
    Keys(Root).WriteString(Key(section), ident, value);
}

void TRegistryStore::WriteNumber(const std::wstring& section, const std::wstring& ident, int value) {
    Keys(Root).WriteNumber(Key(section), ident, value);
}

void TRegistryStore::DeleteKey(const std::wstring& section, const std::wstring& ident) {
    Keys(Root).DeleteKey(Key(section), ident);
}

void TRegistryStore::EraseSection(const std::wstring& section) {
    std::erase_if(Keys(Root).Sections, [path = Key(section)](auto& key) { return IsWithin(key.first, path); });
}

TLines TRegistryStore::ReadSection(const std::wstring& section) const { return Keys(Root).ReadSection(Key(section)); }

TRegistryStore::TValues TRegistryStore::ReadValues(const std::wstring& section) const {
    auto& keys = Keys(Root).Sections;
    const auto key = keys.find(Key(section));
    return key == keys.end() ? TValues() : key->second;
}

TLines TRegistryStore::ReadSections() const {
    TLines names;
    for (auto& [key, values] : Keys(Root).Sections)
        if (IsWithin(key, KeyPath) && key.size() > KeyPath.size()) {
            auto name = key.substr(KeyPath.size() + 1);
            name.resize(std::min(name.size(), name.find('\\')));
            if (names.empty() || !SameText(names.back(), name)) names.push_back(name);
        }
    return names;
}

bool TRegistryStore::Exists() const {
    auto& keys = Keys(Root).Sections;
    return std::any_of(keys.begin(), keys.end(), [&](auto& key) { return IsWithin(key.first, KeyPath); });
}

bool TRegistryStore::CopyTo(const TRegistryStore& other) const {
    auto keys = Keys(Root).Sections;
    for (auto& [key, values] : keys)
        if (IsWithin(key, KeyPath)) Keys(other.Root).Sections[other.KeyPath + key.substr(KeyPath.size())] = values;
    return Exists();
}

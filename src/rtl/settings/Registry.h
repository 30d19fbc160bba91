#pragma once
#include "rtl/settings/Store.h"
#include <cstdint>

enum class TRootKey : uint8_t { CurrentUser, LocalMachine };

// Settings below a key; a section is a sub key, and the empty one the key itself. Off Windows the process has a registry of
// its own, in memory.
class TRegistryStore : public TStore {
public:
    explicit TRegistryStore(std::wstring keyPath, TRootKey root = TRootKey::CurrentUser)
        : KeyPath(std::move(keyPath)), Root(root) {}

    std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const override;
    void WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) override;
    void WriteNumber(const std::wstring& section, const std::wstring& ident, int value) override;
    void DeleteKey(const std::wstring& section, const std::wstring& ident) override;
    void EraseSection(const std::wstring& section) override;   // with all below it
    TLines ReadSection(const std::wstring& section) const override;
    TLines ReadSections() const override;

    using TValues = std::map<std::wstring, std::wstring, TNoCase>;
    TValues ReadValues(const std::wstring& section) const;   // all at once

    bool Exists() const;
    // All values with their types and all sub keys; false: not all of it
    bool CopyTo(const TRegistryStore& other) const;

private:
    std::wstring Key(const std::wstring& section) const {
        return section.empty() ? KeyPath : KeyPath + L"\\" + section;
    }
    std::wstring KeyPath;
    TRootKey Root;
};

// For reading many values of a section: the first question reads all of it. What others write later isn't seen.
class TRegistryReader : public TRegistryStore {
public:
    using TRegistryStore::TRegistryStore;
    std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const override;

private:
    mutable std::map<std::wstring, TValues, TNoCase> Sections;
};

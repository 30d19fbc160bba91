#pragma once
#include "rtl/Store.h"

// Settings below a key of the current user; a section is a sub key.
class TRegistryStore : public TStore {
public:
    explicit TRegistryStore(std::wstring keyPath) : KeyPath(std::move(keyPath)) {}

    std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const override;
    void WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) override;
    void WriteNumber(const std::wstring& section, const std::wstring& ident, int value) override;
    void DeleteKey(const std::wstring& section, const std::wstring& ident) override;
    void EraseSection(const std::wstring& section) override;
    TLines ReadSection(const std::wstring& section) const override;
    TLines ReadSections() const override;

private:
    std::wstring Key(const std::wstring& section) const { return KeyPath + L"\\" + section; }
    std::wstring KeyPath;
};

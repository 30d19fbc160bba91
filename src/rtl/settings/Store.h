#pragma once
#include "rtl/text/Strings.h"
#include <map>
#include <optional>

// Settings: named texts in sections. Names are compared without case.
class TStore {
public:
    virtual ~TStore() = default;
    virtual std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const = 0;
    virtual void WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) = 0;
    // As a number in a store that has such; it is read like a text.
    virtual void WriteNumber(const std::wstring& section, const std::wstring& ident, int value) {
        WriteString(section, ident, std::to_wstring(value));
    }
    virtual void DeleteKey(const std::wstring& section, const std::wstring& ident) = 0;
    virtual void EraseSection(const std::wstring& section) = 0;
    virtual TLines ReadSection(const std::wstring& section) const = 0;   // its idents
    virtual TLines ReadSections() const = 0;

    std::wstring ReadString(const std::wstring& section, const std::wstring& ident, const std::wstring& def = {}) const;
    int ReadInteger(const std::wstring& section, const std::wstring& ident, int def) const;
    TLines ReadStrings(const std::wstring& section) const;   // kept as Count, H0, H1, …
    void WriteStrings(const std::wstring& section, const TLines&);
};

class TMemoryStore : public TStore {
public:
    std::map<std::wstring, std::map<std::wstring, std::wstring, TNoCase>, TNoCase> Sections;

    std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const override;
    void WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) override;
    void DeleteKey(const std::wstring& section, const std::wstring& ident) override;
    void EraseSection(const std::wstring& section) override;
    TLines ReadSection(const std::wstring& section) const override;
    TLines ReadSections() const override;
};

#pragma once
#include "rtl/settings/Store.h"
#include "rtl/text/TextFile.h"

// An INI file. What is not written stays as it is: comments, order, blank lines, encoding.
class TUtf8IniFile : public TStore {
public:
    explicit TUtf8IniFile(TPath fileName) : FileName(std::move(fileName)) { Reload(); }   // need not exist
    static TUtf8IniFile OfText(std::wstring_view text);                                   // belongs to no file
    void Reload();       // forgets what was not written
    void UpdateFile();   // writes it
    // For defaults that the user may change there: without the file they hold all the same.
    void UpdateFileIfPossible();

    std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const override;
    void WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) override;
    void DeleteKey(const std::wstring& section, const std::wstring& ident) override;
    void EraseSection(const std::wstring& section) override;
    TLines ReadSection(const std::wstring& section) const override;
    TLines ReadSectionValues(const std::wstring& section) const;   // as lines name=value
    TLines ReadSections() const override;

private:
    TUtf8IniFile() = default;

    struct TRange {
        size_t Begin, End;
    };   // lines after the heading; both 0: no such section
    TRange Section(const std::wstring& name) const;
    size_t Line(TRange, const std::wstring& ident) const;   // its End: not there

    TPath FileName;
    TTextFile File;
    TLines Lines;
};

#include "rtl/IniFile.h"

static std::wstring Heading(const std::wstring& line) {
    std::wstring s = Trim(line);
    return s.starts_with(L'[') && s.ends_with(L']') ? s.substr(1, s.size() - 2) : L"";
}

static std::wstring Ident(const std::wstring& line) {
    size_t end = line.find(L'=');
    return end == line.npos || Trim(line).starts_with(L';') ? L"" : Trim(line.substr(0, end));
}

TUtf8IniFile::TUtf8IniFile(TPath fileName) : FileName(std::move(fileName)) {
    if (FileExists(FileName)) File = TTextFile::Load(FileName);
    Lines = SplitLines(File.Text);
}

void TUtf8IniFile::UpdateFile() {
    File.Text = JoinLines(Lines, File.LineEnd);
    File.Save(FileName);
}

TUtf8IniFile::TRange TUtf8IniFile::Section(const std::wstring& name) const {
    for (size_t i = 0; i < Lines.size(); i++) {
        if (!SameText(Heading(Lines[i]), name)) continue;
        size_t end = i + 1;
        while (end < Lines.size() && Heading(Lines[end]).empty()) end++;
        return {i + 1, end};
    }
    return {};
}

size_t TUtf8IniFile::Line(TRange range, const std::wstring& ident) const {
    while (range.Begin < range.End && !SameText(Ident(Lines[range.Begin]), ident)) range.Begin++;
    return range.Begin;
}

std::optional<std::wstring> TUtf8IniFile::Find(const std::wstring& section, const std::wstring& ident) const {
    auto range = Section(section);
    size_t i = Line(range, ident);
    if (i == range.End) return {};
    return Trim(Lines[i].substr(Lines[i].find(L'=') + 1));
}

void TUtf8IniFile::WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) {
    auto range = Section(section);
    if (!range.End) {
        if (!Lines.empty()) Lines.emplace_back();
        Lines.push_back(L"[" + section + L"]");
        range = {Lines.size(), Lines.size()};
    }
    if (size_t i = Line(range, ident); i < range.End) {
        Lines[i].replace(Lines[i].find(L'=') + 1, std::wstring::npos, value);
        return;
    }
    while (range.End > range.Begin && Trim(Lines[range.End - 1]).empty()) range.End--;   // blank lines part the sections
    Lines.insert(Lines.begin() + range.End, ident + L"=" + value);
}

void TUtf8IniFile::DeleteKey(const std::wstring& section, const std::wstring& ident) {
    auto range = Section(section);
    if (size_t i = Line(range, ident); i < range.End) Lines.erase(Lines.begin() + i);
}

void TUtf8IniFile::EraseSection(const std::wstring& section) {
    if (auto range = Section(section); range.End) Lines.erase(Lines.begin() + range.Begin - 1, Lines.begin() + range.End);
}

TLines TUtf8IniFile::ReadSection(const std::wstring& section) const {
    TLines idents;
    for (auto [i, end] = Section(section); i < end; i++)
        if (auto ident = Ident(Lines[i]); !ident.empty()) idents.push_back(ident);
    return idents;
}

TLines TUtf8IniFile::ReadSections() const {
    TLines names;
    for (auto& line : Lines)
        if (auto name = Heading(line); !name.empty()) names.push_back(name);
    return names;
}

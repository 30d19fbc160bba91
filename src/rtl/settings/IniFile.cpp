#include "rtl/settings/IniFile.h"
#include <algorithm>

static std::wstring_view Heading(std::wstring_view line) {
    line = TrimView(line);
    return line.starts_with('[') && line.ends_with(']') ? line.substr(1, line.size() - 2) : std::wstring_view();
}

static std::wstring_view Ident(std::wstring_view line) {
    size_t end = line.find('=');
    return end == line.npos || TrimView(line).starts_with(';') ? std::wstring_view() : TrimView(line.substr(0, end));
}

TUtf8IniFile TUtf8IniFile::OfText(std::wstring_view text) {
    TUtf8IniFile file;
    file.Lines = SplitLines(text);
    return file;
}

void TUtf8IniFile::Reload() {
    File = FileExists(FileName) ? TTextFile::Load(FileName) : TTextFile::New();
    Lines = SplitLines(File.Text);
}

void TUtf8IniFile::UpdateFile() {
    bool open = !File.Text.empty() && !File.Text.ends_with(File.LineEnd);   // the last line has no end, and gets none
    File.Text = JoinLines(Lines, File.LineEnd);
    if (open) File.Text.resize(File.Text.size() - std::min(File.Text.size(), File.LineEnd.size()));
    File.Save(FileName);
}

void TUtf8IniFile::UpdateFileIfPossible() {
    try {
        UpdateFile();
    } catch (const EError&) {}
}

TUtf8IniFile::TRange TUtf8IniFile::Section(const std::wstring& name) const {
    for (size_t i = 0; i < Lines.size(); i++) {
        if (!SameText(Heading(Lines[i]), name)) continue;
        size_t end = i + 1;
        while (end < Lines.size() && Heading(Lines[end]).empty())
            end++;
        return {i + 1, end};
    }
    return {};
}

size_t TUtf8IniFile::Line(TRange range, const std::wstring& ident) const {
    while (range.Begin < range.End && !SameText(Ident(Lines[range.Begin]), ident))
        range.Begin++;
    return range.Begin;
}

std::optional<std::wstring> TUtf8IniFile::Find(const std::wstring& section, const std::wstring& ident) const {
    auto range = Section(section);
    size_t i = Line(range, ident);
    if (i == range.End) return {};
    return Trim(Lines[i].substr(Lines[i].find(L'=') + 1));
}

void TUtf8IniFile::WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) {
    if (value.find_first_of(L"\r\n") != value.npos) throw EInvalidOperation(L"A line can't hold the value of " + ident);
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
    // Blank lines part the sections
    while (range.End > range.Begin && IsBlank(Lines[range.End - 1]))
        range.End--;
    Lines.insert(Lines.begin() + range.End, ident + L"=" + value);
}

void TUtf8IniFile::DeleteKey(const std::wstring& section, const std::wstring& ident) {
    auto range = Section(section);
    if (size_t i = Line(range, ident); i < range.End) Lines.erase(Lines.begin() + i);
}

void TUtf8IniFile::EraseSection(const std::wstring& section) {
    if (auto range = Section(section); range.End)
        Lines.erase(Lines.begin() + range.Begin - 1, Lines.begin() + range.End);
}

TLines TUtf8IniFile::ReadSection(const std::wstring& section) const {
    TLines idents;
    for (auto [i, end] = Section(section); i < end; i++)
        if (auto ident = Ident(Lines[i]); !ident.empty()) idents.emplace_back(ident);
    return idents;
}

TLines TUtf8IniFile::ReadSectionValues(const std::wstring& section) const {
    TLines lines;
    for (auto [i, end] = Section(section); i < end; i++)
        if (auto ident = Ident(Lines[i]); !ident.empty())
            lines.push_back(std::wstring(ident) + L'=' + Trim(Lines[i].substr(Lines[i].find(L'=') + 1)));
    return lines;
}

TLines TUtf8IniFile::ReadSections() const {
    TLines names;
    for (auto& line : Lines)
        if (auto name = Heading(line); !name.empty()) names.emplace_back(name);
    return names;
}

#include "rtl/settings/Store.h"
#include "rtl/settings/Values.h"
#include <algorithm>

std::wstring TStore::ReadString(const std::wstring& section, const std::wstring& ident, const std::wstring& def) const {
    return Find(section, ident).value_or(def);
}

int TStore::ReadInteger(const std::wstring& section, const std::wstring& ident, int def) const {
    return IntegerDef(ReadString(section, ident), def);
}

static std::wstring LineName(int i) { return L"H" + std::to_wstring(i); }

TLines TStore::ReadStrings(const std::wstring& section) const {
    int count = ReadInteger(section, L"Count", 0);
    if (count > 0 && !Find(section, LineName(count - 1)))   // damaged: it could keep the host busy for hours
        count = std::min(count, int(ReadSection(section).size()));
    TLines lines;
    for (int i = 0; i < count; i++)
        lines.push_back(ReadString(section, LineName(i)));
    return lines;
}

void TStore::WriteStrings(const std::wstring& section, const TLines& lines) {
    EraseSection(section);
    WriteString(section, L"Count", std::to_wstring(lines.size()));
    for (size_t i = 0; i < lines.size(); i++)
        WriteString(section, LineName(int(i)), lines[i]);
}

static TLines Keys(const auto& map) {
    TLines keys;
    for (auto& [key, value] : map)
        keys.push_back(key);
    return keys;
}

std::optional<std::wstring> TMemoryStore::Find(const std::wstring& section, const std::wstring& ident) const {
    auto s = Sections.find(section);
    if (s == Sections.end()) return {};
    auto value = s->second.find(ident);
    return value == s->second.end() ? std::nullopt : std::optional(value->second);
}

void TMemoryStore::WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) {
    Sections[section][ident] = value;
}

void TMemoryStore::DeleteKey(const std::wstring& section, const std::wstring& ident) {
    if (auto s = Sections.find(section); s != Sections.end()) s->second.erase(ident);
}

void TMemoryStore::EraseSection(const std::wstring& section) { Sections.erase(section); }

TLines TMemoryStore::ReadSection(const std::wstring& section) const {
    auto s = Sections.find(section);
    return s == Sections.end() ? TLines() : Keys(s->second);
}

TLines TMemoryStore::ReadSections() const { return Keys(Sections); }

#include "rtl/settings/Registry.h"

std::optional<std::wstring> TRegistryReader::Find(const std::wstring& section, const std::wstring& ident) const {
    auto known = Sections.find(section);
    if (known == Sections.end()) known = Sections.emplace(section, ReadValues(section)).first;
    const auto value = known->second.find(ident);
    return value == known->second.end() ? std::nullopt : std::optional(value->second);
}

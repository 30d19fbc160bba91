#include "shared/ToolbarLayouts.h"
#include <algorithm>
#include <utility>

static const std::wstring VersionSuffix = L"#version";

TToolbarConfigStore& ToolbarConfigStore() {
    static TToolbarConfigStore store;
    return store;
}

TToolbarLayout NormalizedLayout(const TToolbarLayout& layout) {
    TToolbarLayout shown, hidden;
    bool separate = false;
    for (auto& item : layout) {
        if (item.IsSeparator()) {
            separate = !shown.empty();
            continue;
        }
        if (item.Visible && std::exchange(separate, false)) shown.push_back({L"#separator"});
        (item.Visible ? shown : hidden).push_back(item);
    }
    shown.insert(shown.end(), hidden.begin(), hidden.end());
    return shown;
}

TToolbarLayout ArrangeToolbar(const TToolbarLayout& items, const TToolbarLayout& stored) {
    auto left = items;
    std::erase_if(left, [](auto& item) { return item.IsSeparator(); });
    TToolbarLayout arranged;
    for (auto& item : stored)
        if (item.IsSeparator() || std::erase_if(left, [&](auto& other) { return SameText(other.Name, item.Name); }))
            arranged.push_back(item);
    for (auto& item : left) arranged.push_back({item.Name});
    return NormalizedLayout(arranged);
}

TToolbarLayout TToolbarConfigStore::RegisterToolbar(const std::wstring& name, int version, const TToolbarLayout& items) {
    auto& state = States[name];
    state.Default = items;
    if (version > state.Version) state.Stored.clear();
    state.Version = version;
    return state.Stored.empty() ? items : ArrangeToolbar(items, state.Stored);
}

TToolbarLayout TToolbarConfigStore::SetLayout(const std::wstring& name, const TToolbarLayout& shown) {
    auto& state = States[name];
    state.Stored = shown;
    for (auto& item : state.Default)   // what the user doesn't want is remembered as hidden, or it would count as new
        if (!item.IsSeparator() && std::none_of(shown.begin(), shown.end(), [&](auto& s) { return SameText(s.Name, item.Name); }))
            state.Stored.push_back({item.Name, false});
    return state.Stored = NormalizedLayout(state.Stored);
}

const TToolbarLayout& TToolbarConfigStore::GetDefaultItems(const std::wstring& name) const {
    auto state = States.find(name);
    if (state == States.end() || state->second.Default.empty()) throw EError(L"No default configuration available");
    return state->second.Default;
}

static std::wstring CommaText(const TToolbarLayout& layout) {
    TStringList lines;
    for (auto& item : layout) lines.Add(item.Name + (item.Visible ? L"=1" : L"=0"));
    return lines.CommaText();
}

static TToolbarLayout LayoutOf(std::wstring_view commaText) {
    TStringList lines;
    lines.SetCommaText(commaText);
    TToolbarLayout layout;
    for (auto& line : lines) {
        size_t end = line.find(L'=');
        layout.push_back({line.substr(0, end), end == line.npos || Trim(line.substr(end + 1)) != L"0"});
    }
    return layout;
}

void TToolbarConfigStore::LoadFromStore(const TStore& store, const std::wstring& section) {
    States.clear();
    for (auto& ident : store.ReadSection(section)) {
        if (ident.empty()) continue;
        size_t nameEnd = ident.size() - std::min(ident.size(), VersionSuffix.size());
        if (SameText(std::wstring_view(ident).substr(nameEnd), VersionSuffix))
            States[ident.substr(0, nameEnd)].Version = store.ReadInteger(section, ident, 0);
        else States[ident].Stored = LayoutOf(store.ReadString(section, ident));
    }
}

void TToolbarConfigStore::SaveToStore(TStore& store, const std::wstring& section) const {
    for (auto& [name, state] : States) {
        if (state.Stored.empty()) continue;
        store.WriteString(section, name, CommaText(state.Stored));
        store.WriteString(section, name + VersionSuffix, std::to_wstring(state.Version));
    }
}

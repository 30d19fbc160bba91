#include "rtl/settings/Properties.h"
#include "rtl/system/Services.h"
#include <algorithm>

std::vector<TPublished> PropertiesOf(TPersistent& object) {
    auto all = object.Published();
    std::sort(all.begin(), all.end(), [](auto& a, auto& b) { return TNoCase()(a.Name, b.Name); });
    return all;
}

// One bad value is reported and must not keep the others from being set.
static void Set(const TPublished& property, std::wstring_view text) {
    try {
        property.Set(text);
    } catch (const EError& e) {
        Prompts().ShowError(e.Message() + L"\r" + std::wstring(text) + L" is not a valid value for " + property.Name);
    }
}

static const TPublished* Find(const std::vector<TPublished>& all, std::wstring_view name) {
    auto at = std::find_if(all.begin(), all.end(), [&](auto& p) { return SameText(p.Name, name); });
    return at == all.end() ? nullptr : &*at;
}

bool GetPropertyText(TPersistent& object, std::wstring_view name, std::wstring& value) {
    auto all = object.Published();
    auto property = Find(all, name);
    if (property) value = property->Get();
    return property;
}

bool SetPropertyText(TPersistent& object, std::wstring_view name, std::wstring_view value) {
    auto all = object.Published();
    auto property = Find(all, name);
    if (property && property->Set) Set(*property, value);
    return property;
}

void CopyProperties(TPersistent& source, TPersistent& dest) {
    auto from = source.Published();
    for (auto& property : PropertiesOf(dest))
        if (auto same = Find(from, property.Name); same && property.Set) Set(property, same->Get());
}

void LoadProperties(TPersistent& object, const TStore& store, const std::wstring& section) {
    for (auto& property : PropertiesOf(object))
        if (auto text = store.Find(section, property.Name); text && property.Set) Set(property, *text);
}

void SaveProperties(TPersistent& object, TStore& store, const std::wstring& section) {
    for (auto& property : PropertiesOf(object))
        if (property.Set && (!property.Stored || property.Stored()))
            store.WriteString(section, property.Name, property.Get());
}

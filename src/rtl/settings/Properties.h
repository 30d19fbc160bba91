#pragma once
#include "rtl/settings/Store.h"
#include "rtl/settings/Values.h"
#include <functional>

// One published property of one object, as text.
struct TPublished {
    std::wstring Name;
    std::function<std::wstring()> Get;
    std::function<void(std::wstring_view)> Set;   // empty: read only
    std::function<bool()> Stored = nullptr;       // empty: always
};

// An object whose published properties are listed, read and written by name.
class TPersistent {
public:
    virtual ~TPersistent() = default;
    virtual std::vector<TPublished> Published() = 0;
};

// A property made of two functions: its value is kept elsewhere.
template <class G, class S> TPublished Property(std::wstring name, G get, S set) {
    return {std::move(name), [=] { return ToText(get()); },
            [=](std::wstring_view text) {
                auto value = get();
                FromText(text, value);
                set(value);
            }};
}

template <class T> TPublished Property(std::wstring name, T& field) {
    return {std::move(name), [&field] { return ToText(field); },
            [&field](std::wstring_view text) { FromText(text, field); }};
}

// Plain fields, and functions to be read only: Publish<&TItem::Name, &TItem::Count>(this, TBase::Published())
template <auto... Members, class T> std::vector<TPublished> Publish(T* self, std::vector<TPublished> inherited = {}) {
    auto name = NamesOf<Members...>().begin();
    auto add = [&](auto member) {
        if constexpr (std::is_member_object_pointer_v<decltype(member)>)
            inherited.push_back(Property(*name++, self->*member));
        else
            inherited.push_back({*name++, [=] { return ToText((self->*member)()); }});
    };
    (add(Members), ...);
    return inherited;
}

std::vector<TPublished> PropertiesOf(TPersistent&);   // sorted by name
bool GetPropertyText(TPersistent&, std::wstring_view name, std::wstring& value);
bool SetPropertyText(TPersistent&, std::wstring_view name, std::wstring_view value);
void CopyProperties(TPersistent& source, TPersistent& dest);   // those whose names both have
void LoadProperties(TPersistent&, const TStore&, const std::wstring& section);
void SaveProperties(TPersistent&, TStore&, const std::wstring& section);

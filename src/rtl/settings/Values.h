#pragma once
#include "rtl/settings/Enums.h"
#include "rtl/text/Text.h"
#include "rtl/text/Words.h"
#include <optional>
#include <utility>

// The text form of a value, in which it is stored: 12, True, moKind, [sbsContents,sbsEditor].
std::optional<int64_t> TryIntegerOf(std::wstring_view text);   // also "$1F"
int IntegerDef(std::wstring_view text, int def);               // def: it is no such number
[[noreturn]] void NoInteger(std::wstring_view text);           // raises EConvertError
template <class T = int64_t> T IntegerOf(std::wstring_view text) {
    auto value = TryIntegerOf(text);
    if (!value || !std::in_range<T>(*value)) NoInteger(text);
    return T(*value);
}
double NumberOf(std::wstring_view text);   // with a point or a comma; raises EConvertError
std::wstring TextOf(double);               // the shortest that reads back the same
int IndexOfText(const std::vector<std::wstring>& names, std::wstring_view name);   // -1: not there

template <class T> std::wstring ToText(const T& value) {
    if constexpr (std::is_convertible_v<T, std::wstring>)
        return value;
    else if constexpr (std::is_same_v<T, bool>)
        return value ? L"True" : L"False";
    else if constexpr (std::is_enum_v<T>)
        return ValueNames<T>()[int(value)];
    else if constexpr (std::is_integral_v<T>)
        return std::to_wstring(value);
    else if constexpr (std::is_floating_point_v<T>)
        return TextOf(value);
    else {
        std::wstring list;
        auto& names = ValueNames<typename T::TElement>();
        for (size_t i = 0; i < names.size(); i++)
            if (value.Has(typename T::TElement(i))) list += (list.empty() ? L"" : L",") + names[i];
        return L"[" + list + L"]";
    }
}

// A name that no longer exists changes nothing: settings outlive the versions that wrote them.
template <class T> void FromText(std::wstring_view text, T& value) {
    if constexpr (std::is_convertible_v<T, std::wstring>)
        value = std::wstring(text);
    else if constexpr (std::is_same_v<T, bool>)
        value = SameText(text, L"True") || (value && !SameText(text, L"False"));
    else if constexpr (std::is_enum_v<T>) {
        if (int i = IndexOfText(ValueNames<T>(), text); i >= 0) value = T(i);
    } else if constexpr (std::is_integral_v<T>)
        value = IntegerOf<T>(text);
    else if constexpr (std::is_floating_point_v<T>)
        value = T(NumberOf(text));
    else {
        value = {};
        for (auto name : SplitWords(text, L" ,[]"))
            if (int i = IndexOfText(ValueNames<typename T::TElement>(), name); i >= 0)
                value = value + typename T::TElement(i);
    }
}

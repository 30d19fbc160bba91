#pragma once
#include "rtl/Text.h"
#include <type_traits>
#include <variant>
#include <vector>

// Format(L"%0:s has %1:d items", name, count): %[index:][-][width][.precision] and one of s d x f.
// The arguments know their types, so a format from outside can only be refused, with an EError.
using TFormatArg = std::variant<int64_t, double, std::wstring>;
std::wstring FormatArgs(std::wstring_view format, const std::vector<TFormatArg>& args);

template <class... A> std::wstring Format(std::wstring_view format, const A&... args) {
    auto arg = [](const auto& a) -> TFormatArg {
        if constexpr (std::is_integral_v<std::decay_t<decltype(a)>>) return int64_t(a);
        else return a;
    };
    return FormatArgs(format, {arg(args)...});
}

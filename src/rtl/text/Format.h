#pragma once
#include "rtl/text/Text.h"
#include <array>
#include <cstdint>
#include <span>
#include <type_traits>
#include <variant>

// Format(L"%0:s has %1:d items", name, count): %[index:][-][width][.precision] and one of s d x f.
// The arguments know their types, so a format from outside can only be refused, with an EError.
struct TFormatInteger {
    int64_t Value;
    uint64_t Bits;   // for %x: those of the argument's own size
};
using TFormatArg = std::variant<TFormatInteger, double, std::wstring_view>;
std::wstring FormatArgs(std::wstring_view format, std::span<const TFormatArg> args);

template <class... A> std::wstring Format(std::wstring_view format, const A&... args) {
    auto arg = [](const auto& a) -> TFormatArg {
        using T = std::decay_t<decltype(a)>;
        if constexpr (std::is_same_v<T, bool>)
            return TFormatInteger{a, a};
        else if constexpr (std::is_integral_v<T>)
            return TFormatInteger{int64_t(a), std::make_unsigned_t<T>(a)};
        else
            return a;
    };
    return FormatArgs(format, std::array<TFormatArg, sizeof...(A)>{arg(args)...});
}

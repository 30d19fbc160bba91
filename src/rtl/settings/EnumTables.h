#pragma once
#include "rtl/settings/Enums.h"

// Tables that have an entry for each value of an enumeration say so: static_assert(HasEach<TKind>(words)). Whoever adds a
// value hears from the compiler where it is missing.

template <auto V> constexpr bool IsNamedValue() {
    const std::string_view function =
        __PRETTY_FUNCTION__;   // "... V = dmCode]", but "... V = (TMode)2]" without a name
    return function[function.rfind("= ") + 2] != '(';
}

template <class E> constexpr size_t ValueCount() {
    return []<int... I>(std::integer_sequence<int, I...>) { return (size_t(IsNamedValue<E(I)>()) + ...); }
    (std::make_integer_sequence<int, 64>());
}

template <class E, class T, size_t Size> constexpr bool HasEach(const T (&)[Size]) { return Size == ValueCount<E>(); }

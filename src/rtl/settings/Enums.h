#pragma once
#include "rtl/text/Text.h"
#include <cstdint>
#include <utility>
#include <vector>

// The names of enumerators or members, as the source spells them. The compiler lists them in the function's own
// name, "… [with auto ...V = {dmCode, dmSorted, (TMode)2}]", and the list ends before the first value without a name.
std::vector<std::wstring> NamesIn(std::string_view function);
template <auto... V> const std::vector<std::wstring>& NamesOf() {
    static const auto names = NamesIn(__PRETTY_FUNCTION__);
    return names;
}

// The names of an enumeration whose values count up from 0.
template <class E> const std::vector<std::wstring>& ValueNames() {
    static_assert(
        requires { E{0}; }, "needs an underlying type: enum TName : uint8_t");
    return []<int... I>(std::integer_sequence<int, I...>)->auto& { return NamesOf<E(I)...>(); }
    (std::make_integer_sequence<int, 64>());
}

template <class E> class TSet {
public:
    using TElement = E;
    constexpr TSet() = default;
    constexpr TSet(E element) : Bits(uint64_t(1) << int(element)) {}
    constexpr TSet(std::initializer_list<E> elements) {
        for (E e : elements)
            Bits |= TSet(e).Bits;
    }

    constexpr bool Has(E element) const { return Bits & TSet(element).Bits; }
    constexpr void Set(E element, bool value) { *this = value ? *this + element : *this - element; }
    constexpr explicit operator bool() const { return Bits; }
    constexpr bool operator==(const TSet&) const = default;
    friend constexpr TSet operator+(TSet a, TSet b) {
        a.Bits |= b.Bits;
        return a;
    }
    friend constexpr TSet operator-(TSet a, TSet b) {
        a.Bits &= ~b.Bits;
        return a;
    }
    friend constexpr TSet operator*(TSet a, TSet b) {
        a.Bits &= b.Bits;
        return a;
    }   // what both have

private:
    uint64_t Bits = 0;
};

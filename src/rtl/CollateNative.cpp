#include "rtl/Collate.h"
#include <algorithm>
#include <cwctype>

int CompareLocaleText(std::wstring_view a, std::wstring_view b) {
    size_t count = std::min(a.size(), b.size());
    for (size_t i = 0; i < count; i++)
        if (auto x = std::towlower(std::wint_t(a[i])), y = std::towlower(std::wint_t(b[i])); x != y) return x < y ? -1 : 1;
    return int(a.size() > b.size()) - int(a.size() < b.size());
}

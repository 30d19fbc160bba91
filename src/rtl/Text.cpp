#include "rtl/Text.h"

int CompareText(std::wstring_view a, std::wstring_view b) {
    for (size_t i = 0; i < a.size() && i < b.size(); i++)
        if (int order = UpperCase(a[i]) - UpperCase(b[i])) return order;
    return int(a.size()) - int(b.size());
}

std::wstring Trim(std::wstring_view s) {
    while (!s.empty() && s.front() <= ' ') s.remove_prefix(1);
    while (!s.empty() && s.back() <= ' ') s.remove_suffix(1);
    return std::wstring(s);
}

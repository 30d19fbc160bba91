#include "rtl/text/Text.h"
#include <algorithm>

int CompareText(std::wstring_view a, std::wstring_view b) {
    for (size_t i = 0; i < a.size() && i < b.size(); i++)
        if (a[i] != b[i])
            if (int order = UpperCase(a[i]) - UpperCase(b[i])) return order;
    return int(a.size()) - int(b.size());
}

size_t FindText(std::wstring_view what, std::wstring_view text, size_t from) {
    if (from > text.size()) return text.npos;
    auto same = [](wchar_t a, wchar_t b) { return UpperCase(a) == UpperCase(b); };
    auto at = std::search(text.begin() + std::ptrdiff_t(from), text.end(), what.begin(), what.end(), same);
    return at == text.end() && !what.empty() ? text.npos : size_t(at - text.begin());
}

std::wstring_view TrimRightView(std::wstring_view text) {
    while (!text.empty() && text.back() <= ' ')
        text.remove_suffix(1);
    return text;
}

std::wstring_view TrimView(std::wstring_view text) {
    text = TrimRightView(text);
    while (!text.empty() && text.front() <= ' ')
        text.remove_prefix(1);
    return text;
}

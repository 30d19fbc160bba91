#include "rtl/text/SameLines.h"

static size_t SizeOfBreak(std::wstring_view text) {
    if (text.starts_with(L"\r\n")) return 2;
    return text.starts_with(L'\r') || text.starts_with(L'\n');
}

static std::wstring_view WithoutLastBreaks(std::wstring_view text) {
    return text.substr(0, text.find_last_not_of(L"\r\n") + 1);
}

bool HasLines(std::wstring_view text, const TLines& lines) {
    text = WithoutLastBreaks(text);
    for (auto& line : lines) {
        if (!text.starts_with(line)) return false;
        text.remove_prefix(line.size());
        const size_t size = SizeOfBreak(text);
        if (!size && !text.empty()) return false;
        text.remove_prefix(size);
    }
    return text.empty();
}

// As Fowler, Noll and Vo do it
uint32_t HashOfLines(std::wstring_view text) {
    constexpr uint32_t start = 2166136261, factor = 16777619;
    uint32_t hash = start;
    wchar_t former = 0;
    for (const wchar_t letter : WithoutLastBreaks(text)) {
        const bool isSameBreak = former == L'\r' && letter == L'\n';
        former = letter;
        if (!isSameBreak) hash = (hash ^ uint32_t(letter == L'\r' ? L'\n' : letter)) * factor;
    }
    return hash;
}

#pragma once
#include "rtl/system/Errors.h"

// Only a-z and A-Z are the same letter: names in settings and sources must not depend on the locale.
inline wchar_t UpperCase(wchar_t c) { return c >= L'a' && c <= L'z' ? wchar_t(c - 32) : c; }
inline wchar_t LowerCase(wchar_t c) { return c >= L'A' && c <= L'Z' ? wchar_t(c + 32) : c; }
int CompareText(std::wstring_view a, std::wstring_view b);
inline bool SameText(std::wstring_view a, std::wstring_view b) {
    return a.size() == b.size() && CompareText(a, b) == 0;
}
inline bool SameString(std::wstring_view a, std::wstring_view b, bool caseSensitive) {
    return caseSensitive ? a == b : SameText(a, b);
}
struct TNoCase {
    bool operator()(std::wstring_view a, std::wstring_view b) const { return CompareText(a, b) < 0; }
};

inline bool StartsText(std::wstring_view prefix, std::wstring_view text) {
    return SameText(prefix, text.substr(0, prefix.size()));
}
inline bool StartsWith(std::wstring_view prefix, std::wstring_view text, bool caseSensitive) {
    return caseSensitive ? text.starts_with(prefix) : StartsText(prefix, text);
}
size_t FindText(std::wstring_view what, std::wstring_view text, size_t from = 0);   // npos: not there

// White space is every code up to that of the blank.
std::wstring_view TrimView(std::wstring_view text);
std::wstring_view TrimRightView(std::wstring_view text);
inline std::wstring Trim(std::wstring_view text) { return std::wstring(TrimView(text)); }
inline std::wstring TrimRight(std::wstring_view text) { return std::wstring(TrimRightView(text)); }
inline bool IsBlank(std::wstring_view text) { return TrimView(text).empty(); }

#pragma once
#include "rtl/text/Text.h"

// Upper and lower case of the Latin, Greek, Cyrillic and Armenian letters, the same on every machine: for words, texts and
// file names of the user. Names in code and settings use Text.h.
wchar_t UpperLetter(wchar_t);
wchar_t LowerLetter(wchar_t);
std::wstring LowerLetters(std::wstring text);
int CompareLetters(std::wstring_view a, std::wstring_view b);
inline bool SameLetters(std::wstring_view a, std::wstring_view b) {
    return a.size() == b.size() && CompareLetters(a, b) == 0;
}

#pragma once
#include <array>
#include <cstdint>

// chBlank: white space in code; Trim and IsBlank in Text.h know only the codes up to that of the blank.
// chStop: line breaks and zeros, where a loop over any other characters must look closer.
enum TCharClass : uint8_t { chBlank = 1, chStop = 2, chLetter = 4, chDigit = 8, chHex = 16 };

extern const std::array<uint8_t, 0x10000> CharClasses;
inline bool IsA(wchar_t c, int classes) { return CharClasses[uint16_t(c)] & classes; }

// What identifiers consist of, whatever the locale: letters, marks and digits of all scripts, and "_".
inline bool IsIdentStart(wchar_t c) { return IsA(c, chLetter); }
inline bool IsIdentChar(wchar_t c) { return IsA(c, chLetter | chDigit); }

// The value of a digit, where A is 10 and F is 15; 16: it is none.
inline int DigitValue(wchar_t c) {
    if (!IsA(c, chHex)) return 16;
    return c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10;
}

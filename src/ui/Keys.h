#pragma once
#include <string>
#include <string_view>

// Keys are Windows' virtual key codes, on every platform, plus what is held down.
using TKey = int;
enum : TKey {
    kBack = 8,
    kTab,
    kEnter = 13,
    kEscape = 27,
    kSpace = 32,
    kPageUp,
    kPageDown,
    kEnd,
    kHome,
    kLeft,
    kUp,
    kRight,
    kDown,
    kInsert = 45,
    kDelete,
    kMultiply = 106,
    kAdd,
    kSubtract = 109,
    kF1 = 112,
    kF2,
    kF3,
    kF4,
    kF5,
    kF6,
    kF7,
    kF8,
    kF9,
    kF10,
    kF11,
    kF12,
    kPlus = 187,
    kComma,
    kMinus,
    kPeriod,
    kSlash,
    kShift = 0x2000,
    kCtrl = 0x4000,
    kAlt = 0x8000   // stored shortcuts are these numbers
};

std::wstring KeyText(TKey);           // "Ctrl+F2"; empty: no key, or one that is only held, as Shift
TKey KeyOf(std::wstring_view text);   // and back; 0: no key

std::wstring ShortCutToStoredText(TKey);             // "#16467;Ctrl+S", as settings keep it
TKey StoredTextToShortCut(std::wstring_view text);   // its number counts; older settings have the text alone

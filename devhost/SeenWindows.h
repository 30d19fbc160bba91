#pragma once
#include "rtl/text/Strings.h"
#include <windows.h>

// Windows as somebody sees them who sits before them.
std::wstring Plain(std::wstring caption);   // without the mark of its mnemonic
std::wstring ClassOf(HWND window);
std::wstring NameOf(HWND window);           // what a user would call it
std::vector<HWND> WindowsIn(HWND parent);   // those that can be seen, in their order
std::vector<HWND> UsableWindowsIn(HWND parent);
TLines Described(HWND window);   // how a control reads in a transcript; labels are told with what they stand before

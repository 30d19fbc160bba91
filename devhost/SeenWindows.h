#pragma once
#include "ui/win/Window.h"

// Windows as somebody sees them who sits before them.
std::wstring ClassOf(HWND window);
std::wstring NameOf(HWND window);           // what a user would call it
std::vector<HWND> WindowsIn(HWND parent);   // those that can be seen, in their order
std::vector<HWND> UsableWindowsIn(HWND parent);
struct TSeenPlace {
    HWND Window;
    POINT Place;   // on the screen
};
TLines Described(HWND window);   // how a control reads in a transcript; labels are told with what they stand before

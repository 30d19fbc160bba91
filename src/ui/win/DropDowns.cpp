// Closes the open drop-down form when the user turns to something else.
#include "ui/win/Window.h"

// There is one at a time, and the control that it belongs to.
static HWND Popup, Companion;
static WPARAM Shows;   // how often one was shown

void WatchDropDown(HWND popup, HWND companion) {
    if (auto* former = TNative::Of(Popup); former && Popup != popup) former->Control.Form().Hide();
    Popup = popup;
    Companion = companion;
    Shows++;
}

static bool IsElsewhere(HWND window) {
    for (; window; window = GetAncestor(window, GA_PARENT))
        if (window == Popup || window == Companion) return false;
    return true;
}

void NoticeInput(const MSG& input) {
    bool isKey = input.message == WM_KEYDOWN || input.message == WM_SYSKEYDOWN;
    bool isClick = (input.message > WM_MOUSEMOVE && input.message <= WM_MOUSELAST) ||
                   (input.message > WM_NCMOUSEMOVE && input.message <= WM_NCXBUTTONDBLCLK);
    if (!(isKey || isClick) || !TNative::Of(Popup) || !IsWindowVisible(Popup) || !IsElsewhere(input.hwnd)) return;
    if (InMenu()) return;   // it may be the popup's own
    PostMessageW(Popup, InputElsewhere, Shows, 0);
}

// The command of that key may have shown it again in the meantime.
bool StaysOpen(WPARAM shows) { return shows != Shows; }

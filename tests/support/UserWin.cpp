/*
 * Plays the user with real window messages. They are posted to the control's window, or to the one
 * with the focus, and HandleMessages then works the queue off before the call returns. Keys held
 * meanwhile are set in the thread's keyboard state by THeld, which has to live until the messages
 * are handled.
 */
#include "support/OwnDesktop.h"
#include "support/User.h"
#include "ui/win/Window.h"
#include <gtest/gtest.h>

// The comma operator makes both calls while statics are initialized, so the desktop is taken
// before windows are in use.
static const bool Windows = (TakeOwnDesktop(), UseWindows(), true);

static void HandleMessages() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

// The keyboard as it is while these keys are held.
class THeld {
public:
    explicit THeld(TKey key) {
        BYTE held[256] = {};
        GetKeyboardState(Before);
        // The high bit of an entry says that the key is down; all other keys count as up.
        for (auto [flag, code] : {std::pair{kShift, VK_SHIFT}, {kCtrl, VK_CONTROL}, {kAlt, VK_MENU}})
            if (key & flag) held[code] = 0x80;
        SetKeyboardState(held);
    }
    ~THeld() { SetKeyboardState(Before); }

private:
    BYTE Before[256] = {};
};

// Presses the mouse on the control; says whether a user could.
static void Press(TControl& control) {
    HWND window = HandleOf(control);
    ASSERT_TRUE(IsWindowVisible(window) && IsWindowEnabled(window)) << Utf8(*control.Text);
    // Both are queued before either is handled, so a message loop started by the press still finds
    // the release.
    PostMessageW(window, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(5, 5));
    PostMessageW(window, WM_LBUTTONUP, 0, MAKELPARAM(5, 5));
    HandleMessages();
}

void TUser::Click(TControl& control) { Press(control); }

static HWND EditOf(TTextControl& edit) {
    // A combo box that can be typed in has its edit as a child window, and that one takes the
    // characters.
    HWND inside = GetWindow(HandleOf(edit), GW_CHILD);
    return dynamic_cast<TComboBox*>(&edit) && inside ? inside : HandleOf(edit);
}

void TUser::Type(TTextControl& edit, const std::wstring& text) {
    SetFocus(EditOf(edit));
    SendMessageW(EditOf(edit), EM_SETSEL, 0, -1);
    // Deletes the selection; being queued first, it comes before the characters of TypeOn.
    PostMessageW(EditOf(edit), WM_CHAR, VK_BACK, 0);
    TypeOn(edit, text);
}

void TUser::TypeOn(TTextControl& edit, const std::wstring& text) {
    for (wchar_t c : text)
        if (c != '\n') PostMessageW(EditOf(edit), WM_CHAR, c, 0);   // Enter types '\r'
    HandleMessages();
}

// Opens the list and moves in it.
void TUser::Select(TComboBox& combo, int index) {
    SetFocus(HandleOf(combo));
    Key(combo.Form(), kDown);
    // One key for each step: from item 3 to item 1 it is twice kUp.
    for (int i = combo.ItemIndex; i != index; i += i < index ? 1 : -1)
        Key(combo.Form(), i < index ? kDown : kUp);
    Key(combo.Form(), kEnter);
}

void TUser::TypeAhead(TRowView& view, const std::wstring& text) {
    for (wchar_t c : text)
        PostMessageW(HandleOf(view), WM_CHAR, c, 0);
    HandleMessages();
}

void TUser::Drag(TPaintedControl& control, TPoint from, TPoint to, TKey held) {
    HWND window = HandleOf(control);
    ASSERT_TRUE(IsWindowVisible(window) && IsWindowEnabled(window));
    THeld keyboard(held);
    WPARAM keys = (held & kShift ? MK_SHIFT : 0) | (held & kCtrl ? MK_CONTROL : 0);
    PostMessageW(window, WM_LBUTTONDOWN, keys | MK_LBUTTON, MAKELPARAM(from.X, from.Y));
    // Taken off the Desktop, so that the choice serves one click only.
    if (auto* action = std::exchange(Desktop->Chosen, nullptr)) {   // the menu reads them
        PostMessageW(window, WM_KEYDOWN, VK_DOWN, 0);
        PostMessageW(window, WM_KEYDOWN, MnemonicIn(action->Text), 0);
    } else {
        PostMessageW(window, WM_MOUSEMOVE, keys | MK_LBUTTON, MAKELPARAM(to.X, to.Y));
        PostMessageW(window, WM_LBUTTONUP, keys, MAKELPARAM(to.X, to.Y));
    }
    HandleMessages();
}

void TUser::Key(TForm&, TKey key) {
    THeld held(key);
    // Bit 29 tells that Alt is down, as a system key message has to.
    PostMessageW(GetFocus(), key & kAlt ? WM_SYSKEYDOWN : WM_KEYDOWN, WPARAM(key & 0xFFF), key & kAlt ? 1 << 29 : 0);
    HandleMessages();
}

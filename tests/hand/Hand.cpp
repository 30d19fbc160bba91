#include "Hand.h"

// Nobody is faster, and programs count on that.
static void Send(INPUT input) {
    SendInput(1, &input, sizeof input);
    Sleep(30);
}

static void Mouse(DWORD flags, LONG x = 0, LONG y = 0) {
    INPUT input{.type = INPUT_MOUSE};
    input.mi = {.dx = x, .dy = y, .dwFlags = flags};
    Send(input);
}

static void Turn(WORD key, bool down) {
    INPUT input{.type = INPUT_KEYBOARD};
    input.ki = {.wVk = key,
                .wScan = WORD(MapVirtualKeyW(key, MAPVK_VK_TO_VSC)),
                .dwFlags = down ? 0u : KEYEVENTF_KEYUP};
    Send(input);
}

void Hand::Move(POINT to) {
    const int whole = 65536, width = GetSystemMetrics(SM_CXSCREEN), height = GetSystemMetrics(SM_CYSCREEN);
    for (int away : {2, 0})   // it comes from somewhere
        Mouse(MOUSEEVENTF_MOVE | MOUSEEVENTF_ABSOLUTE, ((to.x - away) * whole + width - 1) / width,
              (to.y * whole + height - 1) / height);
}

void Hand::Press() { Mouse(MOUSEEVENTF_LEFTDOWN); }
void Hand::Release() { Mouse(MOUSEEVENTF_LEFTUP); }

void Hand::Click(POINT at) {
    Move(at);
    Press();
    Release();
}

void Hand::DoubleClick(POINT at) {
    Click(at);
    Click(at);
}

void Hand::Drag(POINT from, POINT to) {
    Move(from);
    Press();
    const int steps = 10;
    for (int i = 1; i <= steps; i++) {
        Move({from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps});
    }
    Hesitate();
    Release();
}

void Hand::Hesitate() { Sleep(800); }

void Hand::Key(TKey key) {
    static constexpr std::pair<TKey, WORD> modifiers[] = {{kCtrl, VK_CONTROL}, {kShift, VK_SHIFT}, {kAlt, VK_MENU}};
    for (auto [flag, code] : modifiers)
        if (key & flag) Turn(code, true);
    Turn(WORD(key & 0xFF), true);
    Turn(WORD(key & 0xFF), false);
    for (auto [flag, code] : modifiers)
        if (key & flag) Turn(code, false);
}

void Hand::Type(std::wstring_view text) {
    for (wchar_t c : text) {
        const int key = VkKeyScanW(c), shift = 0x100;
        Key((key & 0xFF) | (key & shift ? kShift : 0));
    }
}

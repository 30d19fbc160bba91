// A foreign program: no manifest, no knowledge of our code, a message loop and accelerators of its own.
#include "support/OwnDesktop.h"
#include <gtest/gtest.h>

static int HostCommands = 0;
static HACCEL Accelerators = [] {
    ACCEL f2{FVIRTKEY, VK_F2, 1};
    return CreateAcceleratorTableW(&f2, 1);
}();

static LRESULT CALLBACK HostProc(HWND window, UINT message, WPARAM w, LPARAM l) {
    if (message == WM_COMMAND && LOWORD(w) == 1) HostCommands++;
    return DefWindowProcW(window, message, w, l);
}

static void Loop(HWND host) {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        if (!TranslateAcceleratorW(host, Accelerators, &message)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
}

static std::wstring Focused() {
    wchar_t name[99] = L"";
    GetClassNameW(GetFocus(), name, 99);
    return name;
}

static void CALLBACK CancelDialog(HWND, UINT, UINT_PTR timer, DWORD) {
    KillTimer(nullptr, timer);
    EXPECT_EQ(Focused(), L"Edit");
    PostMessageW(GetFocus(), WM_KEYDOWN, VK_ESCAPE, 0);
}

TEST(ForeignHost, KeepsItsKeysAndLeavesOursToThePane) {
    TakeOwnDesktop();
    WNDCLASSW c{.lpfnWndProc = HostProc, .lpszClassName = L"host"};
    RegisterClassW(&c);
    HWND host = CreateWindowW(L"host", L"Host", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 400, 300, nullptr, nullptr,
                              nullptr, nullptr);
    SetActiveWindow(host);

    HMODULE dll = LoadLibraryW(L"pane.dll");
    auto open = reinterpret_cast<HWND (*)(HWND)>((void*)GetProcAddress(dll, "OpenPane"));
    auto close = reinterpret_cast<void (*)()>((void*)GetProcAddress(dll, "ClosePane"));
    HWND pane = open(host);
    auto key = [&](WPARAM code) {
        PostMessageW(GetFocus(), WM_KEYDOWN, code, 0);
        Loop(host);
    };

    key(VK_F2);
    EXPECT_EQ(HostCommands, 1);   // the host has the focus
    SetFocus(pane);
    EXPECT_EQ(Focused(), L"Edit");
    HWND filter = GetFocus();
    auto text = [&] {
        wchar_t t[99];
        GetWindowTextW(filter, t, 99);
        return std::wstring(t);
    };
    key(VK_F2);
    EXPECT_EQ(HostCommands, 1);   // ours now
    EXPECT_EQ(text(), L"renamed");
    key(VK_TAB);
    EXPECT_EQ(Focused(), L"ui.form");
    key(VK_TAB);
    EXPECT_EQ(Focused(), L"Button");

    // Enter opens a modal dialog out of the key hook; keys have to work in there, too.
    SetTimer(nullptr, 0, 100, CancelDialog);
    key(VK_RETURN);
    EXPECT_EQ(text(), L"cancelled");
    EXPECT_EQ(Focused(), L"Button");   // the focus is back
    EXPECT_TRUE(IsWindowEnabled(host));

    // Our controls are themed although the host's are not.
    auto module = [](HWND window) {
        wchar_t path[MAX_PATH] = L"";
        GetModuleFileNameW(reinterpret_cast<HMODULE>(GetClassLongPtrW(window, GCLP_HMODULE)), path, MAX_PATH);
        return std::wstring(path);
    };
    HWND plain = CreateWindowW(L"BUTTON", L"", WS_CHILD, 0, 0, 9, 9, host, nullptr, nullptr, nullptr);
    EXPECT_NE(module(GetFocus()), module(plain));

    close();
    FreeLibrary(dll);
    SetFocus(host);
    key(VK_F2);
    EXPECT_EQ(HostCommands, 2);
}

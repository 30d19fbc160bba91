#include "com/MainThreadWindow.h"
#include "ui/Desktop.h"

static LRESULT CALLBACK Proc(HWND window, UINT message, WPARAM w, LPARAM l) {
    if (message != WM_APP) return DefWindowProcW(window, message, w, l);
    Guard([] { MainThread().Run(); });
    return 0;
}

TMainThreadWindow::TMainThreadWindow()
    : Window(CreateWindowExW(0, L"STATIC", L"", 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr, nullptr, nullptr)) {
    SetWindowLongPtrW(Window, GWLP_WNDPROC, LONG_PTR(Proc));
    Wake();   // for what was left before there was a window
}

TMainThreadWindow::~TMainThreadWindow() { DestroyWindow(Window); }

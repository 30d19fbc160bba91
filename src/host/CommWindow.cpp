#include "host/CommWindow.h"
#include "host/VSClient.h"

TLWQStub::TLWQStub()
    : Window(CreateWindowExW(0, L"STATIC", L"LWQ_COMM_ENDPOINT", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr,
                             nullptr)) {
    Timer.SetInterval(100);
    SetWindowLongPtrW(Window, GWLP_USERDATA, LONG_PTR(this));
    SetWindowLongPtrW(Window, GWLP_WNDPROC, LONG_PTR(Proc));
}

LRESULT CALLBACK TLWQStub::Proc(HWND window, UINT message, WPARAM w, LPARAM l) {
    auto& stub = *reinterpret_cast<TLWQStub*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    if (message != WM_SETTEXT || !l || !stub.EndPoint.Receive(reinterpret_cast<const wchar_t*>(l)))
        return DefWindowProcW(window, message, w, l);
    stub.Timer.SetEnabled(true);
    return 1;
}

// One at a time: the user may want to do something in between.
void TLWQStub::HandleRequest() {
    if (IsHostBlocked()) return;
    Guard([this] { EndPoint.HandleNext(); });
    if (!EndPoint.IsWaiting()) Timer.SetEnabled(false);
}

#include "host/CommWindow.h"
#include "host/VSClient.h"
#include "host/VSExpert.h"

TLWQStub::TLWQStub()
    : Window(CreateWindowExW(0, L"STATIC", L"LWQ_COMM_ENDPOINT", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr,
                             nullptr)) {
    Timer.SetInterval(100);
    SetWindowLongPtrW(Window, GWLP_USERDATA, LONG_PTR(this));
    SetWindowLongPtrW(Window, GWLP_WNDPROC, LONG_PTR(Proc));
}

static void SessionEnds() {
    Guard([] { TVSIDEExpert::Get()->Product.SessionEnds(); });
    Guard(SaveIndexerSettings);
}

LRESULT CALLBACK TLWQStub::Proc(HWND window, UINT message, WPARAM w, LPARAM l) {
    auto& stub = *reinterpret_cast<TLWQStub*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    if (message == WM_ENDSESSION && w) SessionEnds();
    if (message != WM_SETTEXT) return DefWindowProcW(window, message, w, l);
    if (l && stub.EndPoint.Receive(reinterpret_cast<const wchar_t*>(l))) stub.Timer.SetEnabled(true);
    return 1;   // no text becomes the title: by that others find us
}

// One at a time: the user may want to do something in between.
void TLWQStub::HandleRequest() {
    if (IsHostBlocked()) return;
    const TProductUse use;   // the host may let go of its controls while it opens the file
    Guard([this] { EndPoint.HandleNext(); });
    if (!EndPoint.IsWaiting()) Timer.SetEnabled(false);
}

#pragma once
#include "session/CommEndPoint.h"
#include "shared/Timers.h"
#include <windows.h>

// The hidden window that other programs find by its title and send their requests to, as its new text. They are released at
// once; the request is carried out later, and not while a dialog is open. It also hears when the user's session ends.
class TLWQStub {
public:
    TLWQStub();
    ~TLWQStub() { DestroyWindow(Window); }
    TLWQStub(const TLWQStub&) = delete;

private:
    static LRESULT CALLBACK Proc(HWND, UINT, WPARAM, LPARAM);
    void HandleRequest();

    TLWQCommEndPoint EndPoint;
    TIntervalTimer Timer{[this] { HandleRequest(); }};   // runs while requests wait
    const HWND Window;
};

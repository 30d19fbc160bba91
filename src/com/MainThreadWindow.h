#pragma once
#include "rtl/system/Services.h"
#include <windows.h>

// The main thread's queue in a host whose message loop is not ours: whatever loop runs there, it hands messages to this
// window, and so does what is waiting. Made on the main thread.
class TMainThreadWindow : public TMainThread {
public:
    TMainThreadWindow();
    ~TMainThreadWindow();
    void Wake() override { PostMessageW(Window, WM_APP, 0, 0); }
    bool MouseIsCaptured() override { return GetCapture(); }

private:
    const HWND Window;
};

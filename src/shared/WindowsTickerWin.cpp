#include "rtl/system/Services.h"
#include "shared/WindowsTicker.h"
#include <windows.h>

static void CALLBACK Tick(HWND, UINT, UINT_PTR, DWORD) {
    Guard([] { TimerPool().Tick(); });
}

void TWindowsTicker::SetEnabled(bool enabled) {
    if (Timer) KillTimer(nullptr, std::exchange(Timer, 0));
    if (enabled) Timer = SetTimer(nullptr, 0, UINT(TTimerPool::TickInterval.count()), Tick);
}

/*
 * Runs a zero-interval timer from a plain Win32 message loop, which ends once the callback has
 * counted two ticks.
 */
#include "shared/WindowsTicker.h"
#include <windows.h>
#include <gtest/gtest.h>

TEST(WindowsTicker, TicksInAnyMessageLoop) {
    TWindowsTicker ticker;
    int fired = 0;
    TIntervalTimer timer([&] { fired++; });
    timer.SetInterval(0);
    timer.SetEnabled(true);
    MSG message;
    while (fired < 2 && GetMessageW(&message, nullptr, 0, 0))
        DispatchMessageW(&message);
}

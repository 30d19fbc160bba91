#include "shared/WindowsTicker.h"
#include <gtest/gtest.h>
#include <windows.h>

TEST(WindowsTicker, TicksInAnyMessageLoop) {
    TWindowsTicker ticker;
    int fired = 0;
    TIntervalTimer timer([&] { fired++; });
    timer.SetInterval(0);
    timer.SetEnabled(true);
    MSG message;
    while (fired < 2 && GetMessageW(&message, nullptr, 0, 0)) DispatchMessageW(&message);
}

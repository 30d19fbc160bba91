#include "ui/win/Window.h"
#include <gtest/gtest.h>
#include <thread>

TEST(Modal, EndsWhenAnotherThreadClosesTheWindow) {
    TForm form(L"Form");
    std::thread other;
    Desktop->User = [&](TForm&) {
        other = std::thread([window = HandleOf(form)] {
            Sleep(50);   // the loop waits in GetMessage by now
            SendMessageW(window, WM_CLOSE, 0, 0);
        });
    };
    EXPECT_EQ(form.ShowModal(), mrCancel);
    other.join();
    Desktop->User = {};
}

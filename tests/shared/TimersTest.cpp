/*
 * Drives the timers by hand, with a clock and a ticker that stand in for the real ones. The timers
 * share one pool, which switches the ticker on while a timer is enabled and off when none is left.
 * Wait moves the clock before each Tick, as the pool compares times.
 */
#include "shared/Timers.h"
#include <gtest/gtest.h>
#include <memory>

struct Timers : testing::Test {
    struct : TClock {
        std::chrono::milliseconds Time{0};
        std::chrono::milliseconds Ticks() override { return Time; }
    } Clock;
    struct : TTicker {
        bool On = false;
        void SetEnabled(bool on) override { On = on; }
    } Ticker;

    void Wait(int milliseconds) {
        // Ends early once the pool has switched the ticker off, as nothing could fire any more.
        for (; milliseconds > 0 && Ticker.On; milliseconds -= 100) {
            Clock.Time += TTimerPool::TickInterval;
            TimerPool().Tick();
        }
    }
    int Fired = 0;
    std::function<void()> Count = [this] { Fired++; };
};

TEST_F(Timers, RepeatUntilDisabled) {
    TIntervalTimer timer(Count);
    timer.SetInterval(200);
    EXPECT_FALSE(Ticker.On);
    timer.SetEnabled(true);
    Wait(200);
    // A timer does not fire in the tick in which its interval is just reached: none after 200 ms,
    // two after 600.
    EXPECT_EQ(Fired, 0);
    Wait(400);
    EXPECT_EQ(Fired, 2);
    timer.SetInterval(1000);   // starts anew
    Wait(1000);
    EXPECT_EQ(Fired, 2);
    timer.SetEnabled(false);
    EXPECT_FALSE(Ticker.On);
}

TEST_F(Timers, OneShotWaitsForTheLastOfManyEvents) {
    TOneShotTimer timer(Count);
    timer.SetInterval(300);
    for (int i = 0; i < 10; i++) {
        // Each call starts the 300 ms again, so pauses of 200 never let it fire.
        timer.SetEnabled(true);
        Wait(200);
    }
    EXPECT_EQ(Fired, 0);
    Wait(5000);
    EXPECT_EQ(Fired, 1);
    EXPECT_FALSE(Ticker.On);

    // Now enabling it again after it has fired does nothing until it has been disabled once.
    timer.Retriggerable = false;
    timer.SetEnabled(true);
    Wait(1000);
    EXPECT_EQ(Fired, 1);
    timer.SetEnabled(false);
    timer.SetEnabled(true);
    Wait(1000);
    EXPECT_EQ(Fired, 2);
}

TEST_F(Timers, EventsMayMakeAndDestroyTimers) {
    auto other = std::make_unique<TIntervalTimer>(Count);
    std::unique_ptr<TOneShotTimer> self;
    self = std::make_unique<TOneShotTimer>([&] {
        auto kept = this;   // still there after the next line
        // Destroys the timer whose event is running. The pool must cope with that and must not
        // call the other timer either, which would make 11.
        self.reset();
        other.reset();
        kept->Fired += 10;
    });
    self->SetInterval(0);
    other->SetInterval(0);
    self->SetEnabled(true);
    other->SetEnabled(true);
    Wait(500);
    EXPECT_EQ(Fired, 10);
}

#pragma once
#include "rtl/system/Services.h"
#include <vector>

class TTimerPoolComponent;

// Runs all timers of the product from one timer of the system, on the main thread.
class TTimerPool {
public:
    static constexpr std::chrono::milliseconds TickInterval{100};

    void Tick();   // fires what is due, the oldest first

private:
    friend TTimerPoolComponent;
    std::vector<TTimerPoolComponent*> Running;
};
TTimerPool& TimerPool();

// Calls the pool every TickInterval while it is on; there are no ticks without a message loop.
struct TTicker : TService<TTicker> {
    virtual ~TTicker() = default;
    virtual void SetEnabled(bool) {}
};

// A timer; see the two kinds below. It may be changed or destroyed by its own event.
class TTimerPoolComponent {
public:
    explicit TTimerPoolComponent(std::function<void()> onTimer = {}) : OnTimer(std::move(onTimer)) {}
    virtual ~TTimerPoolComponent() { Stop(); }
    TTimerPoolComponent(const TTimerPoolComponent&) = delete;

    std::function<void()> OnTimer;

    bool Enabled() const { return IsEnabled; }
    virtual void SetEnabled(bool);   // true starts the countdown anew
    int Interval() const { return int(Period.count()); }
    void SetInterval(int milliseconds);   // while it is enabled, this too starts it anew

private:
    friend TTimerPool;
    void Start();
    void Stop();
    bool IsDue() const;
    virtual bool Repeats() const = 0;

    TTimerPool& Pool = TimerPool();
    std::chrono::milliseconds Period{1000}, Started{};
    bool IsEnabled = false;
};

class TIntervalTimer : public TTimerPoolComponent {
public:
    using TTimerPoolComponent::TTimerPoolComponent;

private:
    bool Repeats() const override { return true; }
};

// Fires once, and stays enabled after that. Enabled again and again, it fires when that has ended: so a burst of events
// leads to one piece of work.
class TOneShotTimer : public TTimerPoolComponent {
public:
    using TTimerPoolComponent::TTimerPoolComponent;
    bool Retriggerable = true;   // else it must be disabled before it runs again

    void SetEnabled(bool) override;

private:
    bool Repeats() const override { return false; }
};

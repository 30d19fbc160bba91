#include "shared/Timers.h"
#include <algorithm>

TTimerPool& TimerPool() {
    static TTimerPool pool;
    return pool;
}

void TTimerPool::Tick() {
    for (auto* timer : std::vector(Running)) {
        bool gone = std::find(Running.begin(), Running.end(), timer) == Running.end();
        if (gone || !timer->IsDue()) continue;
        if (timer->Repeats())
            timer->Started = Clock().Ticks();
        else
            timer->Stop();
        if (auto event = timer->OnTimer) event();   // a copy: the event may destroy its timer
    }
}

void TTimerPoolComponent::SetEnabled(bool enabled) {
    IsEnabled = enabled;
    Stop();
    if (enabled) Start();
}

void TTimerPoolComponent::SetInterval(int milliseconds) {
    Period = std::chrono::milliseconds(milliseconds);
    if (!IsEnabled) return;
    Stop();
    Start();
}

void TTimerPoolComponent::Start() {
    Started = Clock().Ticks();
    Pool.Running.push_back(this);
    if (Pool.Running.size() == 1) TTicker::Get().SetEnabled(true);
}

void TTimerPoolComponent::Stop() {
    bool ran = std::erase(Pool.Running, this);
    if (ran && Pool.Running.empty()) TTicker::Get().SetEnabled(false);
}

bool TTimerPoolComponent::IsDue() const { return Clock().Ticks() - Started > Period; }

void TOneShotTimer::SetEnabled(bool enabled) {
    if (!enabled || !Enabled() || Retriggerable) TTimerPoolComponent::SetEnabled(enabled);
}

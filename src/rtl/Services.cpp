#include "rtl/Services.h"

void TMainThread::Post(std::function<void()> work) {
    {
        std::lock_guard lock(Lock);
        Waiting.push_back(std::move(work));
    }
    Wake();
}

void TMainThread::Run() {
    std::unique_lock lock(Lock);
    for (size_t count = Waiting.size(); count-- && !Waiting.empty();) {   // what the work itself posts waits for the next call
        auto work = std::move(Waiting.front());
        Waiting.pop_front();
        lock.unlock();
        work();
        lock.lock();
    }
}

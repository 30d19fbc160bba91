#pragma once
#include <chrono>
#include <new>
#include <thread>

// What leaves a thread ends the host, and with it all source that isn't saved. So the work of each thread stands in one of
// these.
template <class F> void Shielded(F work) noexcept {
    try {
        work();
    } catch (...) {}
}

// The last that a thread does: the main thread waits to hear of its end. While there is no memory for that, it waits, too.
template <class F> void TellSurely(F tell) noexcept {
    while (true) {
        try {
            return tell();
        } catch (const std::bad_alloc&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        } catch (...) {
            return;
        }
    }
}

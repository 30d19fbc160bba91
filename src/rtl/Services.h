#pragma once
#include "rtl/Text.h"
#include <chrono>
#include <deque>
#include <functional>
#include <mutex>

// A service is the T made last. A test makes its own, and the former one is back when that ends.
template <class T> class TService {
public:
    TService() : Former(Current) { Current = this; }
    ~TService() { Current = Former; }
    TService(const TService&) = delete;
    static T& Get() {
        if (!Current) static T plain;       // code may run without any
        return static_cast<T&>(*Current);   // here, not in the constructor: there it is no T yet
    }

private:
    TService* Former;
    inline static TService* Current = nullptr;
};

// What the user is told and asked.
enum class TAnswer { Yes, No, Cancel };
struct TPrompts : TService<TPrompts> {
    virtual ~TPrompts() = default;
    virtual void ShowError(const std::wstring&) {}
    virtual TAnswer Ask(const std::wstring&) { return TAnswer::Cancel; }
};
inline TPrompts& Prompts() { return TPrompts::Get(); }

struct TClock : TService<TClock> {
    using TTime = std::chrono::system_clock::time_point;
    virtual ~TClock() = default;
    virtual TTime Now() { return std::chrono::system_clock::now(); }
};
inline TClock& Clock() { return TClock::Get(); }

// Work that other threads leave for the main thread.
struct TMainThread : TService<TMainThread> {
    virtual ~TMainThread() = default;
    void Post(std::function<void()> work);
    void Run();              // does what is waiting; called by the message loop, or by a test
    virtual void Wake() {}   // makes the message loop call Run

private:
    std::mutex Lock;
    std::deque<std::function<void()>> Waiting;
};
inline TMainThread& MainThread() { return TMainThread::Get(); }

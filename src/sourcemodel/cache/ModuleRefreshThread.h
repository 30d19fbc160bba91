#pragma once
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <atomic>
#include <condition_variable>
#include <thread>

// By this a changed file is known. A missing one is -1 old, and a text in the host's editor 0.
struct TFileAge {
    int64_t Time = -1, Size = 0;
    bool operator==(const TFileAge&) const = default;
};
TFileAge AgeOfFile(const std::wstring& fileName);
inline constexpr TFileAge AgeInHost{0, 0};

// One parse of a module, on any thread.
class TParse {
public:
    explicit TParse(std::wstring fileName) : FileName(std::move(fileName)) {}
    void Run(const std::stop_token& = {});

    std::optional<std::wstring> Text;      // the host's; without it that of the file is read
    TFileAge FileAge;                      // of the text
    std::atomic<bool> Abandoned = false;   // set by the main thread: nobody wants the result any more

    std::unique_ptr<TModuleExplorer> Explorer;   // with the result; null: abandoned, or it failed
    uint32_t LinesHash = 0;                      // of the text that it was parsed from
    std::wstring Error;                          // why it failed

private:
    void ReadFile();

    const std::wstring FileName;
    std::wstring ReadError;
};

// Parses modules that it is given one after the other. When it ends it is waited for, which takes no more than moments:
// so not while the loader's lock is held, and not at all when the process ends.
class TModuleRefreshThread {
public:
    ~TModuleRefreshThread();
    void Start(std::shared_ptr<TParse> parse, std::function<void()> done);   // done runs on the main thread

private:
    void Execute(const std::stop_token&);

    std::mutex Lock;
    std::condition_variable WakeEvent;
    std::shared_ptr<TParse> Next;
    std::function<void()> Done;
    std::jthread Thread{[this](std::stop_token stop) { Execute(stop); }};   // the last member: it uses the others
};

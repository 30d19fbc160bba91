#include "rtl/system/Services.h"

std::chrono::milliseconds TClock::Ticks() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch());
}

std::optional<TClock::TTime> TFileTimes::Created(const TPath& path) {
    auto times = TimesOf(path);
    return times ? std::optional(times->Created) : std::nullopt;
}

std::optional<TClock::TTime> TFileTimes::Modified(const TPath& path) {
    auto times = TimesOf(path);
    return times ? std::optional(times->Modified) : std::nullopt;
}

bool TFileTimes::SetCreated(const TPath& path, TTime time) { return SetCreationTime(path, time); }

void TClipboard::SetText(const std::wstring& text, const TFormats& others) {
    Kept = text;
    KeptData = others;
}

std::optional<std::string> TClipboard::Data(const std::wstring& format) {
    auto found = KeptData.find(format);
    return found == KeptData.end() ? std::nullopt : std::optional(found->second);
}

static std::wstring Plain(const wchar_t* name) { return (std::filesystem::temp_directory_path() / name).wstring(); }
std::wstring TFolders::AppData() { return Plain(L"AppData"); }
std::wstring TFolders::LocalAppData() { return Plain(L"LocalAppData"); }
std::wstring TFolders::ThisModule() { return Plain(L"LWQVSHost.dll"); }

void TWorkQueue::Post(std::function<void()> work) {
    {
        std::lock_guard lock(Lock);
        Waiting.push_back(std::move(work));
    }
    Wake();
}

// What the work itself posts waits for the next call.
void TWorkQueue::Run() {
    std::unique_lock lock(Lock);
    for (size_t count = Waiting.size(); count > 0 && !Waiting.empty(); count--) {
        auto work = std::move(Waiting.front());
        Waiting.pop_front();
        lock.unlock();
        work();
        // It goes without the lock: it may be the last one to hold the product, whose end waits for others who post.
        work = nullptr;
        lock.lock();
    }
}

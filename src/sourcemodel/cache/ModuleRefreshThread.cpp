#include "sourcemodel/cache/ModuleRefreshThread.h"
#include "rtl/system/Threads.h"
#include "rtl/text/SameLines.h"
#include "rtl/text/TextFile.h"

TFileAge AgeOfFile(const std::wstring& fileName) {
    auto times = TimesOf(fileName);
    return times ? TFileAge{times->Modified.time_since_epoch().count(), times->Size} : TFileAge();
}

void TParse::Run(const std::stop_token& stop) {
    if (!Error.empty()) return;   // the host could not give its text
    try {
        if (!Text) ReadFile();
        auto explorer = NewExplorerForFile(FileName);
        explorer->OnQueryAbort = [&](int) { return Abandoned || stop.stop_requested(); };
        if (!explorer->Explore(*Text)) return;
        if (!ReadError.empty()) {
            explorer->Messages.AddMessage(ReadError, 0, msgError);
            explorer->ModuleItem->ModuleType = mtNone;   // nobody knows what it holds
        }
        explorer->ModuleItem->FileName = FileName;
        LinesHash = HashOfLines(*Text);
        Explorer = std::move(explorer);
    } catch (const std::exception& e) {
        Error = Wide(e.what());
    }
}

// A file that can't be read gives an empty model with a message that says so.
void TParse::ReadFile() {
    Text.emplace();
    if (FileAge != AgeInHost) FileAge = AgeOfFile(FileName);
    if (!FileExists(FileName)) return;
    try {
        Text = TTextFile::Load(FileName).Text;
    } catch (const EUnsupportedTextEncoding& e) {
        ReadError = e.Message();
    } catch (const EError& e) {
        ReadError = e.Message();
        FileAge = {};   // somebody may be writing it: the next check tries again
    }
}

// The condition could wait for the stop token itself, but under Windows this compiler's library then loses the message
// that ends the wait now and then, and both threads hang.
TModuleRefreshThread::~TModuleRefreshThread() {
    {
        std::lock_guard lock(Lock);
        Thread.request_stop();
    }
    WakeEvent.notify_one();
}

void TModuleRefreshThread::Start(std::shared_ptr<TParse> parse, std::function<void()> done) {
    {
        std::lock_guard lock(Lock);
        Next = std::move(parse);
        Done = std::move(done);
    }
    WakeEvent.notify_one();
}

void TModuleRefreshThread::Execute(const std::stop_token& stop) {
    std::unique_lock lock(Lock);
    while (true) {
        WakeEvent.wait(lock, [&] { return Next || stop.stop_requested(); });
        if (stop.stop_requested()) return;
        auto parse = std::move(Next);
        const auto done = std::move(Done);
        lock.unlock();
        Shielded([&] { parse->Run(stop); });
        parse.reset();   // the main thread has it too, and shall be the one to free the result
        TellSurely([&] {
            if (!stop.stop_requested()) MainThread().Post(done);
        });
        lock.lock();
    }
}

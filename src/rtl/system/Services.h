#pragma once
#include "rtl/settings/Enums.h"
#include "rtl/system/Files.h"
#include <atomic>
#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>

// A service is the T made last. A test makes its own, and the former one is back when that ends. The plain ones here
// touch nothing outside the process; the product starts with those of WindowsServices.h.
template <class T> class TService {
public:
    TService() : Former(Current.exchange(this)) {}
    ~TService() { Current = Former; }
    TService(const TService&) = delete;
    static T& Get() {
        if (!Current.load()) static T plain;       // code may run without any
        return static_cast<T&>(*Current.load());   // here, not in the constructor: there it is no T yet
    }

private:
    TService* Former;
    inline static std::atomic<TService*> Current = nullptr;
};

// What the user is told and asked.
enum class TAnswer : uint8_t { Ok, Yes, No, Cancel };
enum TMsgDlgType : uint8_t { mtWarning, mtError, mtInformation, mtConfirmation };   // each has its picture
struct TQuestion {
    std::wstring Text;
    TSet<TAnswer> Answers = {TAnswer::Yes, TAnswer::No, TAnswer::Cancel};
    std::wstring Caption = {};      // empty: the product's own
    bool* DontAskAgain = nullptr;   // a check box of that name, and what the user made of it
    TMsgDlgType Kind = mtConfirmation;
    std::wstring Link = {};   // below the text: an address that a click opens
};
struct TPrompts : TService<TPrompts> {
    virtual ~TPrompts() = default;
    virtual void ShowError(const std::wstring&) {}
    virtual void ShowMessage(const std::wstring&) {}
    virtual void ShowWarning(const std::wstring& text) { ShowMessage(text); }
    virtual TAnswer Ask(const TQuestion&) { return TAnswer::Cancel; }
};
inline TPrompts& Prompts() { return TPrompts::Get(); }

// Tells without words that something has come to its end.
struct TSounds : TService<TSounds> {
    virtual ~TSounds() = default;
    virtual void Signal() {}   // as the user has chosen it for his system
    virtual void Tone(int /*hertz*/, std::chrono::milliseconds) {}
};
inline TSounds& Sounds() { return TSounds::Get(); }

struct TClock : TService<TClock> {
    using TTime = std::chrono::system_clock::time_point;
    virtual ~TClock() = default;
    virtual TTime Now() { return std::chrono::system_clock::now(); }
    virtual std::chrono::milliseconds Ticks();   // since some moment in the past; never jumps
};
inline TClock& Clock() { return TClock::Get(); }

struct TFileTimes : TService<TFileTimes> {
    using TTime = TClock::TTime;
    virtual ~TFileTimes() = default;
    virtual std::optional<TTime> Created(const TPath&);   // nothing: no such file
    virtual std::optional<TTime> Modified(const TPath&);
    virtual bool SetCreated(const TPath&, TTime);
};
inline TFileTimes& FileTimes() { return TFileTimes::Get(); }

struct TClipboard : TService<TClipboard> {
    using TFormats = std::map<std::wstring, std::string>;   // bytes by the name of their format
    virtual ~TClipboard() = default;
    virtual std::optional<std::wstring> Text() { return Kept; }                    // nothing: it holds no text
    virtual void SetText(const std::wstring& text, const TFormats& others = {});   // the same in other formats
    // Nothing: it has none of that name. There may be more bytes at the end than were put there.
    virtual std::optional<std::string> Data(const std::wstring& format);

private:
    std::optional<std::wstring> Kept;
    TFormats KeptData;
};
inline TClipboard& Clipboard() { return TClipboard::Get(); }

// Starts what lies outside the product.
struct TPrograms : TService<TPrograms> {
    virtual ~TPrograms() = default;
    virtual bool Open(const std::wstring& /*documentOrUrl*/) { return false; }
    virtual bool Run(const TPath& /*program*/, const std::wstring& /*parameters*/) {
        return false;
    }   // by its full path
    // The same without a window. How it ended (0: well); nothing: it didn't start, or still runs after the time.
    virtual std::optional<int> RunAndWait(const TPath& /*program*/, const std::wstring& /*parameters*/,
                                          std::chrono::milliseconds) {
        return {};
    }
};
inline TPrograms& Programs() { return TPrograms::Get(); }

// Folders of the user and of the machine, without a backslash at the end; empty where the system names none.
struct TFolders : TService<TFolders> {
    virtual ~TFolders() = default;
    virtual std::wstring AppData();        // roams with the user
    virtual std::wstring LocalAppData();   // stays on this machine
    virtual std::wstring ProgramFiles() { return {}; }
    virtual std::wstring ThisModule();   // the file that this code was loaded from
};
inline TFolders& Folders() { return TFolders::Get(); }

// Work that other threads leave for the main thread.
class TWorkQueue {
public:
    virtual ~TWorkQueue() = default;
    void Post(std::function<void()> work);
    void Run();              // does what is waiting; called by the message loop, or by a test
    virtual void Wake() {}   // makes the message loop call Run

private:
    std::mutex Lock;
    std::deque<std::function<void()>> Waiting;
};

// The queue comes first: other threads find a service at once, when it is not yet built, and until it is gone.
struct TMainThread : TWorkQueue, TService<TMainThread> {
    virtual bool MouseIsCaptured() { return false; }   // the user is dragging something
};
inline TMainThread& MainThread() { return TMainThread::Get(); }

// The barrier between a message (or a test's user) and the handlers it starts.
template <class F> void Guard(F f) {
    try {
        f();
    } catch (const EAbort&) {
    } catch (const std::exception& e) {
        Prompts().ShowError(Wide(e.what()));
    }
}

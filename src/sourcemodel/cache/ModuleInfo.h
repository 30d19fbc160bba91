#pragma once
#include "sourcemodel/cache/ModuleRefreshThread.h"

enum TModuleState : uint8_t {
    msReadText,   // waits to be read and parsed
    msModified,   // the editor's text has changed, and may well change again at once
    msTextRead,   // passed over: whoever parses a text reads it
    msParsing,    // by the parser's thread
    msParsed,     // its result waits until the user pauses
    msCurrent,    // the model is that of the text; it may be edited in no other state
    msNoText,     // two parses have failed; a new text is tried again
    msRemoved     // has left the cache for good
};

// What the explorer window remembers of a module.
struct TModuleViewState {
    virtual ~TModuleViewState() = default;
};

// A file of the module cache. It belongs to the main thread, like all of the cache.
class TModuleInfo {
public:
    explicit TModuleInfo(std::wstring fileName);

    const int ModuleId;   // never 0, and never that of another module
    const std::wstring FileName;
    std::unique_ptr<TModuleViewState> ViewState;
    bool IsTouched = false;   // its text has changed since the user opened it

    TModuleState State() const { return CurrentState; }
    bool IsCurrent() const { return CurrentState == msCurrent; }
    bool IsEditLocked() const { return EditLockCount > 0; }
    bool IsParsedFrom(std::wstring_view text) const;   // whether its model is of this text

    // The last model, even if it is not current. A parse puts a new one in its place: whoever keeps an item must listen
    // to the cache, or hold the edit lock.
    TModuleItem& ModuleItem() const { return *Item; }
    const TMessagesItem& Messages() const { return ParseMessages; }
    const TMessagesItem& MetricsMessages() const { return Metrics; }

    // While a link edits a module, no parse replaces its model. Another link is refused with an EAbort.
    void LockForEdit(const void* link);
    void UnlockForEdit(const void* link);
    void ResetEditLock(const void* link);   // when the link goes away

private:
    friend class TModuleCache;
    friend class TModuleInfoList;
    friend class TTypeIndex;

    TModuleState CurrentState = msReadText;
    std::unique_ptr<TModuleItem> Item = std::make_unique<TModuleItem>();
    TMessagesItem ParseMessages, Metrics;
    std::shared_ptr<TParse> Pending;                      // with the result of the parser's thread
    std::vector<std::unique_ptr<TModuleItem>> Replaced;   // models that observers may still know
    bool ChangeIsPosted = false;

    TFileAge FileAge;
    uint32_t LinesHash = 0;
    std::chrono::milliseconds ModifiedAt{};
    int Failures = 0;

    int EditLockCount = 0;
    const void* EditLockOwner = nullptr;

    int64_t Place = 0;               // in the list
    std::vector<size_t> TypeNames;   // in the index
};
using TModulePtr = std::shared_ptr<TModuleInfo>;

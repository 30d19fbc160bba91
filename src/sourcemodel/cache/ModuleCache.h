#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/system/Observers.h"
#include "shared/DebugOptions.h"
#include "shared/Timers.h"
#include "sourcemodel/cache/ExcludedModules.h"
#include "sourcemodel/cache/KnownModules.h"
#include "sourcemodel/cache/ModuleInfoList.h"
#include "sourcemodel/cache/ModuleRefreshThread.h"
#include "sourcemodel/cache/TypeIndex.h"

enum TModuleListChange : uint8_t {
    mlcAdded,    // or moved to the front
    mlcCleared   // its module id is 0
};

// Keeps a model of each source file that the product has met, and keeps it current while the user types.
//
// All of it belongs to the main thread, so it needs no lock. One changed module at a time is parsed on another thread,
// which hands back a model, and that takes its place when the host is idle. Who needs a model now has it parsed at once.
// Observers are told by way of the main thread's queue, and the model that they know lives until they have heard.
class TModuleCache : public TService<TModuleCache>, public TPersistent {
public:
    TModuleCache();
    ~TModuleCache() override;   // ends the thread and saves the known modules
    void StartThread();         // without it only those modules are parsed that somebody asks for

    TSubject<TModuleInfo&> OnModuleStateChange;   // it may have gone through several states
    TSubject<TModuleListChange, int> OnModuleListChange;

    TModulePtr FindOrAdd(const std::wstring& fileName);   // null: not a file for the cache
    TModulePtr FindByFileName(std::wstring_view name) const { return Modules.FindByFileName(name); }
    TModulePtr FindById(int id) const { return Modules.FindById(id); }
    const TModuleInfoList::TPlaces& All() const { return Modules.All(); }   // those used last first
    void MoveToFront(TModuleInfo&);
    void ClearModules();
    bool IsModuleFile(const std::wstring& fileName) const;

    // Both parse when they must, but never a module that is being edited.
    bool EnsureModuleCurrent(TModuleInfo&);
    TModuleItem& GetParsedModule(TModuleInfo&);   // the last model when there can't be a current one

    // What the host reports
    void MarkModuleModified(TModuleInfo&);
    void MarkAllModified();
    void ApplyPendingResults();   // when it is idle
    // When the user comes back to it: files may have changed. What takes longer than he notices follows in steps.
    void CheckAllModules();

    TExcludedModules ExcludedModules;
    TKnownModulesCache KnownModules;
    bool PersistentModuleInfo = false;   // known modules are kept from one run to the next
    void SaveKnownModules();             // if they are
    int ModifiedSyncDelay = 5000;        // milliseconds without a change until a text is read
    std::vector<TPublished> Published() override { return Publish<&TModuleCache::PersistentModuleInfo>(this); }

    // Modules whose model declares a type of that name, those used last first.
    std::vector<TModulePtr> FindModulesWithType(std::wstring_view arityName) const { return Types.Find(arityName); }

private:
    void SetState(TModuleInfo&, TModuleState);
    void PostStateChange(TModuleInfo&);
    void NotifyStateChange(TModuleInfo&);
    void Post(std::function<void()> work);

    static std::shared_ptr<TParse> NewParse(const TModuleInfo&);
    void ParseModule(TModuleInfo&);
    void Adopt(TModuleInfo&, TParse&);
    void ParseFailed(TModuleInfo&, const TParse&);
    void ParseNext();
    void ParseIsDone();

    void CheckModifiedModules();
    void CheckModuleFile(TModuleInfo&);
    void CheckNextFiles();
    void LanguageChanged(const TSourceLanguage&);

    TModuleInfoList Modules;
    TTypeIndex Types;
    std::shared_ptr<TModuleCache*> Self = std::make_shared<TModuleCache*>(this);   // what is posted dies with the cache

    std::unique_ptr<TModuleRefreshThread> Thread;
    std::shared_ptr<TParse> Parse;   // that the thread works on
    TModulePtr ParsedModule;

    TIntervalTimer ModifiedTimer{[this] { CheckModifiedModules(); }};
    TOneShotTimer SyncTimer{[this] {
        if (DebugOptions().FileSyncCheck) CheckNextFiles();
    }};
    int64_t NextToCheck = std::numeric_limits<int64_t>::min();   // its place in the list
    std::chrono::milliseconds TimeForChecks{};                   // in each step, which looks at one file at least

    TSubject<>::TObserver PascalObserver{Chrome(), [this] { LanguageChanged(Chrome()); }};
    TSubject<>::TObserver CSharpObserver{CSharp(), [this] { LanguageChanged(CSharp()); }};
};
inline TModuleCache& ModuleCache() { return TModuleCache::Get(); }

#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/cache/ModuleTexts.h"

using namespace std::chrono_literals;

static constexpr int SyncPause = 60'000, SyncStep = 100;   // milliseconds between walks over all files, and in a walk

TModuleCache::TModuleCache() {
    ModifiedTimer.SetInterval(50);
    SyncTimer.SetInterval(SyncPause);
    SyncTimer.SetEnabled(true);
}

TModuleCache::~TModuleCache() {
    Thread.reset();
    SaveKnownModules();
}

void TModuleCache::StartThread() {
    if (DebugOptions().CreateThread) Thread = std::make_unique<TModuleRefreshThread>();
    ParseNext();
}

void TModuleCache::SaveKnownModules() {
    if (!PersistentModuleInfo) return;
    KnownModules.Load();   // else what was known before is lost
    for (auto& [place, module] : Modules.InState(msCurrent))
        KnownModules.UpdateModule(module->FileName, module->ModuleItem());
    KnownModules.SaveIfAny();
}

// The list

bool TModuleCache::IsModuleFile(const std::wstring& fileName) const {
    return IsSupportedFile(fileName) && !ExcludedModules.IsExcluded(fileName) &&
           (ModuleTexts().IsOpenInHost(fileName) || FileExists(fileName));
}

TModulePtr TModuleCache::FindOrAdd(const std::wstring& fileName) {
    if (ExcludedModules.IsExcluded(fileName)) return nullptr;   // perhaps since it was read
    auto module = FindByFileName(fileName);
    if (module) {
        CheckModuleFile(*module);
        return module;
    }
    if (!IsModuleFile(fileName)) return nullptr;
    module = std::make_shared<TModuleInfo>(fileName);
    Modules.Add(module);
    Post([this, id = module->ModuleId] { OnModuleListChange.Notify(mlcAdded, id); });
    Post([this] { ParseNext(); });
    return module;
}

void TModuleCache::MoveToFront(TModuleInfo& module) {
    if (!Modules.Has(module)) return;
    Modules.MoveToFront(module);
    Post([this, id = module.ModuleId] { OnModuleListChange.Notify(mlcAdded, id); });
}

void TModuleCache::ClearModules() {
    auto removed = Modules.Clear();
    for (auto& module : removed) {
        Types.Remove(*module);
        module->CurrentState = msRemoved;
        module->Pending.reset();
    }
    if (Parse) Parse->Abandoned = true;
    Post([this, removed = std::move(removed)] { OnModuleListChange.Notify(mlcCleared, 0); });   // they live until then
}

// States

void TModuleCache::SetState(TModuleInfo& module, TModuleState state) {
    if (module.State() == state || module.State() == msRemoved) return;
    if (module.State() == msParsing && Parse) Parse->Abandoned = true;
    Modules.SetState(module, state);
    if (state != msParsed) module.Pending.reset();
    if (state == msReadText) Post([this] { ParseNext(); });
    PostStateChange(module);
}

void TModuleCache::PostStateChange(TModuleInfo& module) {
    if (std::exchange(module.ChangeIsPosted, true)) return;
    Post([this, held = Modules.FindById(module.ModuleId)] { NotifyStateChange(*held); });
}

void TModuleCache::NotifyStateChange(TModuleInfo& module) {
    module.ChangeIsPosted = false;
    auto heardOf = std::move(module.Replaced);   // freed when all have been told
    try {
        if (module.State() != msRemoved) OnModuleStateChange.Notify(module);
    } catch (...) {   // who failed may still use the former models: he hears of it again the next time
        std::ranges::move(heardOf, std::back_inserter(module.Replaced));
        throw;
    }
}

void TModuleCache::Post(std::function<void()> work) {
    MainThread().Post([cache = std::weak_ptr(Self), work = std::move(work)] {
        if (!cache.expired()) work();
    });
}

void TModuleCache::MarkModuleModified(TModuleInfo& module) {
    module.Failures = 0;
    module.ModifiedAt = Clock().Ticks();
    SetState(module, msModified);
    if (!ModifiedTimer.Enabled()) ModifiedTimer.SetEnabled(true);
}

void TModuleCache::MarkAllModified() {
    for (auto& [place, module] : Modules.All())
        MarkModuleModified(*module);
}

void TModuleCache::LanguageChanged(const TSourceLanguage& language) {
    for (auto& [place, module] : Modules.All())
        if (&module->ModuleItem().GetLanguage() == &language) MarkModuleModified(*module);
}

void TModuleCache::CheckModifiedModules() {
    auto now = Clock().Ticks();
    auto modified = Modules.InState(msModified);   // a copy, for the list changes
    for (auto& [place, module] : modified)
        if ((now - module->ModifiedAt).count() >= ModifiedSyncDelay) SetState(*module, msReadText);
    ModifiedTimer.SetEnabled(!Modules.InState(msModified).empty());
}

// Parsing

bool TModuleCache::EnsureModuleCurrent(TModuleInfo& module) {
    if (module.State() < msCurrent && !module.IsEditLocked()) ParseModule(module);
    return module.IsCurrent();
}

TModuleItem& TModuleCache::GetParsedModule(TModuleInfo& module) {
    EnsureModuleCurrent(module);
    return module.ModuleItem();
}

std::shared_ptr<TParse> TModuleCache::NewParse(const TModuleInfo& module) {
    auto parse = std::make_shared<TParse>(module.FileName);
    try {
        if (ModuleTexts().IsOpenInHost(module.FileName)) parse->FileAge = AgeInHost;
        parse->Text = ModuleTexts().ReadTextFromHost(module.FileName);
    } catch (const std::exception& e) {
        parse->Error = Wide(e.what());
    }
    return parse;
}

void TModuleCache::ParseModule(TModuleInfo& module) {
    auto held = Modules.FindById(module.ModuleId);   // the host is asked, and may do anything
    SetState(module, msReadText);                    // so the thread gives up what it does for this module
    auto parse = NewParse(module);
    parse->Run();
    if (parse->Explorer)
        Adopt(module, *parse);
    else
        ParseFailed(module, *parse);
}

// Gives the thread the next module when it has none.
void TModuleCache::ParseNext() {
    if (!Thread || ParsedModule || !DebugOptions().BkGndParsing) return;
    auto& waiting = Modules.InState(msReadText);
    auto next = std::find_if(waiting.begin(), waiting.end(), [](auto& at) { return !at.second->IsEditLocked(); });
    if (next == waiting.end()) return;
    ParsedModule = next->second;
    Parse = NewParse(*ParsedModule);
    if (ParsedModule->State() == msReadText) SetState(*ParsedModule, msParsing);   // the host may have changed it
    Thread->Start(Parse, [this, cache = std::weak_ptr(Self)] {
        if (!cache.expired()) ParseIsDone();
    });
}

void TModuleCache::ParseIsDone() {
    auto parse = std::exchange(Parse, nullptr);
    auto module = std::exchange(ParsedModule, nullptr);
    if (module->State() == msParsing) {   // else somebody wants another text parsed, or has done it himself
        if (parse->Explorer) {
            SetState(*module, msParsed);
            module->Pending = std::move(parse);
        } else
            ParseFailed(*module, *parse);
    }
    ParseNext();
}

void TModuleCache::ApplyPendingResults() {
    if (!DebugOptions().AppEvents || MainThread().MouseIsCaptured()) return;
    auto parsed = Modules.InState(msParsed);   // a copy, for the list changes
    for (auto& [place, module] : parsed)
        if (!module->IsEditLocked()) Adopt(*module, *std::exchange(module->Pending, nullptr));
    ParseNext();   // a module may have waited for the end of an edit
}

void TModuleCache::Adopt(TModuleInfo& module, TParse& parse) {
    module.FileAge = parse.FileAge;
    module.LinesHash = parse.LinesHash;
    module.Failures = 0;
    module.ParseMessages.Assign(parse.Explorer->Messages);
    module.Metrics.Assign(parse.Explorer->MetricsHandler->Messages);
    module.Replaced.push_back(std::exchange(module.Item, std::move(parse.Explorer->ModuleItem)));
    if (module.State() == msRemoved) return;
    Types.Update(Modules.FindById(module.ModuleId));
    SetState(module, msCurrent);
    PostStateChange(module);   // also when it was current before
}

// The first time it is tried again. Then the module keeps its last model, which may not be edited.
void TModuleCache::ParseFailed(TModuleInfo& module, const TParse& parse) {
    module.FileAge = parse.FileAge;
    module.Failures++;
    if (module.Failures == 1) return SetState(module, msReadText);
    module.ParseMessages.ClearMessages();
    module.ParseMessages.AddMessage(parse.Error, 0, msgError);
    SetState(module, msNoText);
}

// Changed files

void TModuleCache::CheckModuleFile(TModuleInfo& module) {
    if (!DebugOptions().CheckTimeStamps || module.State() < msParsed || ExcludedModules.IsExcluded(module.FileName))
        return;
    auto age = ModuleTexts().IsOpenInHost(module.FileName) ? AgeInHost : AgeOfFile(module.FileName);
    if (age == (module.Pending ? module.Pending->FileAge : module.FileAge)) return;
    module.Failures = 0;
    SetState(module, msReadText);
}

void TModuleCache::CheckAllModules() {
    NextToCheck = std::numeric_limits<int64_t>::min();
    TimeForChecks = 20ms;   // on a server some files take as long
    CheckNextFiles();
}

void TModuleCache::CheckNextFiles() {
    const auto end = Clock().Ticks() + TimeForChecks;
    auto next = Modules.All().lower_bound(NextToCheck);
    while (next != Modules.All().end()) {
        auto module = next->second;
        NextToCheck = next->first + 1;
        CheckModuleFile(*module);
        next = Modules.All().lower_bound(NextToCheck);
        if (Clock().Ticks() >= end) break;
    }
    const bool done = next == Modules.All().end();
    if (done) {
        TimeForChecks = {};
        NextToCheck = std::numeric_limits<int64_t>::min();
    }
    SyncTimer.SetInterval(done ? SyncPause : SyncStep);
    SyncTimer.SetEnabled(true);
}

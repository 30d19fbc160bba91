#include "session/TopModuleTracker.h"
#include "shared/settings/UsageLog.h"

static std::unique_ptr<TLWQModuleLink> LinkToNothing() {
    static TLines none;
    return std::make_unique<TLWQModuleLink>(std::make_unique<TEditorInterface>(),
                                            std::make_unique<TStringsSynchronizer>(none));
}

TTopModuleTracker::TTopModuleTracker() : TTopModuleTracker(LinkToNothing()) {}

TTopModuleTracker::TTopModuleTracker(std::unique_ptr<TLWQModuleLink> link)
    : FrontModule(std::move(link)), LinkObserver(*FrontModule,
                                                 [this](TModuleEvent event) {
                                                     // By then the link is there
                                                     if (event == meOpened) Waiting.clear();
                                                 }),
      OptionsObserver(MainOptions(), [this](TORVELOptions::TChanges changes) {
          if (!changes.Has(mcSynchronization)) return;
          if (Timer.Interval() != MainOptions().GeneralSyncDelay) Timer.SetInterval(MainOptions().GeneralSyncDelay);
          ModuleCache().ModifiedSyncDelay = MainOptions().ModifiedSyncDelay;
      }) {
    OptionsObserver.OnChange(mcSynchronization);
}

void TTopModuleTracker::SetTopModule(const std::wstring& fileName) {
    if (!fileName.empty() && SameText(fileName, Link().GetFileName())) {
        Link().AttachToFile(fileName);   // while a command was editing, the user may have been elsewhere
        Waiting = Link().GetFileName().empty() ? fileName : L"";   // he may have excluded it
        return;
    }
    if (fileName == Waiting && Timer.Enabled()) return;
    Waiting = fileName;
    Timer.SetEnabled(!fileName.empty());
    Link().AttachToFile(L"");
}

// A file that is not read goes on waiting: its extension may become known.
void TTopModuleTracker::Attach() {
    Timer.SetEnabled(false);
    if (Waiting.empty()) return;
    Link().AttachToFile(std::wstring(Waiting));
    if (SameText(Waiting, Link().GetFileName())) Waiting.clear();
}

void CountUse(std::wstring_view command) {
    const bool hasModule = !FrontModule().GetFileName().empty();
    UsageLogger().LogUsage(command, hasModule ? FrontModule().GetLanguage().Kind : lanUndefined);
}

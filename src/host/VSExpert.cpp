#include "host/VSExpert.h"
#include "com/ComServer.h"
#include "com/MainThreadWindow.h"
#include "engine/EditorOptions.h"
#include "engine/Engine.h"
#include "host/VSClient.h"
#include "host/VSModuleLink.h"
#include "product/FirstRun.h"
#include "shared/files/FileUtil.h"
#include "shared/settings/UsageLog.h"
#include "sourcemodel/services/Preferences.h"
#include "ui/win/Window.h"

static std::unique_ptr<TVSIDEExpert> Expert;
static int Uses = 0;

TVSIDEExpert* TVSIDEExpert::Get() { return Expert.get(); }

TVSIDEExpert::TStart::TStart() {
    KeepModuleLoaded();   // our windows and hooks must not outlive our code
    // It stays: the last control may go in work that its queue has just begun.
    [[maybe_unused]] static auto* const mainThread = new TMainThreadWindow;
    UseWindows();
    static const bool registered = (RegisterEngine(), true);   // what is registered outlives the product's next start
    (void)registered;
}

TVSIDEExpert::TVSIDEExpert() : FrontModule(std::make_unique<TVSModuleLink>()) {
    if (!Host) return;
    Cache.StartThread();
    UsageLogger().LoadFromFile();   // all commands are registered now
    Guard([] { ShowFirstRunPage(ProductRegistryKeyOfVersion(3)); });
}

TVSIDEExpert::~TVSIDEExpert() {
    Guard([this] { SaveAllSettings(); });
}

void TVSIDEExpert::CheckHost() const {
    if (!Host)
        throw EZERavuvException(L"Loomwright Source Atlas works in Visual Studio 2003, 2005, 2008 and 2010 only.");
}

std::unique_ptr<TLWQSettingsStore> TVSIDEExpert::LoadAllSettings() {
    if (!Host) return nullptr;
    ApplyHostModeToAll();
    for (auto language : {lanPascal, lanCSharp})
        TModuleEditorOptions::ForLanguage(language).EnableAutoIDESync();
    MainOptions().SelectDefaultClass = true;
    Cache.PersistentModuleInfo = true;
    Cache.KnownModules.CacheName = HostVersionName(*Host);

    Guard([] { CopyDefaultFiles(ExtractFilePath(ModulePath())); });
    auto settings = std::make_unique<TLWQSettingsStore>(ProductRegistryKeyOfVersion(3), HostVersionName(*Host));
    settings->AddOptions(L"Options", IntegrationOptions);
    if (auto errors = settings->LoadSettings(); !errors.empty())
        Prompts.ShowError(L"Some settings could not be read and stay as they are. " + JoinStrings(errors, L" "));
    if (Cache.PersistentModuleInfo) Guard([this] { Cache.KnownModules.Load(); });
    return settings;
}

void TVSIDEExpert::SaveAllSettings() {
    if (!Settings) return;
    Settings->SaveSettings();
    UsageLogger().SaveToFile();
}

TProductUse::TProductUse() {
    if (!Uses) Expert = std::make_unique<TVSIDEExpert>();
    Uses++;
}

TProductUse::~TProductUse() {
    if (!--Uses) Expert.reset();
}

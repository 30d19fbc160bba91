#include "product/Product.h"
#include "engine/EditorOptions.h"
#include "engine/Engine.h"
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/ExplorerForm.h"
#include "explorer/Explorers.h"
#include "explorer/views/UnsavedDocumentation.h"
#include "options/SnippetForms.h"
#include "product/FirstRun.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/settings/SettingsCopier.h"
#include "shared/settings/UsageLog.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "sourcemodel/services/HungarianTypes.h"
#include "sourcemodel/services/Preferences.h"
#include "ui/pictures/ImageLists.h"
#include "wizards/strings/ResStrOptions.h"
#include "wizards/Wizards.h"

// What folders offer to each other by name or kind. It outlives the product, which may start again in the same process.
static void RegisterFolders() {
    static bool registered = false;
    if (std::exchange(registered, true)) return;
    RegisterEngine();
    RegisterRefactoringDialogs();
    RegisterDialogs();
    RegisterWizards();
    RegisterExplorerCommands();
    RegisterSnippetDialogs();
}

TModuleEditors TProduct::MakeModuleEditors() {
    return {std::make_unique<TOrvelEditor>(), std::make_unique<TCSharpModuleEditor>(nullptr, nullptr)};
}

TProduct::TProduct(const TProductHost& host)
    : ImageStyle(MainOptions(), [](auto) { UseVSPictures(MainOptions().UseVSImages); }),
      Settings(LoadAllSettings(host)), FrontModule(host.MakeModuleLink(MakeModuleEditors())),
      Commands(host.MakeCommands()) {
    if (!Settings) return;
    Cache.StartThread();
    UsageLogger().LoadFromFile();   // all that is counted has registered now
    Guard([] { ShowFirstRunPage(ProductRegistryKeyOfVersion(ProductVersion)); });
}

TProduct::~TProduct() {
    Guard([this] { SaveAllSettings(); });
}

std::unique_ptr<TLWQSettingsStore> TProduct::LoadAllSettings(const TProductHost& host) {
    if (host.Kind)
        Guard(TLWQVSSettingsCopier::Execute);   // before anything makes the key or the folders of this version
    RegisterFolders();
    if (!host.Kind) return nullptr;
    ApplyHostModeToAll();
    for (auto language : {lanPascal, lanCSharp})
        TModuleEditorOptions::ForLanguage(language).EnableAutoIDESync();
    MainOptions().SelectDefaultClass = true;
    Cache.PersistentModuleInfo = true;
    CommandDialogs.FrameworkVersion = *host.Kind == hkVS2003 ? 1 : 2;
    Cache.KnownModules.CacheName = HostVersionName(*host.Kind);

    Guard([] { CopyDefaultFiles(ExtractFilePath(Folders().ThisModule())); });
    auto settings = std::make_unique<TLWQSettingsStore>(ProductRegistryKeyOfVersion(ProductVersion),
                                                        HostVersionName(*host.Kind));
    if (host.Options) settings->AddOptions(L"Options", *host.Options);
    for (auto language : {lanPascal, lanCSharp}) {
        auto& snippets = CodeSnippets.GetStore(language);
        settings->AddGroup(
            L"Code snippets", [&snippets] { snippets.Load(); }, [&snippets] { snippets.Save(); });
    }
    settings->AddGroup(
        L"Type presets", [this] { TypePresets.LoadPresets(); }, [this] { TypePresets.SavePresets(); });
    settings->AddGroup(
        L"Favorites", [this] { Favorites.LoadFromFile(); }, [this] { Favorites.SaveToFile(); });
    if (auto errors = settings->LoadSettings(); !errors.empty())
        Prompts().ShowError(L"Some settings could not be read and stay as they are. " + JoinStrings(errors, L" "));
    Guard([] { LoadSortingOrder(); });
    if (Cache.PersistentModuleInfo) Guard([this] { Cache.KnownModules.LoadInBackground(); });
    Guard([] { LoadHungarianLookups(SharedDataDir() + L"HungarianTypeLookup.txt"); });
    Guard([] { ResStrOptions().LoadCharMap(); });
    return settings;
}

TLines TProduct::SaveGuarded(TSaved saved) {
    struct TErrors : TPrompts {
        TLines Shown;
        void ShowError(const std::wstring& text) override { Shown.push_back(text); }
    } errors;
    Guard([&] {
        const auto lost = SaveAllSettings();
        errors.Shown.insert(errors.Shown.end(), lost.begin(), lost.end());
    });
    if (saved == svWithModules) Guard([this] { Cache.SaveKnownModules(); });
    return errors.Shown;
}

void TProduct::SaveAndTell(TSaved saved) {
    LastSave = Clock().Ticks();
    auto lost = SaveGuarded(saved);
    std::erase_if(lost, [this](auto& text) { return !ToldLost.insert(text).second; });
    if (!lost.empty()) Prompts().ShowError(L"Some settings could not be saved. " + JoinStrings(lost, L" "));
}

void TProduct::Save() { SaveAndTell(svWithModules); }

// Thousands of modules take half a second, in which nobody could type. They can be read anew.
void TProduct::SaveInIdleTime() {
    if (Clock().Ticks() - LastSave >= std::chrono::minutes(10)) SaveAndTell(svSettings);
}

void TProduct::SessionEnds() {
    UnsavedDocumentation().OnSessionEnd.Notify();
    SaveGuarded(svWithModules);   // nobody could read now what was not kept
}

TLines TProduct::SaveAllSettings() {
    if (!Settings) return {};
    if (auto* explorer = Explorers().Last()) explorer->RememberLayout();
    auto lost = Settings->SaveSettings();
    UsageLogger().SaveToFile();
    return lost;
}

#include "product/SettingsStore.h"
#include "engine/EditorOptions.h"
#include "explorer/ExplorerFormState.h"
#include "explorer/ExplorerShortcuts.h"
#include "rtl/text/Letters.h"
#include "session/DocumentationOptions.h"
#include "session/history/HistoryOptions.h"
#include "session/MetricsOptions.h"
#include "session/SearchOptions.h"
#include "shared/files/DirectoryScanner.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/settings/FormStates.h"
#include "shared/settings/InputHistories.h"
#include "shared/settings/Tips.h"
#include "shared/settings/ToolbarLayouts.h"
#include "shared/settings/UsageLog.h"
#include "shared/spelling/SpellCheckers.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/parsers/ExplorerOptions.h"
#include "sourcemodel/services/Preferences.h"
#include "sourcemodel/services/TypeHistories.h"
#include "wizards/strings/ResStrOptions.h"
#include "wizards/text/TextTools.h"

void TLWQSettingsStore::AddGroup(std::wstring name, TAccess load, TAccess save) {
    Groups.push_back({std::move(name), std::move(load), std::move(save)});
}

void TLWQSettingsStore::AddOptions(const std::wstring& section, TPersistent& options) {
    AddGroup(
        section, [=, &options](auto& store) { LoadProperties(options, store, section); },
        [=, &options](auto& store) { SaveProperties(options, store, section); });
}

void TLWQSettingsStore::AddLanguage(TSourceLanguageKind language, const std::wstring& hostVersion) {
    auto section = [&](const wchar_t* name) {
        return (language == lanCSharp ? L"C#\\" : L"Pascal\\") + (name + (L"\\" + hostVersion));
    };
    auto& editing = TModuleEditorOptions::ForLanguage(language);
    AddOptions(section(L"Language"), ExplorerOptions(language));
    AddOptions(section(L"Editing"), editing);
    AddOptions(section(L"RippleRename"), editing.GetRippleRenameOptions());
    AddOptions(section(L"Preferences"), PreferencesOf(language));
    AddOptions(section(L"Sorting"), SortingOptionsOf(language));
}

// Earlier versions kept these two among the histories of Pascal's dialogs.
static void TakeOverHistory(const wchar_t* formerName, TLines& history) {
    if (history.empty()) history = HistoryManager().GetHistory(formerName);
    HistoryManager().DeleteHistory(formerName);
}

static void LoadHistories(const TStore& store) {
    HistoryManager().LoadFromStore(store);
    TakeOverHistory(L"DataName", TypeNamesHistory(lanPascal));
    TakeOverHistory(L"LocalVarLookup", VarLookupHistory(lanPascal));
}

TLWQSettingsStore::TLWQSettingsStore(std::wstring rootKey, std::wstring hostVersion) : RootKey(std::move(rootKey)) {
    for (auto language : {lanPascal, lanCSharp})
        AddLanguage(language, hostVersion);
    AddOptions(L"Options", MainOptions());
    AddGroup(
        L"Documentation", [](auto& store) { DocumentationOptions().LoadFrom(store, L"Documentation"); },
        [](auto& store) { DocumentationOptions().SaveTo(store, L"Documentation"); });
    static constexpr int spellingVersion = 9;   // of the product line, which shares them
    AddGroup(
        L"Spelling",
        [](auto&) {
            LoadProperties(SpellChecker().Options, TRegistryStore(OrvelRegistryKeyOfVersion(spellingVersion)),
                           L"Spelling");
        },
        [](auto&) {
            TRegistryStore store(OrvelRegistryKeyOfVersion(spellingVersion));
            SaveProperties(SpellChecker().Options, store, L"Spelling");
        });
    AddOptions(L"Metrics", LiveMetricsOptions());
    AddOptions(L"Tips", TipsStore());

    auto below = [this](const wchar_t* key) { return TRegistryStore(RootKey + L"\\" + key); };
    AddGroup(
        L"FormStore", [=](auto&) { FormStateStore().LoadFromStore(below(L"FormStore")); },
        [=](auto&) {
            auto store = below(L"FormStore");
            FormStateStore().SaveToStore(store);
        });
    AddOptions(L"NavigationHistory", HistoryOptions());
    AddOptions(L"IdentifierSearch", IdentifierSearchOptions());
    AddOptions(L"SearchBar", SearchBarOptions());
    AddOptions(L"Explorer", ExplorerFormState());
    AddOptions(L"ResStrWizard", ResStrOptions());
    AddOptions(L"ReservedWordsWizard", ResWordFmtOptions());
    AddGroup(
        L"Explorer's shortcuts", [](auto& store) { ExplorerShortcuts().LoadFrom(store); },
        [](auto& store) { ExplorerShortcuts().SaveTo(store); });
    AddGroup(
        L"Explorer's toolbars", [=](auto&) { ExplorerDockConfiguration().LoadFrom(below(L"Explorer\\Toolbars")); },
        [=](auto&) {
            auto store = below(L"Explorer\\Toolbars");
            ExplorerDockConfiguration().SaveTo(store);
        });
    AddGroup(
        L"ExcludedModules",
        [this](auto&) {
            auto& excluded = ModuleCache().ExcludedModules;
            excluded.ExcludedKey = RootKey + L"\\ExcludedModules";
            excluded.LoadExcludedModules();
        },
        [](auto&) {});   // the cache saves them as they change
    AddGroup(
        L"Histories", [=](auto&) { LoadHistories(below(L"Histories")); },
        [=](auto&) {
            auto store = below(L"Histories");
            HistoryManager().SaveToStore(store);
        });
    AddGroup(
        L"Toolbars", [](auto& store) { ToolbarConfigStore().LoadFromStore(store, L"Toolbars"); },
        [](auto& store) { ToolbarConfigStore().SaveToStore(store, L"Toolbars"); });
}

TLines TLWQSettingsStore::LoadSettings() {
    struct TErrors : TPrompts {   // the host is still busy with our start: nobody can answer now
        TLines Shown;
        void ShowError(const std::wstring& text) override { Shown.push_back(text); }
    } errors;
    TRegistryStore store(RootKey);
    for (auto& group : Groups) {
        try {
            group.Load(store);
            group.Loaded = true;
        } catch (const std::exception& error) {
            errors.ShowError(group.Name + L": " + Wide(error.what()));
        }
    }
    return errors.Shown;
}

TLines TLWQSettingsStore::SaveSettings() {
    TRegistryStore store(RootKey);
    TLines lost;
    for (auto& group : Groups) {
        if (!group.Loaded) {
            lost.push_back(group.Name + L": could not be read, and stays as it is");
            continue;
        }
        try {
            group.Save(store);
        } catch (const std::exception& error) {   // the others still count
            lost.push_back(group.Name + L": " + Wide(error.what()));
        }
    }
    return lost;
}

void CopyDefaultFiles(const std::wstring& libraryFolder) {
    TDirectoryScanner scanner;
    scanner.Recursive = false;
    scanner.OnFile = [](const std::wstring& path) {
        std::wstring name = ExtractFileName(path);
        bool roams = LowerLetters(name).find(L"codesnippets.xml") != name.npos;
        TPath copy((roams ? ProductAppDataDir() : ProductLocalAppDataDir()) + name);
        if (!FileExists(copy)) SaveBytes(copy, LoadBytes(path));
        return true;
    };
    for (auto extension : {L".usage", L".xml"}) {
        scanner.Extension = extension;
        scanner.Scan(libraryFolder);
    }
}

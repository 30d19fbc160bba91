#include "product/SettingsStore.h"
#include "engine/EditorOptions.h"
#include "explorer/commands/ExplorerShortcuts.h"
#include "explorer/ExplorerFormState.h"
#include "explorer/views/UnsavedDocumentation.h"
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
#include <set>

void TLWQSettingsStore::AddGroup(std::wstring name, TAccess load, TAccess save) {
    Groups.push_back({std::move(name), std::move(load), std::move(save)});
}

namespace {

// What a group would write.
struct TWritten : TMemoryStore {
    std::set<std::pair<std::wstring, std::wstring>> Numbers;
    void WriteNumber(const std::wstring& section, const std::wstring& ident, int value) override {
        TMemoryStore::WriteNumber(section, ident, value);
        Numbers.emplace(section, ident);
    }
};

// Remembers what a group has read.
struct TReading : TRegistryReader {
    using TRegistryReader::TRegistryReader;
    mutable TMemoryStore Seen;
    std::optional<std::wstring> Find(const std::wstring& section, const std::wstring& ident) const override {
        auto value = TRegistryReader::Find(section, ident);
        if (value) Seen.WriteString(section, ident, *value);
        return value;
    }
};

TWritten WrittenBy(const std::function<void(TStore&)>& save) {
    TWritten written;
    save(written);
    return written;
}

// What was not understood, or is spelled otherwise, counts as changed here, or it would be reported at each start.
void ForgetMisread(TWritten& written, const TMemoryStore& read) {
    for (auto& section : written.Sections)
        std::erase_if(section.second, [&](auto& value) {
            return read.Find(section.first, value.first).value_or(value.second) != value.second;
        });
}

bool IsList(const TWritten& written, const std::wstring& section) {
    return written.Find(section, L"Count").has_value();
}

void WriteChanges(const TWritten& former, const TWritten& now, const std::wstring& key) {
    const TRegistryReader stored(key);
    TRegistryStore store(key);
    for (auto& [section, values] : former.Sections)
        for (auto& [ident, value] : values)
            if (!now.Find(section, ident)) store.DeleteKey(section, ident);
    for (auto& [section, values] : now.Sections) {
        const auto known = former.Sections.find(section);
        // Lines of two lists would make no sense together.
        const bool isOtherList = IsList(now, section) && (known == former.Sections.end() || known->second != values);
        for (auto& [ident, value] : values) {
            if (!isOtherList && former.Find(section, ident) == value && stored.Find(section, ident)) continue;
            if (now.Numbers.contains({section, ident}))
                store.WriteNumber(section, ident, IntegerDef(value, 0));
            else
                store.WriteString(section, ident, value);
        }
    }
}

}

void TLWQSettingsStore::AddKeptGroup(std::wstring name, const std::wstring& key, TLoad load, TSave save) {
    const auto known = std::make_shared<TWritten>();
    AddGroup(
        std::move(name),
        [=] {
            const TReading store(key);
            load(store);
            *known = WrittenBy(save);
            ForgetMisread(*known, store.Seen);
        },
        [=] {
            auto now = WrittenBy(save);
            WriteChanges(*known, now, key);
            *known = std::move(now);
        });
}

void TLWQSettingsStore::AddOptions(const std::wstring& section, TPersistent& options) {
    AddKeptGroup(
        section, RootKey, [=, &options](auto& store) { LoadProperties(options, store, section); },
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

TLWQSettingsStore::TLWQSettingsStore(std::wstring rootKey, std::wstring hostVersion) : RootKey(std::move(rootKey)) {
    for (auto language : {lanPascal, lanCSharp})
        AddLanguage(language, hostVersion);
    AddOptions(L"Options", MainOptions());
    AddKeptGroup(
        L"Documentation", RootKey, [](auto& store) { DocumentationOptions().LoadFrom(store, L"Documentation"); },
        [](auto& store) { DocumentationOptions().SaveTo(store, L"Documentation"); });
    static constexpr int spellingVersion = 9;   // of the product line, which shares them
    AddKeptGroup(
        L"Spelling", OrvelRegistryKeyOfVersion(spellingVersion),
        [](auto& store) { LoadProperties(SpellChecker().Options, store, L"Spelling"); },
        [](auto& store) { SaveProperties(SpellChecker().Options, store, L"Spelling"); });
    AddOptions(L"Metrics", LiveMetricsOptions());
    AddOptions(L"Tips", TipsStore());

    AddKeptGroup(
        L"FormStore", RootKey + L"\\FormStore", [](auto& store) { FormStateStore().LoadFromStore(store); },
        [](auto& store) { FormStateStore().SaveToStore(store); });
    AddOptions(L"NavigationHistory", HistoryOptions());
    AddOptions(L"IdentifierSearch", IdentifierSearchOptions());
    AddOptions(L"SearchBar", SearchBarOptions());
    AddOptions(L"Explorer", ExplorerFormState());
    AddOptions(L"ResStrWizard", ResStrOptions());
    AddOptions(L"ReservedWordsWizard", ResWordFmtOptions());
    AddKeptGroup(
        L"Explorer's shortcuts", RootKey, [](auto& store) { ExplorerShortcuts().LoadFrom(store); },
        [](auto& store) { ExplorerShortcuts().SaveTo(store); });
    AddKeptGroup(
        L"Unsaved documentation", RootKey, [](auto& store) { UnsavedDocumentation().LoadFrom(store); },
        [](auto& store) { UnsavedDocumentation().SaveTo(store); });
    AddKeptGroup(
        L"Explorer's toolbars", RootKey + L"\\Explorer\\Toolbars",
        [](auto& store) { ExplorerDockConfiguration().LoadFrom(store); },
        [](auto& store) { ExplorerDockConfiguration().SaveTo(store); });
    AddGroup(
        L"ExcludedModules",
        [this] {
            auto& excluded = ModuleCache().ExcludedModules;
            excluded.ExcludedKey = RootKey + L"\\ExcludedModules";
            excluded.LoadExcludedModules();
        },
        [] {});   // the cache saves them as they change
    AddKeptGroup(
        L"Histories", RootKey + L"\\Histories", [](auto& store) { HistoryManager().LoadFromStore(store); },
        [](auto& store) { HistoryManager().SaveToStore(store); });
    AddGroup(
        L"Former histories",
        [] {
            TakeOverHistory(L"DataName", TypeNamesHistory(lanPascal));
            TakeOverHistory(L"LocalVarLookup", VarLookupHistory(lanPascal));
        },
        [] {});
    AddKeptGroup(
        L"Toolbars", RootKey, [](auto& store) { ToolbarConfigStore().LoadFromStore(store, L"Toolbars"); },
        [](auto& store) { ToolbarConfigStore().SaveToStore(store, L"Toolbars"); });
}

TLines TLWQSettingsStore::LoadSettings() {
    struct TErrors : TPrompts {   // the host is still busy with our start: nobody can answer now
        TLines Shown;
        void ShowError(const std::wstring& text) override { Shown.push_back(text); }
    } errors;
    for (auto& group : Groups) {
        try {
            group.Load();
            group.Loaded = true;
        } catch (const std::exception& error) {
            errors.ShowError(group.Name + L": " + Wide(error.what()));
        }
    }
    return errors.Shown;
}

TLines TLWQSettingsStore::SaveSettings() {
    TLines lost;
    for (auto& group : Groups) {
        if (!group.Loaded) {
            lost.push_back(group.Name + L": could not be read, and stays as it is");
            continue;
        }
        try {
            group.Save();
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

#pragma once
#include "commands/EditorToolsDataModule.h"
#include "dialogs/Dialogs.h"
#include "dialogs/documentation/DocParser.h"
#include "explorer/hints/MetricsHandler.h"
#include "indexer/occurrences/IdentifierSearcher.h"
#include "product/CommandDialogs.h"
#include "product/SettingsStore.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/TypeNames.h"
#include "session/favorites/FavoriteMarks.h"
#include "session/favorites/Favorites.h"
#include "session/history/MethodSampler.h"
#include "session/history/NavigationLogger.h"
#include "shared/files/HostVersions.h"
#include "shared/spelling/SpellCheckers.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"
#include "wizards/CodeWizards.h"
#include "wizards/templates/CodeTemplates.h"

// What the product is told and given by the host it runs in.
struct TProductHost {
    std::optional<THostKind> Kind;    // none: a host that the product does not know; nothing is loaded or saved there
    TPersistent* Options = nullptr;   // the host's own, kept among the settings
    // The way to the module in the host's front editor, for these editors of its text.
    std::function<std::unique_ptr<TLWQModuleLink>(TModuleEditors)> MakeModuleLink;
    std::function<std::unique_ptr<TEditorToolsDataModule>()> MakeCommands;
};

// The product while it runs, without what is particular to its host and to Windows.
// Its members are the subsystems, in the order in which they start; they end in reverse.
class TProduct {
public:
    explicit TProduct(const TProductHost&);
    ~TProduct();
    TProduct(const TProduct&) = delete;

    TLines SaveAllSettings();   // what was not kept
    void Save();                // all that its end would save, and tells once what was not kept
    void SaveInIdleTime();      // the settings, from time to time: not every host ends well
    void SessionEnds();         // of the user: the host may be gone at any moment

private:
    static TModuleEditors MakeModuleEditors();
    std::unique_ptr<TLWQSettingsStore> LoadAllSettings(const TProductHost&);
    enum TSaved : uint8_t { svSettings, svWithModules };
    TLines SaveGuarded(TSaved);
    void SaveAndTell(TSaved);

    TLiveMetrics LiveMetrics;
    TModuleCache Cache;
    TModCacheCodeItemModel CodeItemModel;
    TLWQSpellChecker SpellChecker;
    TCodeSnippetStores CodeSnippets;
    TCodeTemplates Templates;
    TTypePresetStore TypePresets;
    TKnownTypeNames TypeNames;
    TEntityDialogs Dialogs;
    TDocParsers Documentation;
    TUsesDialog UsesDialog;
    TProductCommandDialogs CommandDialogs{[this] { return SaveAllSettings(); }};
    TCodeWizardTools Wizards;
    TLWQFavoritesStore Favorites;
    TORVELOptionsObserver ImageStyle;
    const std::unique_ptr<TLWQSettingsStore> Settings;   // null in a host that the product does not know
    TNavigationLogger NavigationLogger;
    TTopModuleTracker FrontModule;
    TFavoriteMarks FavoriteMarks;
    TCurrentEntityTracker CurrentEntity;
    TLWQHistoryManager NavigationHistory;
    TMethodSampler MethodSampler;
    TIdentifierSearcher IdentifierSearcher;
    const std::unique_ptr<TEditorToolsDataModule> Commands;
    std::chrono::milliseconds LastSave = Clock().Ticks();
    std::set<std::wstring> ToldLost;
};

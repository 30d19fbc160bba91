#pragma once
#include "indexer/index/SourceIndex.h"
#include "indexer/IndexerViewer.h"
#include "ui/toolbars/Panels.h"
#include <deque>

// By their names the settings keep the keys of these commands, and the toolbar their order.
enum TIndexerCommand : uint8_t {
    WordAtCursorAction,
    SearchAction,
    OpenAction,
    ReportAction,
    ShowErrorsAction,
    CollapseAllAction,
    ExpandAllAction,
    OptionsAction,
    RefreshAction,
    RefreshViewsAction,
    ClearAction,
    NewTabAction,
    CloseTabAction,
    CloseOtherTabsAction,
    CloseAllAction,
    FocusSearchEditAction,
    FocusEditorAction,
    SingleOccurenceAction,
    PropertiesAction,
    // The user gives no keys to these.
    AutoExpandAction,
    AbortAction,
    AutoHideStatusbarAction,
    CustomizeAction
};

// Where the user types what he searches. Whole words are completed by those of the index.
class TIndexerSearchEdit : public THistoryCombo {
public:
    TIndexerSearchEdit(TControl& owner, const TSourceIndex&, const TIndexerSettings&);

protected:
    std::optional<TEditText> Complete(const TEditText&, wchar_t typed) const override;

private:
    const TSourceIndex& Index;
    const TIndexerSettings& Settings;
};

// The results of one search.
class TViewerTab : public TPage {
public:
    TViewerTab(TPageControl& owner, const TIndexerSettings&);
    TSourceIndexerViewer View;
    bool InFile = false;   // of one file, not of the index
    void Update() override;
};

// The window of the source indexer: the user types a word and sees all files and lines that have it.
class TSourceIndexerForm : public TForm {
public:
    TSourceIndexerForm();
    ~TSourceIndexerForm() override;

    void Connected();   // to its host: it knows the settings now, and the index may be built by itself
    void SaveSettings();

    void SearchFor(const std::wstring& text);
    void SearchInFile(const std::wstring& fileName, const std::wstring& text);   // in a tab of its own
    void SearchWordAtCursor();
    void StepMatch(TSearchDirection direction) { ActiveTab().View.StepMatch(direction); }
    void FocusSearchOrView();   // unless the focus is here already

    TSourceIndex Index;
    TIndexerSettings Settings;
    std::deque<TAction> Actions;   // by TIndexerCommand
    std::vector<TAction*> ActionsWithKeys();

    TSizingPanel SearchPanel{*this, 129, 241};
    TIndexerSearchEdit SearchText{SearchPanel, Index, Settings};
    TComboBox MatchMode{*this, {}, {L"Exact", L"Starts with", L"Contains", L"Ends with"}};
    TToolBar Tools{*this, {}};
    TPageControl Pages{*this};
    TStatusBar Status{*this, {{L"", 12}, {L"", 4}, {}}};

    TViewerTab& ActiveTab() { return static_cast<TViewerTab&>(*Pages.Page()); }
    bool Key(TKey) override;
    void Update() override;

private:
    // Commands
    struct TCommand;
    static std::span<const TCommand> Commands();
    void MakeActions();
    void MakeMenus();
    TMenu MenuOf(std::initializer_list<int> commands);   // Gap stands for a line between them
    void ChooseOptions();
    void RefreshIndex();
    void ReportErrors();
    void ReportSingleOccurrences();

    // Searching
    void Search();
    void SearchWhatWasEntered();
    void ShowMatches(TViewerTab&, const std::wstring& text);
    void SearchAllTabs();
    bool SearchKey(TKey);
    void FocusSearchText();
    void TypeToSearch(wchar_t);

    // Tabs
    TViewerTab& NewTab();
    void CloseTab();
    void CloseOtherTabs();
    void ClearTab();
    void TabsChanged();

    // What is seen of the index and the settings
    void ShowState();
    void ShowEmptyText(TViewerTab&);
    void ShowSettings();
    void LoadSettings(const std::wstring& key);

    std::vector<std::unique_ptr<TViewerTab>> Tabs;
    TScanState ShownState = ssNoIndex;
    std::wstring TextAtDropDown;   // of the search field
    std::wstring SettingsKey;      // empty: nothing was loaded
    TORVELOptionsObserver FontObserver{MainOptions(), [this](TORVELOptions::TChanges changes) {
                                           if (changes.Has(mcFont)) ShowSettings();
                                       }};
};
TSourceIndexerForm* SourceIndexerWindow();   // the one opened last; null: it is closed

// The commands of the indexer's window: what they are called, when they can be used, and where they stand.
#include "commands/ToolServices.h"
#include "indexer/IndexerForm.h"
#include "indexer/IndexerServices.h"
#include "session/TopModuleTracker.h"
#include "ui/toolbars/CustomizeToolbar.h"

struct TSourceIndexerForm::TCommand {
    const wchar_t* Text;
    void (*Execute)(TSourceIndexerForm&);
    const wchar_t* Hint;
    TPicture Picture = TPicture::None;
    TKey Key = 0;
};

std::span<const TSourceIndexerForm::TCommand> TSourceIndexerForm::Commands() {
    using T = TSourceIndexerForm;
    static const TCommand commands[] = {
        {L"Search word at cursor", [](T& form) { form.SearchWordAtCursor(); },
         L"@Search at cursor|Search the word at IDE editor cursor", TPicture::AtCursor},
        {L"Search", [](T& form) { form.Search(); }, L"@Search|Search identifier in index", TPicture::ModuleSearch,
         kCtrl | 'F'},
        {L"Open", [](T& form) { form.ActiveTab().View.GoToCurrent(); }, L"@Open|Open search match in IDE",
         TPicture::OpenUnit},
        {L"Report...", [](T& form) { form.ActiveTab().View.Report(); },
         L"@Report...|Writes all matches to a printer, a file, a preview or the clipboard", TPicture::ModuleStrings,
         kCtrl | 'P'},
        {L"Show Errors", [](T& form) { form.ReportErrors(); },
         L"@Show Errors|Writes the errors of the last scan to a printer, a file, a preview or the clipboard",
         TPicture::Error},
        {L"Collapse All", [](T& form) { form.ActiveTab().View.CloseAllFiles(); },
         L"@Collapse All|Collapse all search matches", TPicture::Collapse, kCtrl | kLeft},
        {L"Expand all", [](T& form) { form.ActiveTab().View.OpenAllFiles(); }, L"@Expand all|Expand all search matches",
         TPicture::ConvertWith, kCtrl | kRight},

        {L"Options...", [](T& form) { form.ChooseOptions(); },
         L"@Options...|Asks what is to be indexed, and then rebuilds the index", TPicture::Options, kShift | kF5},
        {L"Refresh Index", [](T& form) { form.RefreshIndex(); },
         L"@Refresh index|Rebuilds the index with the current settings", TPicture::Refresh},
        {L"Refresh matches", [](T& form) { form.SearchAllTabs(); },
         L"@Refresh matches|Searches again for all tabs, also with another match mode. The index is not rebuilt, so "
         L"files that are not yet listed are not found.",
         TPicture::SyncDeclaration},
        {L"Clear", [](T& form) { form.ClearTab(); }, L"@Clear|Clear all Search Matches in active Tab",
         TPicture::NoSelection, kCtrl | kDelete},

        {L"New Tab",
         [](T& form) {
             form.NewTab();
             form.FocusSearchText();
         },
         L"@New Tab|Open new Search Tab", TPicture::Add, kCtrl | 'T'},
        {L"Close Tab", [](T& form) { form.CloseTab(); }, L"@Close Tab|Close Search tab", TPicture::Close, kCtrl | kF4},
        {L"Close other Tabs", [](T& form) { form.CloseOtherTabs(); },
         L"@Close other Tabs|Closes all Search Tabs except the active one."},
        {L"Close all Tabs",
         [](T& form) {
             form.CloseOtherTabs();
             form.ClearTab();
         },
         L"@Close all|Close all Search Tabs",
         {},
         kCtrl | 'Q'},

        {L"Focus Search Edit",
         [](T& form) { form.FocusSearchText(); },
         L"@Focus Search Edit|Sets focus to the Search Edit",
         {},
         kCtrl | kAlt | 'S'},
        {L"Focus Editor",
         [](T&) { FrontModule().EditorInterface().FocusEditor(); },
         L"@Focus Editor|Focus the IDE source editor",
         {},
         kEscape},
        {L"Single occurrence report", [](T& form) { form.ReportSingleOccurrences(); },
         L"@Single occurrence report|Lists the words that only the file in the editor has"},
        {L"Properties...", [](T&) { CommandDialogs().ShowOptions(L"IndexerShortcuts"); },
         L"@Properties...|Show Source Indexer settings"},

        {L"Auto Expand", [](T& form) { form.Settings.AutoExpand ^= true; },
         L"@Auto Expand|Shows the matches in a file as soon as it is selected"},
        {L"Cancel", [](T& form) { form.Index.Cancel(); },
         L"@Cancel|Ends the scan. What was read until then can be searched.", TPicture::CancelChanges},
        {L"Auto hide status bar",
         [](T& form) {
             form.Settings.AutoHideStatusBar ^= true;
             form.ShowState();
         },
         L"@Auto hide status bar|Shows the status bar only during a scan"},
        {L"Customize...", [](T& form) { CustomizeToolbar(form.Tools); },
         L"@Customize...|Chooses the commands on this toolbar"},
    };
    return commands;
}

void TSourceIndexerForm::MakeActions() {
    for (auto& command : Commands()) {
        auto& action = Actions.emplace_back(
            *this, command.Text, command.Key, [this, execute = command.Execute] { execute(*this); }, command.Picture,
            command.Hint);
        action.Name = ValueNames<TIndexerCommand>()[Actions.size() - 1];
    }
}

std::vector<TAction*> TSourceIndexerForm::ActionsWithKeys() {
    std::vector<TAction*> actions;
    for (size_t command = 0; command < AutoExpandAction; command++)
        actions.push_back(&Actions[command]);
    return actions;
}

TMenu TSourceIndexerForm::MenuOf(std::initializer_list<int> commands) {
    TMenu menu;
    for (int command : commands)
        menu.push_back(command < 0 ? Line : TItem(Actions[size_t(command)]));
    return menu;
}

static constexpr int NextGroup = -1;

void TSourceIndexerForm::MakeMenus() {
    // The toolbar
    TMenu items = MenuOf({AbortAction, NextGroup, WordAtCursorAction, SearchAction, NextGroup});
    items.insert(items.end(), {SearchPanel, Line, MatchMode, Line});
    auto more = MenuOf({OptionsAction, RefreshAction, NextGroup, RefreshViewsAction, ClearAction, NextGroup, OpenAction,
                        ReportAction, ShowErrorsAction, ExpandAllAction, CollapseAllAction, NextGroup, NewTabAction,
                        CloseTabAction, CloseOtherTabsAction});
    items.insert(items.end(), more.begin(), more.end());
    for (auto& item : items)
        for (int hidden : {AbortAction, ReportAction, ExpandAllAction, CollapseAllAction, CloseOtherTabsAction})
            if (item.Action == &Actions[size_t(hidden)]) item.Hidden = true;
    Tools.SetItems(std::move(items));
    Tools.Register(3, L"SourceIndexerForm.SearchTools");

    // Its own menu
    auto shrinks = [this](const wchar_t* text, TToolbarShrinkMode mode) {
        return TItem(text, [=, this] {
            Settings.ToolbarShrinkMode = mode;
            ShowSettings();
        });
    };
    const TItem wrap = shrinks(L"Wrap", tbsmWrap), chevron = shrinks(L"Chevron", tbsmChevron);
    Tools.OnMenu = [=, this] {
        wrap.Action->Checked = Tools.Wraps;
        chevron.Action->Checked = !Tools.Wraps;
    };
    Tools.Menu = MenuOf({CustomizeAction, AutoHideStatusbarAction});
    Tools.Menu.insert(Tools.Menu.begin() + 1, TItem(L"Shrink mode", {}, {wrap, chevron}));

    // The tabs'
    static constexpr const wchar_t* sides[] = {L"Top", L"Bottom", L"Left", L"Right"};
    TMenu positions;
    for (auto side : {tpTop, tpBottom, tpLeft, tpRight})
        positions.emplace_back(sides[side], [=, this] {
            Settings.TabPosition = side;
            ShowSettings();
        });
    Pages.OnMenu = [=, this] {
        for (auto& position : positions)
            position.Action->Checked = &position - positions.data() == Settings.TabPosition;
    };
    const TMenu tabs = MenuOf({NewTabAction, CloseTabAction, CloseOtherTabsAction, CloseAllAction});
    Pages.Menu = tabs;
    Pages.Menu.insert(Pages.Menu.end(), {Line, TItem(L"Position", {}, positions)});

    // That of the results
    Menu = MenuOf({WordAtCursorAction,
                   SearchAction,
                   OpenAction,
                   ReportAction,
                   ShowErrorsAction,
                   NextGroup,
                   CollapseAllAction,
                   ExpandAllAction,
                   AutoExpandAction,
                   NextGroup,
                   OptionsAction,
                   RefreshAction,
                   AbortAction,
                   NextGroup,
                   RefreshViewsAction,
                   ClearAction,
                   NextGroup,
                   AutoHideStatusbarAction,
                   FocusSearchEditAction,
                   FocusEditorAction,
                   PropertiesAction});
    Menu.insert(Menu.end() - 4, TItem(L"Tabs", {}, tabs));
}

void TSourceIndexerForm::Update() {
    const bool idle = !Index.IsScanning(), hasHost = SourceIndexerServices().CanOpenFiles();
    const bool hasErrors = !Index.Words().Errors.empty();
    Actions[SearchAction].Enabled = idle && !IsBlank(SearchText.Text) && Index.Words().WordCount();
    Actions[OpenAction].Enabled = hasHost && *ActiveTab().View.Selected;
    Actions[WordAtCursorAction].Visible = hasHost;
    for (int command : {WordAtCursorAction, RefreshAction, OptionsAction, RefreshViewsAction, SingleOccurenceAction})
        Actions[size_t(command)].Enabled = idle;
    Actions[ShowErrorsAction].Visible = idle && hasErrors;
    Actions[AbortAction].Enabled = Index.CanCancel();
    Actions[CloseOtherTabsAction].Enabled = Tabs.size() > 1;
    Actions[AutoExpandAction].Checked = Settings.AutoExpand;
    Actions[AutoHideStatusbarAction].Checked = Settings.AutoHideStatusBar;
    TForm::Update();
}

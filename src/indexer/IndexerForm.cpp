#include "indexer/IndexerForm.h"
#include "indexer/IndexerServices.h"
#include "indexer/ScanOptionsForm.h"
#include "rtl/settings/Registry.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include "session/TopModuleTracker.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "ui/report/Report.h"

// The field

TIndexerSearchEdit::TIndexerSearchEdit(TControl& owner, const TSourceIndex& index, const TIndexerSettings& settings)
    : THistoryCombo(owner, {}, L"IndexerSearchText"), Index(index), Settings(settings) {
    Hint = L"Search identifier (Enter)";
    DropDownCount = 24;
    Chars = 3;
}

// Whoever searches parts of words would search something else with the rest of one.
std::optional<TEditText> TIndexerSearchEdit::Complete(const TEditText& text, wchar_t typed) const {
    auto& words = Index.Words();
    const int next = words.FirstWordFrom(text.Text.substr(0, text.SelStart) + typed);
    if (Settings.MatchMode != iimExact || next == words.WordCount()) return {};
    return CompleteTyped(text, typed, {std::wstring(words.Word(next))}, words.CaseSensitive());
}

// The window

// Until the user has chosen what is indexed
static std::wstring FolderOfProduct() { return ExtractFilePath(Folders().ThisModule()); }

static TSourceIndexerForm* OpenWindow = nullptr;
TSourceIndexerForm* SourceIndexerWindow() { return OpenWindow; }

TSourceIndexerForm::~TSourceIndexerForm() {
    if (OpenWindow == this) OpenWindow = nullptr;
}

TSourceIndexerForm::TSourceIndexerForm() : TForm(L"Source Indexer") {
    OpenWindow = this;
    SearchPanel.Name = L"SearchPanel";
    SearchPanel.Layout = Column(SearchText);
    MatchMode.Name = L"MatchMode";
    MatchMode.Hint = L"@Match mode|Exact: \"Order\" finds Order.\r\nStarts with: \"Order\" finds OrderList.\r\n"
                     L"Contains: \"Order\" finds FirstOrderDate.\r\nEnds with: \"Order\" finds NewOrder.\r\n"
                     L"Contains and Ends with take longer in a large index.";
    Layout = Column(Tools, Pages, Status);
    MakeActions();
    MakeMenus();

    SearchText.OnDropDown = [this] {
        SearchText.LoadHistory();
        TextAtDropDown = SearchText.Text;
    };
    SearchText.OnChosen = [this] {
        if (SearchText.Text != TextAtDropDown) Actions[SearchAction].Execute();
    };
    MatchMode.OnChange = [this] {
        Settings.MatchMode = TIdentifierMatchMode(*MatchMode.ItemIndex);
        SearchAllTabs();
    };
    Pages.CanDrag = true;
    Pages.OnChange = [this] {   // the focus isn't left behind on a page that can't be seen
        if (HasFocus && Focused && !Focused->Usable()) ActiveTab().View.SetFocus();
    };
    Pages.OnTabDoubleClick = [this] { CloseTab(); };
    Status.OnPanelClick = [this](int panel) {
        if (panel == 0) Actions[AbortAction].Execute();
        if (panel == 1 && Actions[ShowErrorsAction].Visible) ReportErrors();
    };
    Index.OnChange = [this] {
        if (Index.State() == ShownState) return Status.SetText(2, Index.Message());
        Happened([this] { ShowState(); });
    };
    Index.OnDone = [this] {
        SearchAllTabs();
        if (ActiveTab().View.Searched().Text.empty()) SearchWhatWasEntered();   // during the scan
    };
    Index.Options.SearchPath = FolderOfProduct();
    NewTab();
    Focused = &SearchText;
    ShowSettings();
    Bounds = {0, 0, Desktop->Scaled(614), Desktop->Scaled(393)};
}

void TSourceIndexerForm::FocusSearchOrView() {
    if (HasFocus && Focused && Focused->Usable()) return;
    if (ActiveTab().View.RowCount())
        ActiveTab().View.SetFocus();
    else
        FocusSearchText();
}

bool TSourceIndexerForm::Key(TKey key) {
    if (KeyControl() == &SearchText && SearchKey(key)) return true;
    if (KeyControl() == &MatchMode && (key == kEnter || key == kSpace)) {
        ActiveTab().View.SetFocus();
        return true;
    }
    return TForm::Key(key);
}

bool TSourceIndexerForm::SearchKey(TKey key) {
    switch (key) {
    case kEnter:
    case kSpace: Actions[SearchAction].Execute(); return true;
    case kDown: ActiveTab().View.SetFocus(); return true;
    case kUp: Actions[FocusEditorAction].Execute(); return true;
    default: return false;
    }
}

void TSourceIndexerForm::FocusSearchText() {
    SearchText.SetFocus();
    SearchText.SelectAll();
}

void TSourceIndexerForm::TypeToSearch(wchar_t typed) {
    if (!SearchText.IsFocused()) FocusSearchText();   // an input method sends several letters at once
    if (!SearchText.Char(typed)) SearchText.Insert({typed});
}

// Searching

void TSourceIndexerForm::Search() {
    SearchText.AddTextToHistory();
    auto& tab = ActiveTab();
    tab.InFile = false;
    ShowMatches(tab, Trim(*SearchText.Text));
    tab.View.SetFocus();
}

void TSourceIndexerForm::SearchWhatWasEntered() {
    UpdateAll();
    if (!Actions[SearchAction].Enabled || ActiveTab().InFile) return;
    Happened([this] { ShowMatches(ActiveTab(), Trim(*SearchText.Text)); });
}

void TSourceIndexerForm::ShowMatches(TViewerTab& tab, const std::wstring& text) {
    if (Index.IsScanning() || text.empty()) return;
    TWordSearch search{text, Settings.MatchMode, Index.Options.CaseSensitive, Index.Options.LanguageMode};
    if (tab.InFile) {
        tab.View.SearchAgain(search);
        return ShowEmptyText(tab);
    }
    auto& words = Index.Words();
    search.CaseSensitive = words.CaseSensitive();
    TLines files;
    for (const uint32_t file : words.Search(text, search.Mode))
        files.push_back(words.Files[file]);
    tab.View.ShowFiles(files, search);
    ShowEmptyText(tab);
}

void TSourceIndexerForm::SearchAllTabs() {
    Happened([this] {
        for (auto& tab : Tabs)
            ShowMatches(*tab, tab->View.Searched().Text);
    });
}

void TSourceIndexerForm::SearchFor(const std::wstring& text) {
    if (IsBlank(text)) return;
    SearchText.Text = Trim(text);
    Happened([this] { Actions[SearchAction].Execute(); });
}

void TSourceIndexerForm::SearchWordAtCursor() { SearchFor(FrontModule().EditorInterface().GetSelText()); }

// One that was never saved exists in the host.
void TSourceIndexerForm::SearchInFile(const std::wstring& fileName, const std::wstring& text) {
    const bool exists = FileExists(fileName) || ModuleTexts().IsOpenInHost(fileName);
    if (IsBlank(text) || !exists) return;
    auto& tab = NewTab();
    tab.InFile = true;
    Happened([&] {
        tab.View.ShowFiles({fileName},
                           {Trim(text), Settings.MatchMode, Index.Options.CaseSensitive, Index.Options.LanguageMode});
        ShowEmptyText(tab);
    });
}

// Tabs

TViewerTab::TViewerTab(TPageControl& owner, const TIndexerSettings& settings)
    : TPage(owner, {}), View(*this, settings) {
    Layout = Column(View);
}

void TViewerTab::Update() {
    auto& text = View.Searched().Text;
    Text = (text.empty() ? L"<empty>" : text) + (InFile ? L" *" : L"");
    TPage::Update();
}

TViewerTab& TSourceIndexerForm::NewTab() {
    auto& tab = *Tabs.emplace_back(std::make_unique<TViewerTab>(Pages, Settings));
    tab.View.Menu = Menu;
    tab.View.Font = UserFont();
    tab.View.OnType = [this](wchar_t typed) { TypeToSearch(typed); };
    Pages.Open(tab);
    TabsChanged();
    return tab;
}

void TSourceIndexerForm::CloseTab() {
    if (Tabs.size() == 1) return ClearTab();
    auto* closed = &ActiveTab();
    Pages.Remove(*closed);
    std::erase_if(Tabs, [&](auto& tab) { return tab.get() == closed; });
    TabsChanged();
}

void TSourceIndexerForm::CloseOtherTabs() {
    auto* kept = &ActiveTab();
    for (auto& tab : Tabs)
        if (tab.get() != kept) Pages.Remove(*tab);
    std::erase_if(Tabs, [&](auto& tab) { return tab.get() != kept; });
    TabsChanged();
}

void TSourceIndexerForm::ClearTab() {
    SearchText.Text = L"";
    ActiveTab().InFile = false;
    ActiveTab().View.ShowFiles({}, {});
    ShowEmptyText(ActiveTab());
}

void TSourceIndexerForm::TabsChanged() {
    Pages.HasTabs = Tabs.size() > 1;
    if (Tabs.size() == 1) SearchText.Text = ActiveTab().View.Searched().Text;
    if (!Focused) ActiveTab().View.SetFocus();   // it was in a tab that has gone
    ShowState();
}

// The index

static bool IsChosen(const TSourceIndexerScanOptions& options) { return options.SearchPath != FolderOfProduct(); }

// Who has never chosen what is indexed starts from the file in front of him.
static void ProposeFrontModule(TSourceIndexerScanOptions& options) {
    const auto file = SourceIndexerServices().GetTopModule();
    if (file.empty() || IsChosen(options)) return;
    options.SearchPath = ExtractFilePath(file);
    if (LanguageOfFile(file) == lanCSharp) options.FileType = L"*.cs";
}

void TSourceIndexerForm::ChooseOptions() {
    if (Index.IsScanning()) return;
    Index.Cancel();
    auto options = Index.Options;
    ProposeFrontModule(options);
    if (TSourceIndexerOptionsForm(options).ShowModal() != mrOk) return;
    Index.Options = options;
    Index.Rebuild();
}

void TSourceIndexerForm::RefreshIndex() {
    if (Index.State() == ssNoIndex && !IsChosen(Index.Options)) return ChooseOptions();
    Index.Rebuild();
}

static std::wstring FirstErrors(const TLines& errors) {
    constexpr size_t most = 10;
    TLines first(errors.begin(), errors.begin() + std::ptrdiff_t(std::min(errors.size(), most)));
    if (errors.size() > most) first.push_back(Format(L"More errors... total %d.", errors.size()));
    return L"@Scan errors|" + JoinStrings(first, L"\r\n");
}

struct TStateLook {
    const wchar_t *Name, *Text;   // in the status bar, and in place of matches
};
static constexpr TStateLook StateLooks[] = {
    {L"No index", L"No index available. Click \"Options\" to build index"},
    {L"Cancel", L"Counting down for auto scan..."},
    {L"Cancel", L"Scanning..."},
    {L"Aborting", L"Aborting..."},
    {L"Aborted", L"Partial index available\r\nEnter search string..."},
    {L"Ready", L"Enter search string..."},
};
static_assert(std::size(StateLooks) == ssReady + 1);

void TSourceIndexerForm::ShowEmptyText(TViewerTab& tab) {
    std::wstring text = StateLooks[ShownState].Text;
    const auto& searched = tab.View.Searched().Text;
    const bool hasIndex = ShownState == ssAborted || ShownState == ssReady;
    if (!searched.empty() && (hasIndex || tab.InFile))
        text = Format(L"%s not found", searched);
    else if (ShownState == ssReady && !Index.Words().WordCount())
        text = L"The index has no words. Click \"Options\" to choose other files";
    if (tab.View.EmptyText == text) return;
    tab.View.EmptyText = text;
    tab.View.Changed(TAspect::Color);
}

void TSourceIndexerForm::ShowState() {
    ShownState = Index.State();
    const auto& look = StateLooks[ShownState];
    const TLines& errors = Index.Words().Errors;
    Status.Panels = std::vector<TStatusBar::TPanel>{{.Text = look.Name, .Chars = 12, .IsButton = Index.CanCancel()},
                                                    {.Chars = 4,
                                                     .Hint = errors.empty() ? L"" : FirstErrors(errors),
                                                     .Picture = errors.empty() ? TPicture::None : TPicture::Error,
                                                     .IsButton = !errors.empty()},
                                                    {.Text = Index.Message()}};
    const bool isBusy = Index.CanCancel() || Index.State() == ssAborting;
    Status.Visible = isBusy || !Settings.AutoHideStatusBar;
    for (auto& tab : Tabs) {
        tab->View.IsWaiting = Index.IsScanning();
        ShowEmptyText(*tab);
    }
}

void TSourceIndexerForm::ReportErrors() {
    const auto report = ExecuteTextOutDialog(L"Scan errors", L"Source Indexer");
    if (!report) return;
    for (auto& error : Index.Words().Errors)
        report->WriteLine(error);
}

void TSourceIndexerForm::ReportSingleOccurrences() {
    const auto front = SourceIndexerServices().GetTopModule();
    if (front.empty()) return;
    const auto report = ExecuteTextOutDialog(L"Single occurrences", L"Source Indexer");
    if (!report) return;
    auto& words = Index.Words();
    for (int word = words.WordCount() - 1; word >= 0; word--) {
        const auto files = words.FilesOf(word);
        if (files.size() == 1 && SameLetters(words.Files[files[0]], front))
            report->WriteLine(Format(L"%s  in  %s", words.Word(word), front));
    }
}

// Settings

void TSourceIndexerForm::Connected() {
    const auto key = SourceIndexerServices().GetRegistryKey();
    if (!key.empty() && SettingsKey.empty()) LoadSettings(key);
    Index.CountDown();
}

void TSourceIndexerForm::LoadSettings(const std::wstring& key) {
    const TRegistryStore store(key);
    LoadProperties(Settings, store, {});
    LoadProperties(Index.Options, store, {});
    const auto keys = TRegistryStore(key + L"\\ShortcutsEx").Exists() ? L"ShortcutsEx" : L"Shortcuts";
    for (auto* action : ActionsWithKeys())
        if (auto stored = store.Find(keys, action->Name)) action->ShortCut = StoredTextToShortCut(*stored);
    SettingsKey = key;
    ShowSettings();
}

void TSourceIndexerForm::SaveSettings() {
    if (SettingsKey.empty()) return;
    TRegistryStore store(SettingsKey);
    Settings.SearchWidth = SearchPanel.Width;
    SaveProperties(Settings, store, {});
    SaveProperties(Index.Options, store, {});
    for (auto* action : ActionsWithKeys())
        store.WriteString(L"ShortcutsEx", action->Name, ShortCutToStoredText(action->ShortCut));
}

void TSourceIndexerForm::ShowSettings() {
    MatchMode.ItemIndex = Settings.MatchMode;
    SearchPanel.Width = std::clamp(Settings.SearchWidth, 41, SearchPanel.Most);
    Pages.SetTabSide(TTabSide(Settings.TabPosition));
    Tools.Wraps = Settings.ToolbarShrinkMode == tbsmWrap;
    for (auto* control : All())
        control->Font = UserFont();
    ShowState();
}

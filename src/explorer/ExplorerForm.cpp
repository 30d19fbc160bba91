#include "explorer/ExplorerForm.h"
#include "engine/editor/EntityCommands.h"
#include "explorer/Explorers.h"
#include "explorer/hints/MetricsNode.h"
#include "explorer/hints/SortingHints.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleCache.h"

// What comes back when the user returns to a module.
struct TExplorerModuleState : TModuleViewState {
    TTreePast Contents;
};

TLWExplorerForm::TLWExplorerForm()
    : TForm(L"Explorer"), OptionsObserver(MainOptions(), [this](auto changes) { OptionsChanged(changes); }) {
    Style = TStyle::Embedded;
    Contents.EmptyText = L"no source file";
    Contents.DoubleClickExpands = false;
    ModuleName.Cut = TLabel::TCut::Path;
    Location.OnClick = [this] { LocateEditorPos(TLocate::Command); };
    Split.Keeps = SplitAcross.Keeps = TSplitter::TKeeps::First;
    Split.Part = SplitAcross.Part = 333;
    Split.Size = SplitAcross.Size = Desktop->Scaled(ExplorerFormState().Splitter);
    MakePanes();
    EntityObserver.emplace(CurrentEntityTracker().OnEntityChanged, [this](auto& info) { ShowLocation(info); });
    ArrangeViews();

    Contents.SpokenName = L"Types";
    Members.SpokenName = L"Members";
    Contents.OnClick = [this] {
        if (Chosen() && Chosen()->Kind != nkModuleSearch) ForgetSearch(sbsContents);
        const TKey held = Desktop->Held();
        if ((held & (kCtrl | kAlt)) == (kCtrl | kAlt)) return Actions.Execute(L"SelectClassCodeAction");
        if (!(held & kAlt)) GoToChosen(TFocus::Stays);
    };
    Contents.OnChange = [this] {
        ShowOtherMembers();
        Contents.OnClick();
    };
    Contents.Menu = Actions.ContentsMenu();
    Contents.OnDoubleClick = [this] {
        const bool partOfModule = Chosen() && Chosen()->Kind == nkItem && ChosenItem()->Kind == ckModule;
        if (partOfModule)
            return GoToLine(*Chosen()->Item, Chosen()->Item->LineNr, TFocus::Stays);   // it can't be edited
        Actions.Execute(L"EditClassAction");
    };
    Contents.OnActivate = [this] { GoToChosen(TFocus::ToEditor); };
    Contents.OnEdit = [this](bool& may) { may = MayRename(ChosenItem()); };
    Contents.OnEditText = [this](std::wstring& text) {
        if (auto* item = ChosenItem()) text = item->Name;   // meanwhile its row may have become a mere name
    };
    Contents.OnRename = [this](const std::wstring& name) {
        Rename(L"RenameClassAction", &TLWExplorerForm::ChosenItem, name);
    };

    Members.OnClick = Members.OnChange = [this] {
        const TKey held = Desktop->Held();
        if ((held & (kCtrl | kAlt)) == (kCtrl | kAlt))
            Actions.Execute(L"SelectCodeAction");
        else
            GoToMember(!(held & kAlt), TFocus::Stays);
        ForgetSearch(sbsDetails);
    };
    Contents.CanDrag = Members.CanDrag = true;
    Contents.OnDragOver = [this](TDrag& drag) { DragOverContents(drag); };
    Contents.OnDrop = [this](TDrag& drag) { DropOnContents(drag); };
    Members.OnDragOver = [this](TDrag& drag) { DragOverMembers(drag); };
    Members.OnDrop = [this](TDrag& drag) { DropOnMembers(drag); };

    Members.Menu = Actions.MembersMenu();
    Members.OnDoubleClick = [this] {
        if (ShowsMessages()) return GoToMember(true, TFocus::ToEditor);
        Actions.Execute(L"EditMemberAction");
    };
    Members.OnActivate = [this] { GoToMember(true, TFocus::ToEditor); };
    Members.OnEdit = [this](bool& may) { may = MayRename(Members.Focused()); };
    Members.OnEditText = [this](std::wstring& text) { text = Members.Focused()->Name; };
    Members.OnRename = [this](const std::wstring& name) {
        Rename(L"RenameMemberAction", &TLWExplorerForm::ChosenMember, name);
    };
    Members.OnHint = [this](int row, THint& hint) {
        auto& rows = Members.Cache().Rows;
        if (size_t(row) < rows.size()) hint.Text = rows[size_t(row)].Item->GetDeclaration();
    };

    Search.OnChange = [this] {
        Mode = rmOff;
        Members.ScrollTo(0);   // where the matches begin
        FillMembers();
        if (Search.Text->empty()) Members.Reveal(Members.Current());
        SearchTimer.SetEnabled(!Search.Text->empty());
    };
    SearchTimer.SetInterval(int(TTimerPool::TickInterval.count()));
    OnDropFiles = [](const TLines& files, TPoint, bool& taken) {
        for (auto& file : files)
            FrontModule().EditorInterface().OpenModule(file);
        taken = true;
    };
    OnFocus = [this](bool inside) {
        Active = inside;
        if (!inside) return;
        TopModuleTracker().Attach();   // or the module would arrive while he types into the search, and clear it
        Explorers().Use(*this);
    };
    Explorers().Add(*this);
    StateChanged({});
    OptionsChanged({mcFont, mcContDispOpts, mcToolbars});
    ShowLocation(CurrentEntityTracker().Current());
    Focused = &Contents;
}

TLWExplorerForm::~TLWExplorerForm() {
    RememberLayout();
    Explorers().Remove(*this);
}

void TLWExplorerForm::TLocation::DoubleClick(TPoint) {
    FrontModule().EnsureModuleCurrent();
    EditEntityAtCursor(FrontModule().GetModuleEditor());
}

// The picture of a name that is declared elsewhere leads there.
void TLWExplorerForm::TContents::Press(TPoint p, TKey held) {
    TTreeView::Press(p, held);
    const int row = RowAt(p);
    if (row < 0) return;
    const auto picture = EntryOf(row).Picture;
    const bool isName = picture == TPicture::Ancestor || picture == TPicture::SupportedInterface;
    if (!isName || !LabelRect(row).Holds(p) || TextRect(row).Holds(p)) return;
    Leave();   // nothing is dragged
    DoubleClick(p);
}

bool TLWExplorerForm::Key(TKey key) {
    const bool searchIsOver = Focused == &Search && Search.Text->empty();
    const bool inView = Focused == &Contents || Focused == &Members || searchIsOver || IsInPane(Focused);
    if (key == kEscape && inView && MainOptions().EscapeFocussesEditor) {
        FocusEditor();
        return true;
    }
    const bool cancels = key == kEscape && (Contents.IsEditing() || Members.IsEditing());
    PassesBy = (key & ~kShift) == kTab;
    const bool taken = TForm::Key(key);
    PassesBy = false;
    if (cancels) OnRenameCancelled();
    return taken;
}

// What was searched is found, and the user goes on somewhere else.
void TLWExplorerForm::ForgetSearch(TSearchBarSource source) {
    if (Search.Text->empty() || !MainOptions().AutoClearSearchBar->Has(source)) return;
    ClearSearch();
}

void TLWExplorerForm::ClearSearch() {
    if (Search.Text->empty()) return;
    Search.Text = L"";
    SearchTimer.SetEnabled(false);
    FillMembers();
}

void TLWExplorerForm::FocusEditor() {
    ForgetSearch(sbsEditor);
    const bool hasSearched = Chosen() && Chosen()->Kind == nkModuleSearch && Search.Text->empty();
    if (hasSearched && MainOptions().AutoSyncExplorer) Happened([this] { LocateEditorPos(TLocate::Auto); });
    FrontModule().EditorInterface().FocusEditor();   // a host that hides its panes may destroy this form now
}

// What changes

void TLWExplorerForm::ModuleEvent(TModuleEvent event) {
    switch (event) {
    case meDetaching: Shown = nullptr; return RememberView();
    case meRefreshed: KeepUp(); break;
    case meAttached: RecallView(); break;
    case meEditEnded:
        KeepUp();
        ApplyEditResult();
        break;
    case meFavoritesChanged: FillMembers(); break;
    default: return;
    }
    UpdateAll();
}

void TLWExplorerForm::ShowFont() {
    auto font = UserFont();
    Contents.Font = font;
    Members.Font = font;
    font.Bold = !MainOptions().ClassesDisplayOptions->Has(cdDefaultFont);
    ModuleName.Font = font;
    Location.Font = font;
}

void TLWExplorerForm::OptionsChanged(TORVELOptions::TChanges changes) {
    auto& options = MainOptions();
    ShowFont();
    ModuleName.Visible = options.ClassesDisplayOptions->Has(cdShowModuleName);
    Location.Visible = options.ClassesDisplayOptions->Has(cdShowLocation);
    if (changes.Has(mcToolbars)) ToolbarsChanged();
    if (changes.Has(mcLayout)) LayoutChanged();
    if (changes.Has(mcDocPane)) PaneWanted();
    const TORVELOptions::TChanges tree{mcContDispMode, mcContDispOpts, mcRebuildContents};
    const TORVELOptions::TChanges members{mcDetSorting, mcDetDispOpts, mcMemberFilter, mcDesignerRestrictions};
    if (changes * tree) return Refresh();
    if (changes * members) ApplyFilter();
}

void TLWExplorerForm::StateChanged(TExplorerFormState::TChanges changes) {
    Filters.Update();
    MembersFilterbar.Update();
    if (changes.Has(ecTree)) return Refresh();
    if (changes.Has(ecMembers)) ApplyFilter();
}

// Observers hear of a new model when the main thread is idle. Whoever needs it before that comes here.
void TLWExplorerForm::KeepUp() {
    if (Shown != &FrontModule().GetModuleItem()) Refresh();
}

void TLWExplorerForm::EnsureCurrent() {
    FrontModule().EnsureModuleCurrent();
    KeepUp();
}

void TLWExplorerForm::Refresh() {
    if (Mode == rmImplementations && FrontModule().GetModuleItem().IsCSharp()) Mode = rmOff;   // it has no such order
    RebuildContents();
    if (Active && !Chosen()) LocateEditorPos(TLocate::Auto);   // what he had selected here was undone
    FillMembers();
    if (IsNew && FrontModule().HasCurrentModule()) ShowDefaultClass();
}

TContentsView TLWExplorerForm::ContentsView() const {
    auto& options = MainOptions();
    return {.Mode = options.ContentsDisplayMode,
            .QualifyNestedClasses = options.QualifyNestedClasses(),
            .Ancestors = ExplorerFormState().ShowAncestors,
            .Interfaces = ExplorerFormState().ShowInterfaceSupport,
            .Regions = ExplorerFormState().ShowContainedRegions,
            .ModuleSubItems = options.ModuleSubItems};
}

static const wchar_t* CategoryOf(TMessageKind severity) {
    if (severity == msgError) return L"Parsing Errors";
    return severity == msgWarning ? L"Parsing Warnings" : L"Parsing Hints";
}

void TLWExplorerForm::RebuildContents() {
    auto& module = FrontModule().GetModuleItem();
    const auto* chosen = Chosen();
    const auto* entity = Shown == &module && chosen && chosen->Kind == nkItem ? chosen->Item : nullptr;
    const bool readsHints = ShowsMessages() && IsOfLiveMetrics(*chosen->Item);
    Shown = &module;
    const bool wasEmpty = Contents.RowCount() == 0;
    ParseMessages.Assign(FrontModule().GetParseMessages());
    if (!module.IsCSharp()) AddClassOrderWarnings(ParseMessages, module);
    ParseMessages.Category = CategoryOf(ParseMessages.HighestSeverity());
    DisplayErrors.ClearMessages();
    DisplayErrors.Category = L"Display Errors";
    CollectLiveMetrics(LiveMetrics, SortingHints);

    Contents.Refill([&] {
        Nodes.clear();
        TClassTreeBuilder builder(Contents.Root, Nodes, module, FrontModule().Designer(), ContentsView());
        if (module.ModuleType != mtNone) {
            builder.Build();
            if (builder.HasRecursion())
                DisplayErrors.AddMessage(L"Unable to display recursive inheritance relations", 0, msgError);
            builder.AddMessages(DisplayErrors);
        }
        builder.AddMessages(ParseMessages);
        if (module.ModuleType == mtNone) return;
        if (auto* hints = builder.AddMessages(LiveMetrics)) hints->Text = LiveMetrics.Category;
        builder.AddModuleSearch();
    });
    if (auto* node = entity ? NodeOf(*entity) : nullptr) Contents.Selected = node;   // perhaps in another order
    if (readsHints && !Chosen()) Contents.Selected = NodeOf(LiveMetrics);   // that was the last one of its group
    if (wasEmpty && !Chosen()) SelectDefaultClass();
}

// A module seen for the first time shows its classes; one that the user returns to looks as he left it.

void TLWExplorerForm::RememberView() {
    auto module = ModuleCache().FindByFileName(FrontModule().GetFileName());
    if (!module) return;
    auto state = std::make_unique<TExplorerModuleState>();
    state->Contents = Contents.Past();
    module->ViewState = std::move(state);
}

void TLWExplorerForm::RecallView() {
    auto module = ModuleCache().FindByFileName(FrontModule().GetFileName());
    auto* state = module ? dynamic_cast<TExplorerModuleState*>(module->ViewState.get()) : nullptr;
    Search.Text = L"";
    Contents.Refill([] {}, state ? state->Contents : TTreePast());
    IsNew = !state && MainOptions().SelectDefaultClass;
    Refresh();
    const bool inEntity = CurrentEntityTracker().Current().State == esFound;   // else the default class stays
    if (MainOptions().AutoSyncExplorer && (inEntity || !Chosen())) LocateEditorPos(TLocate::Auto);
}

// Members

TMemberFilter TLWExplorerForm::MemberFilter() const {
    auto filter = ExplorerFormState().Filter(Search.Typed());
    filter.Mode = Mode;
    filter.Fixed = FrontModule().GetModuleEditor().FixedItemKinds();
    return filter;
}

void TLWExplorerForm::FillMembers() {
    auto* node = Chosen();
    const bool isSearch = node && node->Kind == nkModuleSearch;
    Members.Mode = isSearch ? rmOff : Mode;   // what is found has no order in the source
    if (node && node->Kind == nkMessages) return Members.Show(static_cast<TMessagesItem&>(*node->Item));
    if (isSearch) return Members.Show(FindInModule(FrontModule().GetModuleItem(), MemberFilter()), ckModule);
    auto* container = ChosenItem();
    if (!container) return Members.Show(TDisplayCache(), ckNone);
    Members.Show(MembersOf(*container, MemberFilter(), FrontModule().Designer()), container->Kind);
}

// Some may have the names of those before.
void TLWExplorerForm::ShowOtherMembers() {
    Members.SelectNone();
    Members.ScrollTo(0);
    FillMembers();
}

void TLWExplorerForm::ApplyFilter() {
    FillMembers();
    if (Search.Text->empty() && !Active) LocateEditorPos(TLocate::Auto);
}

// Selection

const TContentsNode* TLWExplorerForm::Chosen() const {
    TTreeNode* node = Contents.Selected;
    return node && size_t(node->Item) < Nodes.size() ? &Nodes[size_t(node->Item)] : nullptr;
}

TCodeItem* TLWExplorerForm::ChosenItem() const {
    auto* node = Chosen();
    if (!node || node->Kind != nkItem) return nullptr;
    const bool partOfModule = node->Item->Kind == ckModuleSection || node->Item->Kind == ckUses;
    return partOfModule ? node->Item->GetModule() : node->Item;
}

static TTreeNode* FindNode(TTreeNode& parent, const std::function<bool(const TTreeNode&)>& fits) {
    for (auto& node : parent.Nodes) {
        if (fits(node)) return &node;
        if (auto* inner = FindNode(node, fits)) return inner;
    }
    return nullptr;
}

TTreeNode* TLWExplorerForm::NodeOf(const TCodeItem& item) {
    return FindNode(Contents.Root, [&](auto& node) { return Nodes[size_t(node.Item)].Item == &item; });
}

bool TLWExplorerForm::SelectNodeOf(const TCodeItem& item) {
    auto* node = NodeOf(item);
    if (!node) return false;
    if (Contents.Selected == node) return true;
    Contents.Selected = node;
    ShowOtherMembers();
    return true;
}

void TLWExplorerForm::SelectModuleSearch() {
    auto* node = FindNode(Contents.Root, [&](auto& each) { return Nodes[size_t(each.Item)].Kind == nkModuleSearch; });
    if (!node || Contents.Selected == node) return;
    Contents.Selected = node;
    FillMembers();   // what was selected is among them: the user may only pass by
}

// To the node around this one; a type on the first level comes from its ancestor.
void TLWExplorerForm::GoOut() {
    auto* node = *Contents.Selected;
    if (node && node->Parent != &Contents.Root) return Contents.Select(node->Parent);
    Actions.Execute(L"GotoAncestorAction");
}

// The class of the form that the module is about, or the first type.
void TLWExplorerForm::SelectDefaultClass() {
    auto& module = FrontModule().GetModuleItem();
    std::vector<TCodeItem*> types;
    module.CollectTypes(types, ClassKinds);
    SortItems(types, CompareItemPositions);
    const auto selectFirst = [&](auto fits) {
        const auto type = std::ranges::find_if(types, fits);
        return type != types.end() && SelectNodeOf(**type);
    };
    auto& designer = FrontModule().Designer();
    if (selectFirst([&](auto* type) { return type->Kind == ckClass && designer.IsDesignClass(type->Name); })) return;
    for (TCodeItems kinds : {TCodeItems(ckClass), TCodeItems(ckInterface), TCodeItems(ckRecord), ClassKinds})
        if (selectFirst([=](auto* type) { return kinds.Has(type->Kind); })) return;
    for (auto& child : module.Children)
        if (NameScopeKinds.Has(child->Kind) && SelectNodeOf(*child)) return;
    SelectNodeOf(module);
}

// Unless the user, or who opened the file for him, has done anything in it: what he types now belongs where the caret is.
void TLWExplorerForm::ShowDefaultClass() {
    IsNew = false;
    auto& editor = FrontModule().EditorInterface();
    if (editor.GetCursorPos() != TTextPos() || editor.HasSelection()) return;
    const auto module = ModuleCache().FindByFileName(FrontModule().GetFileName());
    if (!module || module->IsTouched) return;
    SelectDefaultClass();
    GoToChosen(TFocus::Stays);
}

// Renaming

bool TLWExplorerForm::CanRename(const TCodeItem& item) {
    static constexpr TCodeItems never{ckNone, ckError, ckCustom, ckModule,     ckModuleSection,
                                      ckUses, ckLWTag, ckVar,    ckVisibility, ckVariantSection};
    return !item.BadFormat && !never.Has(item.Kind) && FrontModule().GetModuleEditor().CanRenameInPlace(item) &&
           FrontModule().Designer().WhyItKeepsItsName(item).empty();
}

bool TLWExplorerForm::MayRename(const TCodeItem* item) {
    return item && FrontModule().HasCurrentModule() && CanRename(*item);
}

// Who wants to rename what belongs to the designer hears why that can't be, before he types a name.
void TLWExplorerForm::RenameMember() {
    if (auto* member = Members.Focused()) FrontModule().Designer().CheckRename(*member);
    Members.EditLabel();
}

void TLWExplorerForm::Rename(const wchar_t* command, TChosen chosen, const std::wstring& text) {
    auto* item = (this->*chosen)();
    if (!item) return;
    const auto name = Trim(text), former = item->Name;
    if (name == former) return;
    CountUse(command);
    EnsureCurrent();   // the source may have changed while he typed
    item = (this->*chosen)();
    if (!item || item->Name != former) throw EZERavuvException(former + L" is no longer there");
    item->ValidateRename(former, name);
    FrontModule().GetModuleEditor().RenameEntity(*item, former, name);
}

// The search

TLWExplorerForm::TMemberSearch::TMemberSearch(TControl& owner, TLWExplorerForm& form)
    : TSearchField(owner), Explorer(form) {
    Name = L"MemberSearchPanel";
    Chars = 12;
    Hint = L"@Member Search bar|Enter (partial) name to search entity in module.\r\nNote: member filters are active.";
    OnEnter = [this] {
        if (!Explorer.PassesBy && Explorer.SearchesModule()) Explorer.SelectModuleSearch();
    };
}

// The first letter begins the search, if nothing else has.
bool TLWExplorerForm::TMemberSearch::Char(wchar_t typed) {
    if (typed >= L' ' && Explorer.SearchesModule()) Explorer.SelectModuleSearch();
    return TSearchField::Char(typed);
}

int TLWExplorerForm::TMemberSearch::FirstMatch() const {
    auto& rows = Explorer.Members.Cache().Rows;
    const bool second = rows.size() > 1 && !MatchesSearch(rows[0].Item->Name, Typed());
    return second ? 1 : 0;
}

void TLWExplorerForm::TMemberSearch::GoToMembers(int first) {
    auto& members = Explorer.Members;
    if (members.RowCount() == 0) return;
    if (members.Current() < 0) members.Mark({first}, first);
    members.Enter();   // its commands can be used now
}

// With one match left there is nothing to choose.
void TLWExplorerForm::TMemberSearch::Take(bool declaration) {
    auto& members = Explorer.Members;
    const int first = FirstMatch();
    if (members.RowCount() != first + 1) return GoToMembers(first);
    members.Mark({first}, first);
    Explorer.GoToMember(!declaration, TFocus::ToEditor);
}

bool TLWExplorerForm::TMemberSearch::Key(TKey key) {
    const TKey plain = key & ~(kShift | kAlt);
    if (plain == kEnter) {
        Remember();
        Take(key != kEnter);
        return true;
    }
    if (key == kUp || key == kDown || key == (kCtrl | kEnd)) {
        Remember();
        GoToMembers(key == (kCtrl | kEnd) ? Explorer.Members.RowCount() - 1 : FirstMatch());
        return true;
    }
    if (key == kEscape) {   // without a text he leaves the search, and that may be the host's business
        const bool searches = !Text->empty();
        if (searches) Type(L"");
        Happened([this] { Explorer.LocateEditorPos(TLocate::Auto); });
        if (searches) return true;
    }
    return TSearchField::Key(key);
}

bool TLWExplorerForm::SearchesModule() const { return Search.Text->empty() && MainOptions().AutoModuleSearch; }

void TLWExplorerForm::FocusMemberSearch(bool wholeModule) {
    ShowSearch();
    if (wholeModule || SearchesModule()) SelectModuleSearch();
    Search.SetFocus();
    Search.SelectAll();
}

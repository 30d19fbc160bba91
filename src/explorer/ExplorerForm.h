#pragma once
#include "explorer/commands/ExplorerActions.h"
#include "explorer/ExplorerFormState.h"
#include "explorer/ExplorerTips.h"
#include "explorer/hints/MetricsNode.h"
#include "explorer/views/ContentsTree.h"
#include "explorer/views/MemberFilters.h"
#include "explorer/views/MembersList.h"
#include "explorer/views/SearchField.h"
#include "session/EntityTracker.h"
#include "ui/controls/LinkLabel.h"
#include "ui/Forms.h"
#include "ui/toolbars/Shutter.h"
#include "ui/toolbars/ToolDock.h"

// The explorer: the types of the front module as a tree, and below it the members of the selected one. The entity at the
// caret is selected here, and the caret goes to what the user selects.
class TLWExplorerForm : public TForm {
public:
    TLWExplorerForm();
    ~TLWExplorerForm();

    enum class TLocate { Auto, Command };   // an automatic one changes neither filters nor the focus
    void LocateEditorPos(TLocate, TCodeItem* entity = nullptr);   // null: the one at the caret
    void FocusMemberSearch(bool wholeModule);
    bool HasFocus() const { return Active; }
    TEvent<> OnRenameCancelled;   // by Escape, which hosts take for the way to the editor

    // Commands
    TExplorerSelection Selection() const;
    void EnsureCurrent();   // the module, and what is shown of it: first of all that a command does
    void Run(const TExplorerCommand&);
    void ChangeVisibility(TVisibility);
    void ConvertMembers(TCodeItemKind target);
    void BreakupProperty();
    void CopyMessages(bool selectedOnly) const;
    void SetRearrangeMode(TRearrangeMode);
    void ShowNextTip() { Tips.NextTip(); }

    // and what they do here
    enum class TFocus { Stays, ToEditor };
    void GoToChosen(TFocus);
    void GoToMember(bool implementation, TFocus);
    void GoTo(TCodeItem& member);
    void SelectModule();
    // In another module, too; a member of that name is selected there
    void LocateClass(const std::wstring& name, TCodeItemKind, const std::wstring& member = {});
    void Explore(const TCodeItem& type) { SelectNodeOf(type); }
    void RenameChosen() { Contents.EditLabel(); }
    void RenameMember();
    static bool CanRename(const TCodeItem&);   // in place
    void SelectAllMembers() { Members.SelectAll(); }
    TCodeItem* ActiveEntity() const;   // for the host's own tools
    std::wstring ActiveName() const;

    void GiveToolbarMenu(TToolBar&, TLWQToolbar);
    TItem ViewMenu(TExplorerPart);   // what the tree or the members show, and in which order
    static TItem OrderMembersBy();
    void Update() override;
    void RememberLayout() const;   // among the settings

private:
    // Views
    void Refresh();
    void KeepUp();
    void RebuildContents();
    void FillMembers();
    void ShowOtherMembers();   // of the node that was chosen now
    void ApplyFilter();
    TContentsView ContentsView() const;
    TMemberFilter MemberFilter() const;
    void ForgetSearch(TSearchBarSource);
    void ClearSearch();
    void ShowSearch();
    bool SearchesModule() const;   // the user wants that, wherever he is when he begins
    void FocusEditor();
    void StateChanged(TExplorerFormState::TChanges);
    void ToolbarsChanged();
    TMenu ToolbarsMenu() const;
    void Customize(TToolBar&);
    void OptionsChanged(TORVELOptions::TChanges);
    void ShowFont();
    void ModuleEvent(TModuleEvent);
    void RememberView();
    void RecallView();
    void ShowLocation(const TCurrentEntityInfo&);
    void ApplyEditResult();
    void SelectEdited(const TEditResult&);

    // Where they stand
    void MakeToolbars();
    void MakePanes();
    void ShowPane();
    void PaneWanted();   // or no longer
    void JudgeHeight();
    bool IsInPane(const TControl*) const;
    void ArrangeViews();   // above each other, or side by side
    void LayoutChanged();

    // What is selected
    const TContentsNode* Chosen() const;
    TCodeItem* ChosenItem() const;         // null: a reference
    TTreeNode* NodeOf(const TCodeItem&);   // null: it isn't shown
    bool SelectNodeOf(const TCodeItem&);
    void GoOut();
    void SelectDefaultClass();
    void ShowDefaultClass();
    void SelectModuleSearch();
    bool ShowsMessages() const { return Chosen() && Chosen()->Kind == nkMessages; }

    void GoToPlace(int top, TTextPos caret, TFocus);
    void GoToLine(const TCodeItem&, int line, TFocus);

    // Drag and drop
    enum TDropAction : uint8_t { daNone, daMove, daDescend, daImplement };
    const TContentsNode* NodeAt(int row) const;   // null: below the last one
    TDropAction DropOfType(const TContentsNode& dragged, int row) const;
    static bool MovesDragged();   // members; else they are copied
    void DragOverContents(TDrag&) const;
    void DropOnContents(TDrag&);
    void DropMembers(TCodeItem& target);
    void DragOverMembers(TDrag&) const;
    void DropOnMembers(TDrag&);

    // Names changed in place
    static bool MayRename(const TCodeItem*);   // now
    using TChosen = TCodeItem* (TLWExplorerForm::*)() const;
    void Rename(const wchar_t* command, TChosen, const std::wstring& name);
    TCodeItem* ChosenMember() const { return Members.Focused(); }

    // The search above the members
    class TMemberSearch : public TSearchField {
    public:
        TMemberSearch(TControl& owner, TLWExplorerForm&);
        bool Char(wchar_t) override;
        bool Key(TKey) override;

    private:
        void Take(bool declaration);
        void GoToMembers(int first);   // which one, if none is selected yet
        int FirstMatch() const;        // a type that was found for its members alone stands above them
        TLWExplorerForm& Explorer;
    };

    bool Key(TKey) override;
    TRect Inside() const override;
    void Changed(TAspect) override;

    std::vector<TContentsNode> Nodes;     // of the tree, by their numbers
    const TModuleItem* Shown = nullptr;   // the model of these nodes
    TMessagesItem ParseMessages, DisplayErrors, LiveMetrics;
    TKnownSortingHints SortingHints;
    bool Active = false;
    bool IsNew = false;   // the module: its default class has not been shown yet
    TRearrangeMode Mode = rmOff;
    bool PassesBy = false;   // Tab moves the focus, and nothing begins

    TLabel ModuleName{*this, L""};
    struct TLocation : TLinkLabel {
        using TLinkLabel::TLinkLabel;
        void DoubleClick(TPoint) override;
    } Location{*this, L""};
    struct TContents : TTreeView {
        using TTreeView::TTreeView;
        void Press(TPoint, TKey held) override;
    } Contents{*this};
    TSplitter Split{*this}, SplitAcross{*this, true};
    TToolDock MemberTopDock{*this};
    TMemberFilters Filters{*this};
    TToolBar MembersFilterbar{MemberTopDock, {}};
    TMemberSearch Search{MembersFilterbar, *this};
    TMembersList Members{*this};
    TTipsPane Tips{*this};
    TExplorerActions Actions{*this, Contents, Members};
    TToolBar ContentsTools{*this, Actions.ContentsTools()}, MembersTools{MemberTopDock, Actions.MembersTools()};
    std::unique_ptr<TToolBar> Bar;   // those of other subjects; null: none
    std::unique_ptr<TControl> Pane;
    std::unique_ptr<TShutter> PaneShutter;
    bool IsLow = false;   // the pane is closed to leave some room for the members, unless the user opens it
    TSize JudgedSize;     // of the window, by which that was decided
    TAction Out{Contents, L"", kBack, [this] { GoOut(); }};

    TIntervalTimer SearchTimer{[this] {
        if (FrontModule().EditorInterface().IsEditorFocused()) ForgetSearch(sbsEditor);
    }};

    TLWQModuleLink::TObserver ModuleObserver{FrontModule(), [this](TModuleEvent event) { ModuleEvent(event); }};
    // Brings the pane's buttons up to date as well, so it hears of a new entity after the pane.
    std::optional<TSubject<const TCurrentEntityInfo&>::TObserver> EntityObserver;
    TORVELOptionsObserver OptionsObserver;
    TSortingOptionsObserver SortingObserver{[this](auto language) {
        if (language == FrontModule().GetLanguage().Kind) Refresh();
    }};
    TExplorerFormState::TObserver StateObserver{ExplorerFormState(), [this](auto changes) { StateChanged(changes); }};
    TSearchBarOptions::TObserver SearchObserver{SearchBarOptions(), [this](auto) { ApplyFilter(); }};
};

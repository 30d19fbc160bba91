#pragma once
#include "controls/FilterBars.h"
#include "explorer/ContentsTree.h"
#include "explorer/MembersList.h"
#include "explorer/MembersView.h"
#include "session/EntityTracker.h"
#include "ui/controls/LinkLabel.h"
#include "ui/Forms.h"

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

private:
    // Views
    void Refresh();
    void RebuildContents();
    void FillMembers();
    void ApplyFilter();
    TContentsView ContentsView() const;
    TMemberFilter MemberFilter() const;
    void OptionsChanged(TORVELOptions::TChanges);
    void ModuleEvent(TModuleEvent);
    void RememberView();
    void RecallView();
    void ShowLocation(const TCurrentEntityInfo&);
    void ApplyEditResult();

    // What is selected
    const TContentsNode* Chosen() const;
    TCodeItem* ChosenItem() const;   // null: a reference
    bool SelectNodeOf(const TCodeItem&);
    void SelectDefaultClass();
    void SelectModuleSearch();
    bool ShowsMessages() const { return Chosen() && Chosen()->Kind == nkMessages; }

    // To the editor
    enum class TFocus { Stays, ToEditor };
    void GoToChosen(TFocus);
    void GoToMember(bool implementation, TFocus);
    void GoToLine(const TCodeItem&, int line, TFocus);
    void GoToReference(const TContentsNode&, const std::wstring& name);

    // Names changed in place
    static bool MayRename(const TCodeItem&);
    void Rename(TCodeItem&, const std::wstring& name);

    // The search above the members
    class TMemberSearch : public TEdit {
    public:
        explicit TMemberSearch(TLWExplorerForm&);
        bool Key(TKey) override;

    private:
        void Take(bool declaration);
        void GoToMembers();
        int FirstMatch() const;   // a type that was found for its members alone stands above them
        TLWExplorerForm& Explorer;
    };

    TRect Inside() const override;

    std::vector<TContentsNode> Nodes;   // of the tree, by their numbers
    TMessagesItem ParseMessages, DisplayErrors;
    bool Active = false;

    TLabel ModuleName{*this, L""};
    TLinkLabel Location{*this, L""};
    TTreeView Contents{*this};
    TSplitter Split{*this};
    TCodeItemFilter Kinds{*this, TCodeItemFilter::MemberKinds};
    TScopeFilter Scopes{*this};
    TMemberSearch Search{*this};
    TMembersList Members{*this};

    TLWQModuleLink::TObserver ModuleObserver{FrontModule(), [this](TModuleEvent event) { ModuleEvent(event); }};
    TSubject<const TCurrentEntityInfo&>::TObserver EntityObserver{CurrentEntityTracker().OnEntityChanged,
                                                                  [this](auto& info) { ShowLocation(info); }};
    TORVELOptionsObserver OptionsObserver;
    TSearchBarOptions::TObserver SearchObserver{SearchBarOptions(), [this](auto) { ApplyFilter(); }};
};

#include "explorer/views/MemberSearchEdit.h"
#include "explorer/views/MembersList.h"
#include "session/TopModuleTracker.h"
#include "ui/Forms.h"

// The list. It never has the focus: the field hands it its keys.
class TMemberSearchEdit::TMatches : public TForm {
public:
    explicit TMatches(TMemberSearchEdit& edit) : TForm(L"LWQ :: Search Member"), Edit(edit) {
        Rows.EmptyText = L"Enter search text - no search matches available";
        Rows.MultiSelect = false;
        Name = L"TLWQMemberSearchForm";   // it is as large as the user has made it
        Rows.Lines = 4;
        Rows.Chars = 20;
        Bounds = {0, 0, Desktop->Scaled(401), Desktop->Scaled(601)};
        Rows.OnChange = [this] { GoToRow(); };
        Rows.OnActivate = [this] { Edit.EndSearch(); };
        Layout = Column(Rows);
    }

    void Fill() {
        auto& module = FrontModule().GetModuleItem();
        Rows.SelectNone();
        Rows.Show(FindInModule(module, {.Search = Edit.Typed()}), ckModule);
    }
    // A type that was found for its members alone stands above them.
    int FirstMatch() const {
        auto& found = Rows.Cache().Rows;
        const bool second = found.size() > 1 && !MatchesSearch(found[0].Item->Name, Edit.Typed());
        return second ? 1 : 0;
    }
    void Select(int row) {
        if (row >= Rows.RowCount()) return;
        Rows.Mark({row}, row);
        Rows.Reveal(row);
        GoToRow();
    }

    TMembersList Rows{*this};

private:
    void GoToRow() {
        auto* item = Rows.Focused();
        if (!item || !FrontModule().HasCurrentModule()) return;
        if (auto* routine = dynamic_cast<TProcItem*>(item)) item = &routine->ImplOrSelf();
        if (item->LineNr < 0) return;
        FrontModule().EditorInterface().SetScrollPos(item->GetFirstLine(),
                                                     {item->LineNr, std::max(0, item->ItemStartPos - 1)});
    }

    TMemberSearchEdit& Edit;
    void Follow(TModuleEvent event) {
        if (!IsOpen()) return;   // it is filled when it opens
        if (event == meEditBegun) return Hide();
        if (event == meRefreshed || event == meAttached || event == meDetaching) Fill();
    }
    TLWQModuleLink::TObserver ModuleObserver{FrontModule(), [this](TModuleEvent event) { Follow(event); }};
    TSearchBarOptions::TObserver OptionsObserver{SearchBarOptions(), [this](auto) { Fill(); }};
};

TMemberSearchEdit::TMemberSearchEdit(TControl& owner) : TSearchField(owner) {
    Hint = L"@Member Search bar|Enter (partial) name to search entity in module.";
    OnEnter = [this] { BeginSearch(); };
    OnChange = [this] { BeginSearch(); };
    OnExit = [this] { Text = L""; };   // he will look for something else
}
TMemberSearchEdit::~TMemberSearchEdit() = default;

void TMemberSearchEdit::BeginSearch() {
    FrontModule().EnsureModuleCurrent();
    if (!Matches) Matches = std::make_unique<TMatches>(*this);
    Matches->Fill();
    if (!Matches->IsOpen()) Matches->ShowBelow(*this);
}

void TMemberSearchEdit::EndSearch() {
    Remember();
    if (Matches) Matches->Hide();
    Text = L"";
    OnDone();
}

void TMemberSearchEdit::Left() {
    TSearchField::Left();
    if (!Form().HasFocus) OnExit();   // to the editor
}

// With one match left there is nothing to choose. Else the first one is shown, and taken when the user agrees.
void TMemberSearchEdit::Accept() {
    const int first = Matches->FirstMatch();
    const bool wasChosen = Matches->Rows.Current() >= 0;
    if (!wasChosen) Matches->Select(first);
    if (wasChosen || Matches->Rows.RowCount() == first + 1) EndSearch();
}

bool TMemberSearchEdit::Key(TKey key) {
    static constexpr TKey moving[] = {kUp, kDown, kPageUp, kPageDown, kCtrl | kEnd};
    const bool moves = std::ranges::find(moving, key) != std::end(moving);
    if (key == kEscape) {
        if (Text->empty())
            EndSearch();
        else
            Type(L"");
        return true;
    }
    if (key == kSpace && Matches && Matches->IsOpen() && Matches->Rows.Current() >= 0) {   // no name has one
        EndSearch();
        return true;
    }
    if (!moves && key != kEnter) return TSearchField::Key(key);
    if (!Matches || !Matches->IsOpen()) BeginSearch();
    Remember();
    if (key == kEnter)
        Accept();
    else if (Matches->Rows.Current() < 0 && key != (kCtrl | kEnd))
        Matches->Select(Matches->FirstMatch());
    else
        Matches->Rows.Key(key == (kCtrl | kEnd) ? kEnd : key);
    return true;
}

void TMemberSearchEdit::Update() {
    TSearchField::Update();
    if (Matches && Matches->IsOpen() && !IsFocused()) Matches->Hide();
}

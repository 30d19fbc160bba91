#pragma once
#include "controls/TypeNameEdit.h"
#include "explorer/insight/InsightProviders.h"
#include "explorer/insight/InsightValues.h"
#include "session/TopModuleTracker.h"
#include "ui/controls/FieldColors.h"
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"
#include <deque>

// Shows what the selected entities are, and changes it in place.
class TInsightBar : public TToolBar {
public:
    TInsightBar(TControl& owner, const IEntityInsightProvider&);

    const IEntityInsightProvider& Provider() const { return *Source; }
    void SetProvider(const IEntityInsightProvider&);
    void ShowSelection();
    void MarkStale();   // what it shows is of an older text

    bool FieldsTakeTab = true;   // else only those who call this lead there
    void NextField();            // from the buttons to the first one, from the last one to OnDone
    TEvent<> OnDone;             // the user has finished with a field

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    void Enter() override;

protected:
    // Its field takes what the rest of so wide a bar leaves, until the user makes it as he likes.
    void FitType(int width);

private:
    // A field in which Enter changes the entities, and Escape brings back what they have.
    template <class T> class TField : public T, public TFieldColors {
    public:
        TField(TInsightBar& bar, TControl& owner)
            : T(owner, L""), TFieldColors(static_cast<TControl&>(*this)), Bar(bar) {}
        bool Key(TKey) override;
        bool TabStop() const override { return Bar.FieldsTakeTab; }
        TEvent<> OnCommit;

    private:
        TInsightBar& Bar;
    };
    struct TButton {
        TButton(TInsightBar& bar, const wchar_t* caption, TEvent<> execute,
                TInsightAttribute TEntityInsight::*attribute)
            : Action(bar, caption, 0, std::move(execute)), Attribute(attribute) {}
        TAction Action;
        TInsightAttribute TEntityInsight::*Attribute;
    };

    TMenu MakeItems();
    TItem AddChoices(const wchar_t* name, const wchar_t* caption, TInsightAttribute TEntityInsight::*);
    TItem AddSwitch(const wchar_t* name, const wchar_t* caption, TInsightAttribute TEntityInsight::*);
    void FillSnippets(TMenu&);

    bool TakeSelection();   // true: it is about other entities now
    void ShowFields(bool sameEntities);
    void ShowName();
    void ShowType();
    void ShowButtons();
    void ShowSource();

    void Prepare();   // the user turns to the bar: what it shows has to be current
    void Apply(const TInsightChange&);
    void LeaveField();
    void Rename();
    void ChangeType();
    void EditParameters();
    void FillNavigation();
    void Navigate();
    void GoToEntity();

    const IEntityInsightProvider* Source;
    TEntityInsight Shown;
    TItemList Selected;        // of which Shown tells; only to be compared, they may be gone
    bool IsUpToDate = false;   // Shown, as long as the same items are selected
    std::deque<TButton> Buttons;
    std::vector<int> NavigationLines;   // of the entries of the name's list
    int TypeRoom = 0;                   // that its field had when it was fitted

    TAction SelectionSource{*this, L"Selection source", 0, {}};
    TAction EntityType{*this, L"Entity declaration", 0, [this] { GoToEntity(); }};
    TAction NameAction{*this, L"Name", 0, {}}, TypeAction{*this, L"(Return) Type", 0, {}};
    TAction Parameters{*this, L"Change parameters",
                       0,     [this] { EditParameters(); },
                       {},    L"@Change parameters|Change parameters for selected methods"};
    TSizingPanel NamePanel{*this, 301, 601}, TypePanel{*this, 121, 401};
    TField<TEditCombo> EntityName{*this, NamePanel};
    TField<TTypeNameEdit> Type{*this, TypePanel};

    TLWQModuleLink::TObserver ModuleObserver{FrontModule(), [this](TModuleEvent) { IsUpToDate = false; }};
};

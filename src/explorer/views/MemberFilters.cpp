#include "explorer/views/MemberFilters.h"
#include "controls/FilterBars.h"
#include "controls/KindPictures.h"
#include "rtl/text/Format.h"
#include "session/TopModuleTracker.h"
#include "sourcemodel/languages/KindCaptions.h"

TMemberFilters::TMemberFilters(TControl& owner)
    : Owner(owner), ShowAll(
                        owner, L"Show all", 0,
                        [this] {
                            const auto kinds = ActionsOf(fgKinds);
                            ShowAllFilters(kinds);
                            Apply(kinds);
                        },
                        TPicture::ShowAll, L"@Show all entities|Show all entities or Ctrl+Click to invert filter") {
    ShowAll.Name = L"AllMembersButton";
    AddKinds();
    AddOthers();
    AddVisibilities();
    Update();
}

void TMemberFilters::Add(const std::wstring& name, const std::wstring& caption, TPicture picture, TGroup group,
                         TPlace place, std::function<bool()> isOn, std::function<void(bool)> turn) {
    auto& filter = All.emplace_back(Owner);
    filter.Group = group;
    filter.Place = place;
    filter.IsOn = std::move(isOn);
    filter.Turn = std::move(turn);
    filter.Action.Name = name;
    filter.Action.Text = caption;
    filter.Action.Picture = picture;
    filter.Action.IsFilter = true;
    filter.Action.OnExecute = [this, &filter] { Choose(filter); };
}

template <class T, class E> static auto Switch(T& option, E element) {
    return [&option, element](bool on) { option = on ? *option + element : *option - element; };
}

void TMemberFilters::AddKinds() {
    static constexpr struct {
        TCodeItemKind Kind;
        const wchar_t* Name;
        TPlace Place = fpAlways;
    } kinds[] = {{ckField, L"FieldFilterAction"},
                 {ckMethod, L"MethodFilterAction"},
                 {ckProperty, L"PropertyFilterAction"},
                 {ckEvent, L"EventFilterAction"},
                 {ckResClause, L"ResClauseFilterAction", fpPascal}};
    auto& shown = ExplorerFormState().MemberFilter;
    for (auto& [kind, name, place] : kinds)
        Add(
            name, L"Show " + std::wstring(KindsCaption(kind, lanPascal)), KindPicture(kind), fgKinds, place,
            [&shown, kind = kind] { return shown->Has(kind); }, Switch(shown, kind));
}

// Protected and published members have none: they are seen with the private ones.
static constexpr TVisibility Filtered[] = {scDefault, scStrictPrivate, scPrivate, scStrictProtected, scPublic};

void TMemberFilters::AddVisibilities() {
    auto& shown = ExplorerFormState().VisibilityFilter;
    for (size_t i = 0; i < std::size(Filtered); i++) {
        const auto visibility = Filtered[i];
        Add(
            Format(L"Visibility%dItem", i), {}, VisibilityPicture(visibility), fgVisibilities, fpAlways,
            [&shown, visibility] { return shown->Has(visibility); },
            [&shown, visibility](bool on) {
                shown = WithLinkedScopes(on ? *shown + visibility : *shown - visibility);
            });
    }
}

void TMemberFilters::AddOthers() {
    using TSwitch = TExplorerFormState::TOption<bool> TExplorerFormState::*;
    static constexpr struct {
        const wchar_t *Name, *Caption;
        TPicture Picture;
        TSwitch Option;
        bool Hides = false;
        TPlace Place = fpAlways;
    } switches[] = {
        {L"TypesFilterAction", L"Show Types", TPicture::Enumeration, &TExplorerFormState::ShowTypes},
        {L"ContainersFilterAction", L"Show Classes", TPicture::Class, &TExplorerFormState::ShowContainers},
        {L"UnhandledTypesFilterAction", L"Show Other Types", TPicture::OtherType,
         &TExplorerFormState::ShowUnhandledTypes},
        {L"LocalProcFilterAction", L"Show Local Procedures", TPicture::LocalProcedure,
         &TExplorerFormState::ShowLocalProcs, false, fpPascal},
        {L"AccessorsFilterAction", L"Show Accessors", TPicture::ReadWrite, &TExplorerFormState::HideAccessors, true},
        {L"RegionFilterAction", L"Show Members in Regions", TPicture::Region, &TExplorerFormState::HideRegions, true,
         fpRegions},
        {L"ComponentFilterAction", L"Show Components", TPicture::Component, &TExplorerFormState::HideComponents, true,
         fpForm},
        {L"ControlFilterAction", L"Show Controls", TPicture::Control, &TExplorerFormState::HideControls, true,
         fpControls},
        {L"EventHandlerFilterAction", L"Show Event Handlers", TPicture::EventHandler,
         &TExplorerFormState::HideEventHandlers, true, fpForm},
    };
    for (auto& [name, caption, picture, member, hides, place] : switches) {
        auto& option = ExplorerFormState().*member;
        Add(
            name, caption, picture, fgOthers, place, [&option, hides = hides] { return option != hides; },
            [&option, hides = hides](bool on) { option = on != hides; });
    }
}

void TMemberFilters::Update(bool haveVisibilities, TDesignClassKind form) {
    const auto& language = FrontModule().GetLanguage();
    for (auto& filter : All) {
        filter.Action.Checked = filter.IsOn();
        if (filter.Group == fgVisibilities) filter.Action.Enabled = haveVisibilities;
        if (filter.Place == fpPascal) filter.Action.Visible = language.Kind != lanCSharp;
        if (filter.Place == fpRegions)
            filter.Action.Visible = !FrontModule().GetModuleItem().RootRegion.Regions.empty();
        if (filter.Place == fpForm) filter.Action.Visible = form != dkNone;
        if (filter.Place == fpControls) filter.Action.Visible = form == dkDotNetDesigned && MainOptions().SplitControls;
    }
    if (std::exchange(Words, &language) == &language) return;
    const auto actions = ActionsOf(fgVisibilities);
    for (size_t i = 0; i < actions.size(); i++) {
        const auto word = language.VisibilityToText(Filtered[i]);
        actions[i]->Text = Format(L"Show %s visibility", word);
        actions[i]->Hint = Format(L"@Show %s visibility|Show %0:s visibility or Ctrl+Shift+Click to show all "
                                  L"visibilities.\r\n\r\nPopup menu contains all visibility filters\r\nFilter bar can "
                                  L"be customized to show all filters.",
                                  word);
    }
}

TActionGroup TMemberFilters::ActionsOf(TGroup group) {
    TActionGroup actions;
    for (auto& filter : All) {
        const bool joins = group == fgKinds && MainOptions().ExclusiveAccessFilter &&
                           filter.Action.Name == L"AccessorsFilterAction";
        if (filter.Group == group || joins) actions.push_back(&filter.Action);
    }
    return actions;
}

void TMemberFilters::Choose(TFilter& chosen) {
    chosen.Action.Checked = !chosen.Action.Checked;
    auto group = ActionsOf(chosen.Group);
    if (chosen.Group == fgOthers) group = {&chosen.Action};   // they have nothing to do with each other
    ClickFilter(group, chosen.Action);
    Apply(group);
}

void TMemberFilters::Apply(const TActionGroup& group) {
    ExplorerFormState().Update([&] {
        for (auto& filter : All)
            if (std::ranges::find(group, &filter.Action) != group.end()) filter.Turn(filter.Action.Checked);
    });
}

TMenu TMemberFilters::Menu(std::initializer_list<TGroup> groups) {
    TMenu menu;
    for (auto group : groups) {
        if (!menu.empty()) menu.push_back(Line);
        for (auto& filter : All)
            if (filter.Group == group) menu.push_back(filter.Action);
    }
    return menu;
}

TMenu TMemberFilters::Tools() {
    TMenu items = Types();
    items.push_back(ShowAll);
    items.push_back(Line);
    for (auto& item : Visibilities())
        items.push_back(item);
    for (auto& filter : All) {
        const bool isCommon = filter.Group == fgKinds || filter.Action.Name == L"Visibility1Item" ||
                              filter.Action.Name == L"Visibility2Item";
        for (auto& item : items)
            if (item.Action == &filter.Action) item.Hidden = !isCommon;
    }
    return items;
}

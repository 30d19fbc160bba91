#include "explorer/ExplorerForm.h"
#include "ui/toolbars/CustomizeToolbar.h"

// The explorer's toolbars and their menu. What the user chooses there holds for all explorers, and after a restart.

static TItem Choice(const wchar_t* text, bool checked, TEvent<> choose) {
    TItem item(text, std::move(choose));
    item.Action->Checked = checked;
    return item;
}

// What else can be shown or hidden, beside the buttons for kinds and visibilities.
static TMenu FilterMenu(TExplorerPart part) {
    using TSwitch = TExplorerFormState::TOption<bool> TExplorerFormState::*;
    static constexpr struct {
        TExplorerPart Part;
        const wchar_t* Caption;
        TSwitch Option;
        bool Hides = false;
        bool OfDesign = false;   // only where a designer keeps members
    } switches[] = {
        {epContents, L"Show Immediate Ancestors", &TExplorerFormState::ShowAncestors},
        {epContents, L"Show Supported Interfaces", &TExplorerFormState::ShowInterfaceSupport},
        {epContents, L"Show Contained Regions", &TExplorerFormState::ShowContainedRegions},
        {epMembers, L"Show Types", &TExplorerFormState::ShowTypes},
        {epMembers, L"Show Classes", &TExplorerFormState::ShowContainers},
        {epMembers, L"Show Other Types", &TExplorerFormState::ShowUnhandledTypes},
        {epMembers, L"Show Local Procedures", &TExplorerFormState::ShowLocalProcs},
        {epMembers, L"Show Accessors", &TExplorerFormState::HideAccessors, true},
        {epMembers, L"Show Members in Regions", &TExplorerFormState::HideRegions, true},
        {epMembers, L"Show Components", &TExplorerFormState::HideComponents, true, true},
        {epMembers, L"Show Controls", &TExplorerFormState::HideControls, true, true},
        {epMembers, L"Show Event Handlers", &TExplorerFormState::HideEventHandlers, true, true},
    };
    TMenu menu;
    for (auto& [ofPart, caption, option, hides, ofDesign] : switches) {
        if (ofPart != part || (ofDesign && !FrontModule().Designer().HasDesigner())) continue;
        const bool value = ExplorerFormState().*option;
        menu.push_back(
            Choice(caption, value != hides, [option = option, value] { ExplorerFormState().*option = !value; }));
    }
    return menu;
}

static TMenu OrderMenu(TExplorerPart part) {
    TMenu menu;
    auto add = [&](const wchar_t* caption, auto& option, auto value) {
        menu.push_back(Choice(caption, option == value, [&option, value] { option = value; }));
    };
    auto& options = MainOptions();
    if (part == epContents) {
        add(L"Code", options.ContentsDisplayMode, dmCode);
        add(L"Name", options.ContentsDisplayMode, dmSorted);
        add(L"Hierarchy", options.ContentsDisplayMode, dmHierarchy);
        return menu;
    }
    add(L"Code", options.DetailsSortMode, moCode);
    add(L"Name", options.DetailsSortMode, moName);
    add(L"Visibility, Name", options.DetailsSortMode, moVisibility);
    add(L"Kind, Name", options.DetailsSortMode, moKind);
    add(L"Visibility, Kind, Name", options.DetailsSortMode, moVisibilityKind);
    add(L"Kind, Visibility,Name", options.DetailsSortMode, moKindVisibility);
    return menu;
}

// Menus are made when they open: others may have changed what they show.
TItem ViewMenu(TExplorerPart part) {
    TItem item(L"S&how", {});
    item.OnOpen = [part](TMenu& menu) {
        menu = {TItem(L"Order by", {}, OrderMenu(part)), Line};
        for (auto& filter : FilterMenu(part))
            menu.push_back(std::move(filter));
    };
    return item;
}

TMenu TLWExplorerForm::ToolbarsMenu() const {
    static constexpr struct {
        TLWQToolbar Toolbar;
        const wchar_t* Caption;
    } toolbars[] = {
        {mtContentsTools, L"Contents Tool bar"},  {mtMemberTools, L"Members Tool bar"},
        {mtEntityInsight, L"Entity Insight bar"}, {mtMemberFilters, L"Members Filter bar"},
        {mtDocTools, L"Documentation Tool bar"},
    };
    TMenu menu;
    for (auto& [toolbar, caption] : toolbars) {
        const bool isMissing = (toolbar == mtEntityInsight && !Bar) || (toolbar == mtDocTools && !Pane);
        if (isMissing) continue;
        const bool shown = !MainOptions().HiddenToolbars->Has(toolbar);
        menu.push_back(Choice(caption, shown, [toolbar = toolbar, shown] {
            if (shown)
                MainOptions().HideToolbar(toolbar);
            else
                MainOptions().ShowToolbar(toolbar);
        }));
    }
    return menu;
}

static TMenu ShrinkMenu(TLWQToolbar toolbar) {
    const bool wraps = MainOptions().WrappedToolbars->Has(toolbar);
    return {
        Choice(L"Wrap", wraps, [=] { MainOptions().WrappedToolbars = *MainOptions().WrappedToolbars + toolbar; }),
        Choice(L"Chevron", !wraps, [=] { MainOptions().WrappedToolbars = *MainOptions().WrappedToolbars - toolbar; })};
}

static TMenu VisibilityFilterMenu() {
    TMenu menu;
    auto& language = FrontModule().GetLanguage();
    for (int i = scDefault; i <= scAutomated; i++) {
        const auto visibility = TVisibility(i);
        if (!language.GetVisibilities().Has(visibility)) continue;
        auto& filter = ExplorerFormState().VisibilityFilter;
        const bool shown = filter->Has(visibility);
        menu.push_back(Choice(std::wstring(language.VisibilityToText(visibility)).c_str(), shown,
                              [=, &filter] { filter = shown ? *filter - visibility : *filter + visibility; }));
    }
    return menu;
}

void TLWExplorerForm::GiveToolbarMenu(TToolBar& bar, TLWQToolbar toolbar) {
    bar.OnMenu = [this, &bar, toolbar] {
        TMenu menu;
        if (!bar.LayoutName().empty()) menu.emplace_back(L"Customize...", [&bar] { CustomizeToolbar(bar); });
        menu.emplace_back(L"Hide", [toolbar] { MainOptions().HideToolbar(toolbar); });
        if (toolbar != mtMemberFilters) menu.emplace_back(L"Shrink mode", TEvent<>(), ShrinkMenu(toolbar));
        menu.emplace_back(L"Tool bars", TEvent<>(), ToolbarsMenu());
        menu.push_back(Line);
        menu.emplace_back(L"Tip of the day", [this] { Tips.NextTip(); });
        if (toolbar == mtMemberFilters) {
            menu.push_back(Line);
            menu.emplace_back(L"Member Visibility Filter", TEvent<>(), VisibilityFilterMenu());
            menu.emplace_back(L"Member Type Filter", TEvent<>(), FilterMenu(epMembers));
        }
        bar.Menu = std::move(menu);
    };
}

void TLWExplorerForm::ToolbarsChanged() {
    auto& options = MainOptions();
    const auto& hidden = *options.HiddenToolbars;
    ContentsTools.Visible = !hidden.Has(mtContentsTools);
    MembersTools.Visible = !hidden.Has(mtMemberTools);
    Kinds.Visible = Scopes.Visible = !hidden.Has(mtMemberFilters);
    if (Bar) Bar->Visible = !hidden.Has(mtEntityInsight);
    ContentsTools.Wraps = options.WrappedToolbars->Has(mtContentsTools);
    MembersTools.Wraps = options.WrappedToolbars->Has(mtMemberTools);
}

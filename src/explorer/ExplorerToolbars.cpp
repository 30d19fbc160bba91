#include "explorer/ExplorerForm.h"
#include "ui/toolbars/CustomizeToolbar.h"

// The explorer's toolbars and their menu. What the user chooses there holds for all explorers, and after a restart.

static TItem Choice(const wchar_t* text, bool checked, TEvent<> choose) {
    TItem item(text, std::move(choose));
    item.Action->Checked = checked;
    return item;
}

// What the tree can show beside the types.
static TMenu ContentsFilters() {
    TMenu menu;
    const auto add = [&](const wchar_t* caption, auto& option) {
        menu.push_back(Choice(caption, option, [&option] { option = !option; }));
    };
    auto& state = ExplorerFormState();
    const bool hasRegions = !FrontModule().GetModuleItem().RootRegion.Regions.empty();
    if (MainOptions().ContentsDisplayMode == dmHierarchy) add(L"Show Immediate Ancestors", state.ShowAncestors);
    add(L"Show Supported Interfaces", state.ShowInterfaceSupport);
    if (hasRegions) add(L"Show Contained Regions", state.ShowContainedRegions);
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
    add(L"Kind, Visibility, Name", options.DetailsSortMode, moKindVisibility);
    return menu;
}

// Menus are made when they open: others may have changed what they show.
TItem TLWExplorerForm::ViewMenu(TExplorerPart part) {
    TItem item(L"S&how", {});
    item.OnOpen = [this, part](TMenu& menu) {
        menu = {TItem(L"Order by", {}, OrderMenu(part)), Line};
        const bool ofMembers = part == epMembers;
        for (auto& filter : ofMembers ? Filters.Types() : ContentsFilters())
            menu.push_back(filter);
        if (!ofMembers) return;
        menu.push_back(Line);
        menu.emplace_back(L"Member Visibility Filter", TEvent<>(), Filters.Visibilities());
    };
    return item;
}

TItem TLWExplorerForm::OrderMembersBy() {
    TItem item(L"Order by", {});
    item.Name = L"OrderByItem";
    item.Action->Picture = TPicture::Sort;
    item.Action->Hint = L"@Order by|Select Members View ordering mode";
    item.OnOpen = [](TMenu& menu) { menu = OrderMenu(epMembers); };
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

// The field for the search may be gone then.
void TLWExplorerForm::Customize(TToolBar& bar) {
    if (CustomizeToolbar(bar) && &bar == &MembersFilterbar) ClearSearch();
}

// Who asks for the search gets it, wherever it was hidden.
void TLWExplorerForm::ShowSearch() {
    MainOptions().ShowToolbar(mtMemberFilters);
    auto layout = MembersFilterbar.GetLayout();
    const auto item = std::ranges::find(layout, Search.Name, &TToolbarItem::Name);
    if (item == layout.end() || item->Visible) return;
    item->Visible = true;
    MembersFilterbar.SetLayout(layout);
}

void TLWExplorerForm::GiveToolbarMenu(TToolBar& bar, TLWQToolbar toolbar) {
    bar.OnMenu = [this, &bar, toolbar] {
        TMenu menu;
        if (!bar.LayoutName().empty()) menu.emplace_back(L"Customize...", [this, &bar] { Customize(bar); });
        menu.emplace_back(L"Hide", [toolbar] { MainOptions().HideToolbar(toolbar); });
        menu.emplace_back(L"Shrink mode", TEvent<>(), ShrinkMenu(toolbar));
        menu.emplace_back(L"Tool bars", TEvent<>(), ToolbarsMenu());
        menu.push_back(Line);
        menu.emplace_back(L"Tip of the day", [this] { Tips.NextTip(); });
        if (toolbar == mtMemberFilters) {
            menu.push_back(Line);
            menu.emplace_back(L"Member Visibility Filter", TEvent<>(), Filters.Visibilities());
            menu.emplace_back(L"Member Type Filter", TEvent<>(), Filters.Types());
        }
        menu.push_back(Line);
        menu.emplace_back(L"Cancel", [] {});
        bar.Menu = std::move(menu);
    };
}

void TLWExplorerForm::ToolbarsChanged() {
    auto& options = MainOptions();
    const auto& hidden = *options.HiddenToolbars;
    ContentsTools.Visible = !hidden.Has(mtContentsTools);
    MembersTools.Visible = !hidden.Has(mtMemberTools);
    MembersFilterbar.Visible = !hidden.Has(mtMemberFilters);
    if (Bar) Bar->Visible = !hidden.Has(mtEntityInsight);
    MemberTopDock.Visible = MembersTools.Visible || MembersFilterbar.Visible || (Bar && Bar->Visible);
    if (!MembersFilterbar.Visible) ClearSearch();
    ContentsTools.Wraps = options.WrappedToolbars->Has(mtContentsTools);
    MembersTools.Wraps = options.WrappedToolbars->Has(mtMemberTools);
    MembersFilterbar.Wraps = options.WrappedToolbars->Has(mtMemberFilters);
}

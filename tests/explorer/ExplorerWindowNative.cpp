#include "explorer/commands/ExplorerShortcuts.h"
#include "explorer/views/MemberSearchEdit.h"
#include "ExplorerFixture.h"
#include "rtl/settings/Store.h"
#include "session/DocumentationOptions.h"

// What the user arranges in the window, and where its keys lead.
class ExplorerWindowTest : public ExplorerTest {
protected:
    ExplorerWindowTest() { MainOptions().AutoModuleSearch = false; }
    TKeptOptions State{ExplorerFormState()};
    const TLines Source = {L"class A", L"{", L"    int x;", L"    int y;", L"}"};
};

TEST_F(ExplorerWindowTest, KeysAreTheUsersOwn) {
    auto& refresh = Command(epForm, L"RefreshAction");
    auto& undo = Command(epContents, L"UndoLastAction");
    TMemoryStore store;
    ExplorerShortcuts().LoadFrom(store);
    EXPECT_EQ(ExplorerShortcuts().Of(refresh), kF5);

    store.WriteString(L"Explorer\\MainShortcuts", L"RefreshAction", L"#117;F6");   // of an earlier version
    store.WriteString(L"Explorer\\ContentsShortcutsEx", L"UndoLastAction", L"#118;F7");
    store.WriteString(L"Explorer\\ContentsShortcuts", L"UndoLastAction", L"");
    ExplorerShortcuts().LoadFrom(store);
    EXPECT_EQ(ExplorerShortcuts().Of(refresh), kF6);
    EXPECT_EQ(ExplorerShortcuts().Of(undo), kF7);

    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    ExplorerShortcuts().Set(Command(epContents, L"CopyClassNameAction"), kF9);   // while it is open
    Find<TTreeView>(form).SetFocus();
    user.Key(form, kF9);
    EXPECT_EQ(Clipboard().Text(), L"A");

    TMemoryStore saved;
    ExplorerShortcuts().SaveTo(saved);
    EXPECT_EQ(saved.ReadString(L"Explorer\\MainShortcutsEx", L"RefreshAction"), L"#117;F6");
    EXPECT_TRUE(saved.ReadSection(L"Explorer\\MainShortcuts").empty());
    ExplorerShortcuts().LoadFrom(TMemoryStore());
}

TEST_F(ExplorerWindowTest, ViewsStandBesideEachOtherAndKeepTheirSizes) {
    auto form = std::make_unique<TLWExplorerForm>();
    form->Bounds = {0, 0, 900, 900};
    Open(L"A.cs", Source);
    auto* tree = &Find<TTreeView>(*form);
    auto* members = &Find<TMembersList>(*form);
    EXPECT_LT(tree->Bounds->Height, members->Bounds->Height);
    EXPECT_EQ(tree->Bounds->Left, members->Bounds->Left);
    MainOptions().Layout = TORVELOptions::elContentsBeside;
    EXPECT_GE(members->Bounds->Left, tree->Bounds->Left + tree->Bounds->Width);

    MainOptions().Layout = TORVELOptions::elContentsAbove;
    const auto controls = form->All();
    auto& split = dynamic_cast<TSplitter&>(*std::ranges::find(controls, tree)[2]);   // behind the tree and its editor
    const int height = tree->Bounds->Height;
    split.Press({10, 2}, 0);
    split.Move({10, 82}, true);
    EXPECT_EQ(tree->Bounds->Height, height + 80);
    form->Bounds = {0, 0, 900, 1000};
    EXPECT_EQ(tree->Bounds->Height, height + 80);
    form.reset();
    form = std::make_unique<TLWExplorerForm>();
    form->Bounds = {0, 0, 900, 900};
    EXPECT_EQ(Find<TTreeView>(*form).Bounds->Height, height + 80);
}

TEST_F(ExplorerWindowTest, NoRoomIsLostWhenTheLayoutChanges) {
    TLWExplorerForm form;
    form.Bounds = {0, 0, 280, 600};
    Open(L"A.cs", Source);
    auto& dock = Find<TToolDock>(form);
    auto& members = Find<TMembersList>(form);
    for (int layout : {1, 0, 1}) {
        form.Happened([=] { MainOptions().Layout = layout; });
        int end = 0;
        for (auto& docked : dock.Bars)
            end = std::max(end, docked.Place.Top + docked.Place.Height);
        EXPECT_EQ(members.Bounds->Top, dock.Bounds->Top + end + Gap()) << layout;
    }
}

TEST_F(ExplorerWindowTest, ViewsHaveTheUsersFont) {
    TLWExplorerForm form;
    MainOptions().FontSize = 14;
    MainOptions().DefaultFont = false;
    MainOptions().ClassesDisplayOptions = {};
    EXPECT_EQ(Find<TTreeView>(form).Font, UserFont());
    EXPECT_EQ(Find<TMembersList>(form).Font, UserFont());
    EXPECT_EQ(Find<TMemo>(form).Font, UserFont());
    EXPECT_TRUE(Find<TLinkLabel>(form).Font->Bold);   // the location

    const TKeptOptions kept(DocumentationOptions());
    DocumentationOptions().FontName = L"Arial";
    DocumentationOptions().FontCharSet = 161;
    DocumentationOptions().DefaultFont = false;
    EXPECT_EQ(Find<TMemo>(form).Font->Face, L"Arial,161");
}

TEST_F(ExplorerWindowTest, WhatWasSearchedIsForgottenWhereTheUserGoesOn) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    auto& tree = Find<TTreeView>(form);
    auto& members = Find<TMembersList>(form);
    auto search = [&]() -> TEdit& {
        form.FocusMemberSearch(false);
        return dynamic_cast<TEdit&>(*form.Focused);
    };
    MainOptions().AutoClearSearchBar = {sbsContents};
    search().Type(L"y");
    EXPECT_EQ(members.RowCount(), 1);
    members.Pick(0);
    EXPECT_EQ(*search().Text, L"y");
    tree.Pick(0);
    EXPECT_EQ(*search().Text, L"");
    EXPECT_EQ(members.RowCount(), 2);

    MainOptions().AutoClearSearchBar = {sbsDetails};
    search().Type(L"y");
    tree.Pick(0);
    EXPECT_EQ(*search().Text, L"y");
    members.Pick(0);
    EXPECT_EQ(*search().Text, L"");
    EXPECT_EQ(members.Focused()->Name, L"y");
}

TEST_F(ExplorerWindowTest, ASearchBeginsInTheWholeModuleWhenTheUserWantsThat) {
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    form.FocusMemberSearch(false);
    EXPECT_FALSE(form.Selection().IsModuleSearch());
    MainOptions().AutoModuleSearch = true;
    form.FocusMemberSearch(false);
    EXPECT_TRUE(form.Selection().IsModuleSearch());
}

TEST_F(ExplorerWindowTest, ASearchShowsItsFirstMatches) {
    TUser user;
    TLWExplorerForm form;
    TLines source{L"class A", L"{"};
    for (int i = 0; i < 60; i++)
        source.push_back(L"int Cell" + std::to_wstring(i) + L";");
    source.emplace_back(L"}");
    Open(L"A.cs", source);
    auto& members = Find<TMembersList>(form);
    members.Area = {300, 5 * members.RowHeight()};
    members.Pick(59);
    EXPECT_EQ(members.Top, 55);
    form.FocusMemberSearch(true);
    auto& search = dynamic_cast<TEdit&>(*form.Focused);
    search.Type(L"cell");
    EXPECT_EQ(members.Top, 0);
}

TEST_F(ExplorerWindowTest, EscapeLeadsToTheEditorWhenTheUserWantsIt) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    Find<TTreeView>(form).SetFocus();
    user.Key(form, kEscape);
    EXPECT_FALSE(Buffer->Focused);
    MainOptions().EscapeFocussesEditor = true;
    user.Key(form, kEscape);
    EXPECT_TRUE(Buffer->Focused);
}

TEST_F(ExplorerWindowTest, ToolbarsStandWhereTheUserPutThem) {
    auto form = std::make_unique<TLWExplorerForm>();
    auto* dock = &Find<TToolDock>(*form);
    EXPECT_EQ(dock->Bars.front().Bar->Name, L"MembersToolbar");
    dock->Dock(*dock->Bars[1].Bar, -1);
    form.reset();
    TMemoryStore store;
    ExplorerDockConfiguration().SaveTo(store);
    ExplorerDockConfiguration().LoadFrom(store);   // the product has started anew
    form = std::make_unique<TLWExplorerForm>();
    dock = &Find<TToolDock>(*form);
    EXPECT_EQ(dock->Bars.front().Bar->Name, L"MembersFilterbar");
    form.reset();   // which remembers them, too
    ExplorerDockConfiguration() = {};
}

TEST_F(ExplorerWindowTest, EachCommandCanHaveAButton) {
    TLWExplorerForm form;
    for (auto part : {epForm, epContents, epMembers})
        for (auto& command : ExplorerCommands(part))
            EXPECT_TRUE(std::ranges::any_of(form.All(), [&](auto* control) {
                auto* bar = dynamic_cast<TToolBar*>(control);
                return bar && bar->Find(command.Name);
            })) << Utf8(command.Name);
}

TEST_F(ExplorerWindowTest, FiltersFindRoomInANarrowWindow) {
    const int dpi = std::exchange(Desktop->Dpi, 144);
    {
        TLWExplorerForm form;
        form.Bounds = {0, 0, 250, 900};
        Open(L"A.cs", Source);
        auto& bar = *Find<TToolDock>(form).Bars[1].Bar;
        for (auto& item : bar.Items) {
            if (item.Hidden || !item.Action || !item.Action->Visible) continue;
            const auto place = bar.PlaceOf(*item.Action);
            EXPECT_GT(place.Width, 0) << Utf8(item.Action->Name);
            EXPECT_LE(bar.Bounds->Left + place.Left + place.Width, 250) << Utf8(item.Action->Name);
        }
        form.FocusMemberSearch(false);
        EXPECT_GT(form.Focused->Bounds->Width, 60);
    }
    Desktop->Dpi = dpi;
}

TEST_F(ExplorerWindowTest, MembersAreSeenInALowWindow) {
    TipsStore().SetCurrent(0);   // the next tip is a short one
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    auto& members = Find<TMembersList>(form);
    auto& memo = Find<TMemo>(form);
    auto& shutter = Find<TShutter>(form);
    const auto rows = [&] { return members.Area.Height / members.RowHeight(); };
    form.Bounds = {0, 0, 280, 600};
    EXPECT_TRUE(memo.Usable());
    form.Bounds = {0, 0, 280, 300};
    EXPECT_FALSE(memo.Usable());
    EXPECT_GE(rows(), 2);
    shutter.Click();   // he wants it all the same
    EXPECT_TRUE(memo.Usable());
    form.Bounds = {0, 0, 280, 270};
    EXPECT_GE(rows(), 1);
    form.Bounds = {0, 0, 280, 600};
    EXPECT_TRUE(memo.Usable());
    EXPECT_FALSE(ExplorerFormState().DocPaneClosed);
    form.Bounds = {0, 0, 280, 420};
    EXPECT_TRUE(memo.Usable());
    form.Bounds = {0, 0, 100, 420};   // the toolbars need its room
    EXPECT_FALSE(memo.Usable());
}

TEST_F(ExplorerWindowTest, MembersStayInTheirPlaceInANarrowWindow) {
    TUser user;
    TLWExplorerForm form;
    form.Bounds = {0, 0, 200, 600};
    Open(L"A.pas", {L"unit A; interface type T = class", L"F: Integer;", L"function G: Integer;", L"end;",
                    L"implementation end."});
    auto& members = Find<TMembersList>(form);
    const int atFirst = members.Bounds->Top;
    user.Click(members, 1);   // a method has more buttons in the bar above
    const int top = members.Bounds->Top;
    ASSERT_GT(top, atFirst);
    user.Click(members, 0);
    EXPECT_EQ(members.Bounds->Top, top);
    form.Bounds = {0, 0, 600, 600};
    EXPECT_LE(members.Bounds->Top, atFirst);
}

TEST_F(ExplorerWindowTest, AHiddenSearchComesBackWhenItIsWanted) {
    TUser user;
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 900};
    Open(L"A.cs", Source);
    MainOptions().HideToolbar(mtMemberFilters);
    form.FocusMemberSearch(false);
    auto& search = dynamic_cast<TEdit&>(*form.Focused);
    EXPECT_TRUE(search.Usable());
    user.TypeOn(search, L"y");
    EXPECT_EQ(Find<TMembersList>(form).RowCount(), 1);
    MainOptions().HideToolbar(mtMemberFilters);   // nobody could see why the others are missing
    EXPECT_EQ(Find<TMembersList>(form).RowCount(), 2);
}

TEST_F(ExplorerWindowTest, MembersAreFoundFromTheEditorsToolbar) {
    struct TTools : TForm {
        TTools() : TForm(L"") { Layout = Column(Search); }
        TMemberSearchEdit Search{*this};
    } tools;
    Open(L"A.cs", Source);
    TUser user;
    int done = 0;
    tools.Search.OnDone = [&] { done++; };
    user.TypeOn(tools.Search, L"y");
    user.Key(tools, kEnter);
    EXPECT_EQ(Buffer->Caret.Line, 3);
    EXPECT_EQ(done, 1);

    user.Key(tools, kDown);   // the type, and then its members
    EXPECT_EQ(Buffer->Caret.Line, 0);
    user.Key(tools, kDown);
    EXPECT_EQ(Buffer->Caret.Line, 2);
    EXPECT_EQ(done, 1);
    user.Key(tools, kEnter);
    EXPECT_EQ(done, 2);

    tools.Search.Type(L"xy");
    tools.Search.Remember();
    tools.Search.SelectAll();
    user.TypeOn(tools.Search, L"x");   // what it adds is not searched
    user.Key(tools, kEnter);
    EXPECT_EQ(done, 3);

    user.TypeOn(tools.Search, L"x");
    tools.HasFocus = false;   // he clicks into the editor
    tools.Search.Left();
    EXPECT_EQ(*tools.Search.Text, L"");
}

TEST_F(ExplorerWindowTest, ASearchIsCompletedByEarlierOnesAndFindsWhatWasTyped) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    int cost, count, date;", L"}"});
    auto& members = Find<TMembersList>(form);
    form.FocusMemberSearch(false);
    auto& search = dynamic_cast<TSearchField&>(*form.Focused);
    const auto typeAgain = [&] {
        search.SetFocus();
        search.Type(L"count");
        search.Remember();
        search.SelectAll();
        user.TypeOn(search, L"co");
        EXPECT_EQ(*search.Text, L"count");
        EXPECT_EQ(search.SelectedText(), L"unt");
        EXPECT_EQ(members.RowCount(), 2);
    };
    typeAgain();
    search.Selection = {5, 5};   // now he wants the rest as well
    EXPECT_EQ(members.RowCount(), 1);
    for (TKey leaving : {kTab, kEnter}) {
        typeAgain();
        user.Key(form, leaving);
        EXPECT_EQ(*search.Text, L"co");
        EXPECT_EQ(members.RowCount(), 2);
    }
}

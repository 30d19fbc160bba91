#include "explorer/ExplorerShortcuts.h"
#include "ExplorerFixture.h"
#include "rtl/settings/Store.h"

// What the user arranges in the window, and where its keys lead.
class ExplorerWindowTest : public ExplorerTest {
protected:
    static const TExplorerCommand& Command(TExplorerPart part, std::wstring_view name) {
        for (auto& command : ExplorerCommands(part))
            if (command.Name == name) return command;
        throw std::logic_error("no such command");
    }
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
    MainOptions().Layout = 1;
    EXPECT_GE(members->Bounds->Left, tree->Bounds->Left + tree->Bounds->Width);

    MainOptions().Layout = 0;
    auto& split = Find<TSplitter>(*form);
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

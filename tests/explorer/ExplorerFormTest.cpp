#include "ExplorerFixture.h"

using ExplorerForm = ExplorerTest;

static const TLines Source = {L"class A", L"{",       L"    int x;", L"    void Run()", L"    {", L"    }",
                              L"}",       L"class B", L"{",          L"    int y;",     L"}"};

TEST_F(ExplorerForm, FollowsTheCaretAndMovesIt) {
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    Buffer->Caret = {9, 8};
    Entities.Update();
    EXPECT_EQ(Selected(form), L"B.y");
    EXPECT_EQ(Buffer->Caret.Line, 9);   // the explorer has moved nothing

    auto& members = Find<TMembersList>(form);
    Buffer->Caret = {3, 0};
    Entities.Update();
    EXPECT_EQ(Selected(form), L"A.Run");
    members.Pick(0);
    EXPECT_EQ(Buffer->Caret, (TTextPos{2, 4}));
    members.Pick(1);
    EXPECT_EQ(Buffer->Caret.Line, 5);   // inside the body
}

TEST_F(ExplorerForm, ShowsTheCaretsPropertyWhenAsked) {
    TKeptOptions state{ExplorerFormState()};
    ExplorerFormState().MemberFilter = ckField;
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    int X { get { return 1; } }", L"}"});
    Buffer->Caret = {2, 25};
    form.LocateEditorPos(TLWExplorerForm::TLocate::Command);
    EXPECT_EQ(Selected(form), L"A.get");
    EXPECT_EQ(*ExplorerFormState().MemberFilter, TCodeItems({ckField, ckProperty}));
}

TEST_F(ExplorerForm, StaysWhereItIsWhileTheUserTypes) {
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    Buffer->Caret = {9, 8};
    Entities.Update();
    auto typed = Source;
    typed[9] = L"    int y; int";
    UserTypes(typed);
    EXPECT_EQ(Selected(form), L"B.y");
    typed[0] = L"class A {";   // everything below stands in A for a moment
    UserTypes(typed);
    UserTypes(Source);
    EXPECT_EQ(Selected(form), L"B.y");
}

TEST_F(ExplorerForm, LetsGoOfAModelThatIsReplacedEvenWhenTheTextHasChangedAgain) {
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    Find<TTreeView>(form).Pick(1);
    FrontModule().RefreshModule();   // as commands do, while the main thread has no time for news
    FrontModule().MarkModified();
    MainThread().Run();
    Find<TMembersList>(form).Pick(0);
    EXPECT_EQ(Selected(form), L"B.y");
}

TEST_F(ExplorerForm, OtherMembersAreSeenFromTheFirstOne) {
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 500};
    TLines lines;
    for (auto* type : {L"class A", L"class B"}) {
        lines.insert(lines.end(), {type, L"{"});
        for (int i = 0; i < 50; i++)
            lines.push_back(L"    int x" + std::to_wstring(i) + L";");
        lines.push_back(L"}");
    }
    Open(L"A.cs", lines);
    auto& members = Find<TMembersList>(form);
    members.Pick(49);
    members.Reveal(49);
    const int top = members.Top;
    EXPECT_GT(top, 0);
    lines.insert(lines.begin(), L"using System;");
    UserTypes(lines);
    EXPECT_EQ(members.Top, top);
    Find<TTreeView>(form).Pick(1);
    EXPECT_EQ(members.Top, 0);
}

TEST_F(ExplorerForm, OfChangedMembersTheOneThatSaysMostHasTheFocus) {
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    int x;", L"    void Run() { }", L"    int X", L"    {",
                   L"        get { return x; }", L"    }", L"    event EventHandler E;", L"}"});
    auto& result = FrontModule().GetModuleEditor().EditResult;
    for (int line : {2, 3, 4, 8})
        result.AddEntityLine(line);
    FrontModule().Notify(meEditEnded);
    EXPECT_EQ(Selected(form), L"A.X");
    EXPECT_EQ(Find<TMembersList>(form).Marked().size(), 4u);
}

TEST_F(ExplorerForm, WhatCSharpLacksEndsWithThePascalModule) {
    TLWExplorerForm form;
    Open(L"U.pas", {L"unit U;", L"interface", L"implementation", L"end."});
    form.SetRearrangeMode(rmImplementations);
    Open(L"A.cs", {L"class A", L"{", L"    void Run() { }", L"}"});
    EXPECT_EQ(Find<TMembersList>(form).RowCount(), 1);
    Open(L"B.cs", {L"namespace Shop", L"{", L"    enum Kind { Small }", L"}"});
    EXPECT_EQ(Selected(form), L"Shop");   // there is no class to begin with
}

TEST_F(ExplorerForm, AClickGoesThereAlsoRightAfterTypingAndAgain) {
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 700};
    Open(L"A.cs", Source);
    Buffer->Caret = {3, 8};
    Entities.Update();
    const auto click = [](TRowView& view, int row) {
        const auto at = MiddleOf(view.LabelRect(row));
        view.Press(at, 0);
        view.Release(at);
    };
    click(Find<TTreeView>(form), 0);
    EXPECT_EQ(Buffer->Caret.Line, 0);
    Texts.Lines.insert(Texts.Lines.begin(), L"using System;");
    FrontModule().MarkModified();
    click(Find<TMembersList>(form), 0);
    EXPECT_EQ(Buffer->Caret.Line, 3);
}

TEST_F(ExplorerForm, KeepsWhatIsSelectedInAnotherOrder) {
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    class B : C { }", L"}", L"class C { }"});
    Buffer->Caret = {2, 12};
    Entities.Update();
    for (auto mode : {dmHierarchy, dmSorted, dmCode}) {
        MainOptions().ContentsDisplayMode = mode;
        EXPECT_EQ(Find<TTreeView>(form).Selected->KnownAs().back(), L'B') << int(mode);
    }
}

TEST_F(ExplorerForm, SelectsTheTypeThatWasChanged) {
    TLWExplorerForm form;
    Open(L"A.cs", {L"namespace Shop", L"{", L"    class A { }", L"    class B { }", L"}"});
    auto& result = FrontModule().GetModuleEditor().EditResult;
    result.SetEntityLine(0);
    result.AddEntityLine(3);
    FrontModule().Notify(meEditEnded);
    EXPECT_EQ(Selected(form), L"B");
}

TEST_F(ExplorerForm, ShowsTheCaretsClassAfterTheSelectedOneIsUndone) {
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    Buffer->Caret = {3, 8};
    Entities.Update();
    form.OnFocus(true);
    auto longer = Source;
    longer.insert(longer.end(), {L"class C", L"{", L"}"});
    UserTypes(longer);
    Find<TTreeView>(form).Pick(2);
    Buffer->Caret = {3, 8};
    UserTypes(Source);
    EXPECT_EQ(Selected(form), L"A.Run");
}

TEST_F(ExplorerForm, GoesOnWithTheNextMemberAfterOneIsDeleted) {
    struct : TUser {
        TAnswer Ask(const TQuestion&) override { return TAnswer::Ok; }
    } user;
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    int x;", L"    int y;", L"    int z;", L"}"});
    auto& members = Find<TMembersList>(form);
    members.Pick(1);
    members.SetFocus();
    form.OnFocus(true);
    for (auto* next : {L"A.z", L"A.x", L"A"}) {
        form.Run(Command(epMembers, L"DeleteMembersAction"));
        EXPECT_EQ(Selected(form), next);
    }
}

TEST_F(ExplorerForm, TabPassesByTheSearchAndItsFirstLetterBeginsIt) {
    MainOptions().AutoModuleSearch = true;
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 700};
    Open(L"A.cs", Source);
    auto& tree = Find<TTreeView>(form);
    tree.Pick(0);
    tree.SetFocus();
    TControl* search = nullptr;
    while (form.Focused != &Find<TMembersList>(form)) {
        ASSERT_TRUE(static_cast<TForm&>(form).Key(kTab));
        if (dynamic_cast<TSearchField*>(form.Focused)) search = form.Focused;
    }
    EXPECT_EQ(Selected(form), L"A");
    ASSERT_TRUE(search);
    search->Char(L'x');
    EXPECT_EQ(Selected(form), L"Module Search");
}

TEST_F(ExplorerForm, FindsMembersByAPartOfTheirName) {
    TLWExplorerForm form;
    Open(L"A.cs", Source);
    auto& members = Find<TMembersList>(form);
    form.FocusMemberSearch(true);
    auto& search = dynamic_cast<TEdit&>(*form.Focused);
    search.Type(L"ru");
    EXPECT_EQ(members.Reading(), L"A\r\nRun( ): void;\r\n");
    search.Key(kEnter);
    EXPECT_EQ(Buffer->Caret.Line, 5);
    search.Key(kEscape);
    EXPECT_EQ(*search.Text, L"");
    for (bool toEditor : {false, true}) {
        MainOptions().EscapeFocussesEditor = toEditor;
        ExplorerWindow().FocusMemberSearch(true);
        EXPECT_FALSE(HasButton(form, L"EditClassAction"));
        static_cast<TForm&>(form).Key(kEscape);
        EXPECT_EQ(Selected(form), L"A.Run");
        EXPECT_TRUE(HasButton(form, L"EditClassAction"));   // the commands of its class are there again
    }
}

TEST_F(ExplorerForm, TwoShowTheSameAndCloseInAnyOrder) {
    auto first = std::make_unique<TLWExplorerForm>();
    auto second = std::make_unique<TLWExplorerForm>();
    Open(L"A.cs", Source);
    Buffer->Caret = {9, 8};
    Entities.Update();
    EXPECT_EQ(Selected(*first), L"B.y");
    EXPECT_EQ(Selected(*second), L"B.y");
    first.reset();
    ExplorerWindow().LocateEditorPos();
    second.reset();
    ExplorerWindow().LocateEditorPos();
}

TEST_F(ExplorerTest, ANewModuleOpensAtItsClass) {
    MainOptions().SelectDefaultClass = true;
    TLWExplorerForm form;
    const TLines source = {L"using System;", L"class A", L"{", L"}", L"class B", L"{", L"}"};
    Open(L"A.cs", source);
    EXPECT_EQ(Buffer->Caret.Line, 1);
    Entities.Update();
    EXPECT_EQ(Selected(form), L"A");

    Buffer->Caret = {4, 0};   // whoever opens it goes somewhere at once
    Open(L"B.cs", source);
    EXPECT_EQ(Buffer->Caret.Line, 4);

    Buffer->Caret = {0, 0};   // the user comes back to the first one
    Open(L"A.cs", source);
    EXPECT_EQ(Buffer->Caret.Line, 0);
}

TEST_F(ExplorerTest, ANewModuleStaysWhereSomebodyHasBegunToWork) {
    MainOptions().SelectDefaultClass = true;
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 700};
    const auto opens = [&](const wchar_t* name, TTextPos caret) {
        Texts.Others[name] = {};
        Cache.FindOrAdd(name)->IsTouched = std::wstring_view(name) == L"Touched.cs";
        Buffer->Caret = caret;
        Open(name, {L"", L"class A { }"});
        return Buffer->Caret;
    };
    const TTextPos start, itsClass{1, 0}, typed{0, 12};
    EXPECT_EQ(opens(L"Untouched.cs", start), itsClass);
    EXPECT_EQ(opens(L"Typed.cs", typed), typed);
    EXPECT_EQ(opens(L"Touched.cs", start), start);
    Buffer->Selection = {start, {0, 1}};
    EXPECT_EQ(opens(L"Selected.cs", start), start);
}

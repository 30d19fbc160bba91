#include "commands/ToolServices.h"
#include "dialogs/Dialogs.h"
#include "dialogs/members/CSPropertyForm.h"
#include "dialogs/members/ModifiersForm.h"
#include "dialogs/members/ResClauseForm.h"
#include "ExplorerFixture.h"
#include "shared/EditorFactory.h"
#include "shared/settings/UsageLog.h"
#include "sourcemodel/services/TypeHistories.h"

// Keys and commands on an explorer without windows: on Windows the stand-in host drives a real one.
using ExplorerCommandsTest = ExplorerTest;

static const TLines Classes = {L"class A", L"{",           L"    int x;", L"    int y;", L"    void Run() { }",
                               L"}",       L"interface I", L"{",          L"}"};
static const TLines Unit = {L"unit U;",
                            L"interface",
                            L"type",
                            L"  TA = class",
                            L"    x: Integer;",
                            L"    procedure Run;",
                            L"  end;",
                            L"implementation",
                            L"procedure TA.Run;",
                            L"begin",
                            L"end;",
                            L"end."};

TEST_F(ExplorerCommandsTest, KeysWorkOnWhatIsSelected) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    auto& members = Find<TMembersList>(form);
    auto& tree = Find<TTreeView>(form);

    members.SetFocus();
    members.Pick(0);
    members.Pick(1, kCtrl);
    user.Key(form, kCtrl + kAlt + 'N');
    EXPECT_EQ(Clipboard().Text(), L"A.x\r\nA.y");
    user.Key(form, kCtrl + 'A');
    user.Key(form, kCtrl + 'N');
    EXPECT_EQ(Clipboard().Text(), L"x\r\ny\r\nRun");
    tree.SetFocus();
    user.Key(form, kCtrl + 'N');
    EXPECT_EQ(Clipboard().Text(), L"A");

    // With Ctrl the focus can be on a row that is not selected: it is not meant.
    members.SetFocus();
    members.Pick(0);
    members.Pick(1, kCtrl);
    members.Pick(1, kCtrl);
    EXPECT_EQ(form.Selection().Member->Name, L"x");
}

// And the documentation pane with it.
TEST_F(ExplorerCommandsTest, TheCaretGoesToWhatIsPastedOrDropped) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    auto& members = Find<TMembersList>(form);
    auto& tree = Find<TTreeView>(form);
    const auto expectBoth = [&](const std::wstring& entity) {
        EXPECT_EQ(Selected(form), entity);
        EXPECT_EQ(FindChildItemAtLine(FrontModule().GetModuleItem(), Buffer->Caret.Line)->GetFullName(), entity);
    };
    members.SetFocus();
    members.Pick(2);
    user.Key(form, kCtrl + 'C');
    user.Key(form, kCtrl + 'V');
    expectBoth(L"A.Run1");
    TDrag drag{members, 1};
    ASSERT_EQ(tree.LabelOf(drag.Row), L"I");
    tree.OnDrop(drag);
    expectBoth(L"I.Run1");
    tree.SetFocus();
    user.Key(form, kCtrl + 'C');
    user.Key(form, kCtrl + 'V');
    expectBoth(L"I1");
}

// The user has typed above the member, and nobody has told the explorer yet.
TEST_F(ExplorerCommandsTest, CommandsWorkOnTheTextAsItIsNow) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    auto& members = Find<TMembersList>(form);
    members.SetFocus();
    members.Pick(1);
    Texts.Lines.insert(Texts.Lines.begin(), {L"// First", L"// Second"});
    FrontModule().MarkModified();
    Desktop->HeldKeys = kShift;   // deletes without a question
    user.Key(form, kCtrl + 'X');
    Desktop->HeldKeys = 0;
    auto expected = Classes;
    expected.erase(expected.begin() + 3);
    expected.insert(expected.begin(), {L"// First", L"// Second"});
    EXPECT_EQ(JoinLines(Texts.Lines), JoinLines(expected));
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

// While a name is typed into the explorer, the source goes on changing around and in what gets it.
TEST_F(ExplorerCommandsTest, ATypedNameIsNotLostWhenTheSourceChanges) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    auto& members = Find<TMembersList>(form);
    form.OnFocus(true);
    members.SetFocus();
    members.Pick(2);
    user.Key(form, kF2);
    auto& editor = dynamic_cast<TEdit&>(*form.Focused);
    user.Type(editor, L"Start");
    auto changed = Classes;
    changed.insert(changed.begin(), L"// a");
    UserTypes(changed);                                 // it has been read
    Texts.Lines.insert(Texts.Lines.begin(), L"// b");   // and this not yet
    Texts.Lines[6] = L"    void Run(int n) { }";
    FrontModule().MarkModified();
    user.Key(form, kEnter);
    EXPECT_EQ(Texts.Lines[6], L"    void Start(int n) { }");
    EXPECT_EQ(Selected(form), L"A.Start");

    user.Key(form, kF2);
    user.Type(editor, L"Stop");
    editor.Left();   // he goes on in the editor
    EXPECT_EQ(Texts.Lines[6], L"    void Stop(int n) { }");
    EXPECT_EQ(form.Focused, &members);
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

// He goes on with it: nothing else may be selected, and nothing less.
TEST_F(ExplorerCommandsTest, WhatTheUserHasChangedStaysSelected) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    private int size;", L"    public int Size { get { return size; } }", L"}"});
    auto& members = Find<TMembersList>(form);
    form.OnFocus(true);
    members.SetFocus();
    members.Pick(1);
    EXPECT_EQ(Selected(form), L"A.Size");
    user.Key(form, kF2);
    user.Type(dynamic_cast<TEdit&>(*form.Focused), L"Width");
    user.Key(form, kEnter);
    EXPECT_EQ(Texts.Lines[2], L"    private int width;");
    EXPECT_EQ(Selected(form), L"A.Width");
    EXPECT_EQ(members.Marked().size(), 1u);

    members.Pick(0, kCtrl);
    const auto both = members.Marked();
    form.ChangeVisibility(scPublic);   // the property is public already
    EXPECT_EQ(Texts.Lines[2], L"    public int width;");
    EXPECT_EQ(members.Marked(), both);
}

TEST_F(ExplorerCommandsTest, ARenamedResultOfASearchIsSeenAmongOthers) {
    MainOptions().AutoModuleSearch = true;
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    auto& members = Find<TMembersList>(form);
    for (auto& [row, selected] : {std::pair{1, L"A.New"}, {0, L"New"}}) {   // a method and its class
        form.FocusMemberSearch(true);
        auto& search = dynamic_cast<TEdit&>(*form.Focused);
        user.Type(search, row ? L"ru" : L"new");
        EXPECT_TRUE(form.Selection().IsModuleSearch());
        members.SetFocus();
        members.Pick(row);
        user.Key(form, kF2);
        user.Type(dynamic_cast<TEdit&>(*form.Focused), L"New");
        user.Key(form, kEnter);
        EXPECT_EQ(*search.Text, L"");
        EXPECT_EQ(Selected(form), selected);
    }
}

TEST_F(ExplorerCommandsTest, UsesAreCountedForTheLanguageOfTheModule) {
    constexpr const wchar_t* name = L"RenameMemberAction";
    UsageLogger().RegisterEntry(L"", name, L"");
    const auto counters = [&] {
        return std::ranges::find(UsageLogger().Entries(), name, &TUsageLogEntry::Name)->Counters;
    };
    const auto before = counters();
    TUser user;
    TLWExplorerForm form;
    CountUse(name);   // without a module
    Open(L"A.cs", Classes);
    auto& members = Find<TMembersList>(form);
    members.SetFocus();
    members.Pick(2);
    for (auto* typed : {L"Run", L"Start"}) {   // the first one is its name already
        user.Key(form, kF2);
        user.Type(dynamic_cast<TEdit&>(*form.Focused), typed);
        user.Key(form, kEnter);
    }
    const auto now = counters();
    EXPECT_EQ(now[lanUndefined] - before[lanUndefined], 1);
    EXPECT_EQ(now[lanCSharp] - before[lanCSharp], 1);
}

TEST_F(ExplorerCommandsTest, EachNodeLeadsToItsPlaceAndItsOptions) {
    struct TPages : TCommandDialogs {
        std::wstring Opened;
        void ShowOptions(const std::wstring& page) override { Opened = page; }
    } pages;
    TKeptOptions state(ExplorerFormState());
    ExplorerFormState().ShowContainedRegions = true;
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", {L"using System;", L"class A", L"{", L"    #region Fields", L"    int x;", L"    #endregion", L"}"});
    auto& tree = Find<TTreeView>(form);
    tree.SetFocus();
    auto pick = [&](const std::wstring& text) {
        for (int row = 0; row < tree.RowCount(); row++)
            if (tree.NodeAt(row).Text == text) return tree.Pick(row);
        ADD_FAILURE() << Utf8(text) << " is not in\n" << Utf8(tree.Reading());
    };
    auto pageOf = [&](const std::wstring& text) {
        pick(text);
        form.Run(Command(epForm, L"PropertiesAction"));
        return pages.Opened;
    };
    pick(L"Fields");
    EXPECT_EQ(Buffer->Caret.Line, 3);
    EXPECT_FALSE(Buffer->Focused);
    user.Key(form, kEnter);
    EXPECT_TRUE(Buffer->Focused);
    EXPECT_EQ(pageOf(L"Live Metrics"), L"LiveMetrics");
    EXPECT_EQ(pageOf(L"Module Search"), L"Searching");
}

TEST_F(ExplorerCommandsTest, PicturesOfNamesLeadToTheirDeclarations) {
    TUser user;
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 900};
    Open(L"A.cs",
         {L"class Base { }", L"class A : Base, I", L"{", L"}", L"interface I", L"{", L"    void Run();", L"}"});
    auto& tree = Find<TTreeView>(form);
    int row = 0;
    while (tree.NodeAt(row).Picture != TPicture::SupportedInterface)
        row++;
    const auto name = tree.TextRect(row);
    tree.Press({name.Left + 1, name.Top + 1}, 0);
    tree.Release({name.Left + 1, name.Top + 1});
    EXPECT_EQ(form.Selection().Item, nullptr);
    tree.Press({name.Left - 5, name.Top + 1}, 0);
    ASSERT_NE(form.Selection().Item, nullptr);
    EXPECT_EQ(form.Selection().Item->Kind, ckInterface);
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

TEST_F(ExplorerCommandsTest, BackspaceLeadsOutOfANodeAndThenToTheAncestor) {
    MainOptions().ContentsDisplayMode = dmCode;
    TUser user;
    TLWExplorerForm form;
    Open(L"U.pas", {L"unit U;", L"interface", L"type", L"  TA = class(TObject)", L"  end;", L"  TB = class(TA)",
                    L"  type", L"    TInner = class", L"    end;", L"  end;", L"implementation", L"end."});
    auto& tree = Find<TTreeView>(form);
    tree.SetFocus();
    tree.Pick(2);
    EXPECT_EQ(Selected(form), L"TInner");
    user.Key(form, kBack);
    EXPECT_EQ(Selected(form), L"TB");
    user.Key(form, kBack);
    EXPECT_EQ(Selected(form), L"TA");
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

TEST_F(ExplorerCommandsTest, WhereTheLastClassHasGoneTheModuleIsSelected) {
    struct : TPrompts {
        TAnswer Ask(const TQuestion&) override { return TAnswer::Ok; }
    } prompts;
    for (auto& [file, text] : {std::pair{L"A.cs", TLines{L"class A", L"{", L"}"}}, std::pair{L"U.pas", Unit}}) {
        TLWExplorerForm form;
        Open(file, text);
        Find<TTreeView>(form).Pick(0);
        form.Run(Command(epContents, L"DeleteClassAction"));
        EXPECT_EQ(Selected(form), L"Module");
    }
}

// The list shows the items that go until it hears of the new ones, and it remembers them by their names.
TEST_F(ExplorerCommandsTest, ItemsThatACommandTakesOutAreStillShown) {
    RegisterDialogs();
    TUser user;
    TLWExplorerForm form;
    auto& tree = Find<TTreeView>(form);
    auto& members = Find<TMembersList>(form);
    Desktop->User = [](TForm& dialog) {
        dynamic_cast<TLWCSPropertyEditorForm&>(dialog).SetBox.Click();
        dialog.Close(mrOk);
    };
    Open(L"A.cs", {L"class A", L"{", L"    int size;",
                   L"    public int Size { get { return size; } set { size = value; } }", L"}"});
    tree.Pick(tree.RowCount() - 1);
    members.Pick(1);
    form.Run(Command(epMembers, L"EditMemberAction"));
    MainThread().Run();
    EXPECT_EQ(FindText(JoinLines(Texts.Lines), L"set"), std::wstring::npos) << Utf8(JoinLines(Texts.Lines));
    Desktop->User = {};
    TypeNamesHistory(lanCSharp).clear();   // other tests begin without

    Open(L"U.pas", {L"unit U;", L"interface", L"uses Types;", L"implementation", L"uses Classes;", L"end."});
    tree.Pick(0);
    members.Pick(0);
    Buffer->Caret = {4, 6};
    FrontModule().GetModuleEditor().MoveUp();
    MainThread().Run();
    EXPECT_EQ(Texts.Lines[2], L"uses Types, Classes;");
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

TEST_F(ExplorerCommandsTest, MembersMoveInRearrangeMode) {
    TUser user;
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    MainOptions().DetailsSortMode = moName;
    auto& members = Find<TMembersList>(form);
    members.SetFocus();
    user.Key(form, kCtrl + kAlt + 'R');
    members.Pick(1);
    user.Key(form, kCtrl + kShift + kAlt + kUp);
    EXPECT_EQ(Texts.Lines[2], L"    int y;");

    Open(L"U.pas", {L"unit U;", L"interface", L"type", L"  TA = class", L"    X: Integer;", L"    Y: Integer",
                    L"  end;", L"implementation", L"end."});
    members.Pick(1);
    user.Key(form, kCtrl + kShift + kAlt + kUp);
    EXPECT_EQ(Texts.Lines[4], L"    Y: Integer;");
    EXPECT_EQ(Texts.Lines[5], L"    X: Integer;");
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

TEST_F(ExplorerCommandsTest, PascalClassesGetMethodResolutionClauses) {
    RegisterDialogs();
    TUser user;
    TLWExplorerForm form;
    Desktop->User = [&](TForm& open) {
        auto& dialog = dynamic_cast<TLWResClauseEditorForm&>(open);
        user.Type(dialog.ImpMethodEdit, L"Run");
        user.Click(dialog.Ok);
    };
    Open(L"U.pas", Unit);
    form.Run(Command(epMembers, L"AddResClauseAction"));
    const auto text = JoinLines(Texts.Lines);
    EXPECT_NE(text.find(L"procedure IUnknown._AddRef = Run;"), text.npos) << Utf8(text);
}

// From the menu of the members, through the dialog, into the source.
TEST_F(ExplorerCommandsTest, ModifiersOfSelectedMembersChange) {
    struct TDialogs {
        TDialogs() { EditorFactory().RegisterEditor(ekCSharpModifiers, EditModifiers); }
        ~TDialogs() { EditorFactory().UnregisterEditor(ekCSharpModifiers); }
    } dialogs;
    TUser user;
    TLWExplorerForm form;
    auto& members = Find<TMembersList>(form);
    auto item = std::ranges::find_if(
        members.Menu, [](auto& each) { return each.Action && each.Action->Name == L"ChangeModifiersAction"; });
    ASSERT_NE(item, members.Menu.end());
    auto& action = *item->Action;
    int opened = 0;
    Desktop->User = [&](TForm& open) {
        auto& dialog = dynamic_cast<TLWQCSModifiersForm&>(open);
        opened++;
        user.Click(*dialog.ModifiersFrame.BindingGroup.Buttons[cbStatic - 1]);
        user.Click(dialog.ReadonlyBox);
        user.Click(dialog.Ok);
    };
    auto change = [&] {
        user.Chooses(action);
        Guard([&] { members.PopupMenu(members.MenuPoint()); });
    };

    Open(L"A.cs", {L"class A", L"{", L"    private int x;", L"    int y;", L"    public virtual void Run() { }", L"}",
                   L"class B", L"{", L"    int z;", L"}"});
    members.SetFocus();
    members.Pick(1);
    form.ChangeVisibility(scStrictPrivate);
    members.Pick(0);
    members.Pick(2, kCtrl);
    change();
    EXPECT_EQ(opened, 1);
    const TLines changed{L"class A",
                         L"{",
                         L"    private static readonly int x;",
                         L"    private int y;",
                         L"    public static void Run() { }",
                         L"}",
                         L"class B",
                         L"{",
                         L"    int z;",
                         L"}"};
    EXPECT_EQ(JoinLines(Texts.Lines), JoinLines(changed));
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());

    // What a search finds in several types has no modifiers in common.
    auto& tree = Find<TTreeView>(form);
    tree.Pick(tree.RowCount() - 1);
    ASSERT_EQ(form.Selection().IsModuleSearch(), true);
    members.SelectAll();
    change();
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(user.Errors, std::vector<std::wstring>{L"Operation not allowed for members in different classifiers"});
    EXPECT_EQ(JoinLines(Texts.Lines), JoinLines(changed));

    Open(L"U.pas", Unit);
    members.SelectAll();
    form.UpdateAll();
    EXPECT_FALSE(action.Visible);
}

TEST_F(ExplorerCommandsTest, ExcludingAModuleRemembersOnlyAYes) {
    struct : TPrompts {
        TAnswer Answer = TAnswer::No;
        int Asked = 0;
        TAnswer Ask(const TQuestion& question) override {
            Asked++;
            *question.DontAskAgain = true;
            return Answer;
        }
    } prompts;
    TKeptOptions state(ExplorerFormState());
    TLWExplorerForm form;
    Open(L"A.cs", Classes);
    auto exclude = [&] { form.Run(Command(epContents, L"ExcludeModuleAction")); };
    exclude();
    EXPECT_FALSE(ModuleCache().ExcludedModules.IsExcluded(L"A.cs"));
    prompts.Answer = TAnswer::Yes;
    exclude();
    EXPECT_TRUE(ModuleCache().ExcludedModules.IsExcluded(L"A.cs"));
    exclude();
    EXPECT_EQ(prompts.Asked, 2);
}

static int LostItems() {
    std::vector<TCodeItem*> types;
    FrontModule().GetModuleItem().CollectTypes(types, ClassKinds);
    int lost = 0;
    for (auto* type : types)
        for (auto& child : type->Children) {
            auto* routine = dynamic_cast<TProcItem*>(child.get());
            lost += child->LineNr < 0 || (routine && routine->ImplOrSelf().LineNr < 0);
        }
    return lost;
}

// Whatever is selected, each command does its work, asks, or says why it can't; and it leaves a text that can be undone.
TEST_F(ExplorerCommandsTest, EachOneRunsOnEachNode) {
    TKeptOptions state(ExplorerFormState());
    for (auto& [file, text] : {std::pair{L"A.cs", Classes}, std::pair{L"U.pas", Unit}}) {
        TLWExplorerForm form;
        Open(file, text);
        auto& tree = Find<TTreeView>(form);
        auto& members = Find<TMembersList>(form);
        for (auto part : {epForm, epContents, epMembers}) {
            for (auto& command : ExplorerCommands(part)) {
                SCOPED_TRACE(testing::Message() << file << " " << command.Name);
                TUser user;
                for (int row = 0; row < tree.RowCount(); row++) {
                    tree.Pick(row);
                    if (members.RowCount() > 0) members.Pick(0);
                    Guard([&] { form.Run(command); });
                    EXPECT_FALSE(FrontModule().Synchronizer().IsUpdating());
                    EXPECT_FALSE(Editing) << row;
                    EXPECT_EQ(LostItems(), 0) << row;
                    if (Texts.Lines != text) UserTypes(text);
                }
                for (auto& error : user.Errors)
                    EXPECT_EQ(error.find(L"std::"), error.npos) << Utf8(error);
            }
        }
    }
}

TEST_F(ExplorerCommandsTest, AncestorsAreFoundByTheNamesThatClassesGiveThem) {
    const std::tuple<const wchar_t*, TLines, const wchar_t*> cases[] = {
        // the ancestor stands in line 1
        {L"A.cs", {L"namespace N {", L"class Box<T> { }", L"class Bag : Box<int> { }", L"}"}, L"Bag"},
        {L"A.cs",
         {L"namespace N {", L"class Box { }", L"}", L"class Box : N.Box { }", L"class Bag : N.Box { }"},
         L"Bag"},
        {L"U.pas",
         {L"unit U; interface type", L"TBox<T> = class end;", L"TBag = class(TBox<Byte>) end;", L"end."},
         L"TBag"},
        {L"U.pas",
         {L"namespace U; interface type", L"IBox = interface end;", L"TBag = class(IBox) end;", L"end."},
         L"TBag"},
    };
    TUser user;
    TLWExplorerForm form;
    auto& tree = Find<TTreeView>(form);
    const std::function<TTreeNode*(TTreeNode&, std::wstring_view)> find = [&](auto& parent, auto name) -> TTreeNode* {
        for (auto& node : parent.Nodes) {
            if (node.Text == name) return &node;
            if (auto* inner = find(node, name)) return inner;
        }
        return nullptr;
    };
    for (auto& [file, lines, name] : cases) {
        Open(file, lines);
        UserTypes(lines);
        user.Select(tree, *find(tree.Root, name));
        tree.SetFocus();
        user.Key(form, kBack);
        EXPECT_EQ(Buffer->Caret.Line, 1) << Utf8(JoinLines(lines));
    }
    EXPECT_EQ(user.Errors, std::vector<std::wstring>());
}

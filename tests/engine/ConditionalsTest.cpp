#include "engine/text/Conditionals.h"
#include "engine/csharp/CSharpEditor.h"
#include "engine/editor/EntityCommands.h"
#include "engine/text/OneBranch.h"
#include "PascalFixture.h"

// Conditional directives keep their partners, and code its branch.

TEST(Conditionals, AreReadFromTokens) {
    const TLines source{L"/*", L"#if NO", L"*/ a;",   L"#if A", L"#region R", L"#if B",
                        L"x",  L"#endif", L"#elif C", L"// c",  L"#endif",    L""};
    const TConditionals conditionals(source, lanCSharp);
    ASSERT_EQ(conditionals.Items.size(), 3u);
    EXPECT_EQ(conditionals.Items[1].Text, L"#if A");
    EXPECT_EQ(conditionals.Items[1].Directives, (std::vector{3, 8, 10}));
    using TBranches = std::vector<TConditionals::TBranch>;
    EXPECT_EQ(conditionals.BranchesAt(3), TBranches());
    EXPECT_EQ(conditionals.BranchesAt(6), (TBranches{{&conditionals.Items[1], 1}, {&conditionals.Items[2], 1}}));
    EXPECT_EQ(conditionals.BranchesAt(10), (TBranches{{&conditionals.Items[1], 2}}));
    EXPECT_EQ(conditionals.BranchesAt(11), TBranches());
    EXPECT_EQ(conditionals.CutBy(4, 8), nullptr);
    EXPECT_EQ(conditionals.CutBy(4, 9), &conditionals.Items[1]);
    EXPECT_FALSE(conditionals.HasCode(7, 11));

    EXPECT_TRUE(
        TConditionals({L"{$ifopt R+} (*$IF x*) {$IFEND} {$Else} {$I a.inc}", L"{$ENDIF}"}, lanPascal).AreMatched);
    EXPECT_FALSE(TConditionals({L"{$IFDEF A} a; {$ENDIF}", L"{$ELSE}"}, lanPascal).AreMatched);
}

TEST(Conditionals, FollowChangesThatLeaveThemAsTheyAre) {
    const TLines source{L"a;", L"#if A", L"b;", L"c;", L"#else", L"/*", L"*/", L"#endif", L"d;"};
    struct {
        int Line, Removed;
        TLines Added;
        bool IsFollowed;
    } cases[] = {
        {2, 1, {L"x;", L"// y"}, true}, {3, 1, {}, true},         {9, 0, {L"x;"}, true},  {1, 1, {}, false},
        {2, 0, {L"#if B"}, false},      {2, 0, {L"/* x"}, false}, {4, 1, {L"x;"}, false}, {6, 0, {L"x"}, false},
    };
    for (auto& [line, removed, added, isFollowed] : cases) {
        TConditionals followed(source, lanCSharp);
        ASSERT_EQ(followed.Follow(line, removed, added), isFollowed) << line;
        if (!isFollowed) continue;
        auto lines = source;
        lines.erase(lines.begin() + line, lines.begin() + line + removed);
        lines.insert(lines.begin() + line, added.begin(), added.end());
        const TConditionals fresh(lines, lanCSharp);
        ASSERT_EQ(followed.LineCount(), fresh.LineCount());
        for (size_t i = 0; i < fresh.Items.size(); i++)
            EXPECT_EQ(followed.Items[i].Directives, fresh.Items[i].Directives);
        for (int i = 0; i <= fresh.LineCount(); i++) {
            EXPECT_EQ(followed.BranchesAt(i).size(), fresh.BranchesAt(i).size());
            EXPECT_EQ(followed.HasCode(i, i + 1), fresh.HasCode(i, i + 1));
        }
    }
}

TEST(Conditionals, LeaveOneBranchOfEach) {
    const TLines source{L"{$IFDEF A}a{$ELSE}b{$ENDIF};", L"{$IFDEF A}", L"c;", L"{$ELSE}", L"d;", L"{$ENDIF}"};
    auto others = source;
    others[4].clear();
    EXPECT_EQ(OneBranchOfEach(source, {source, lanPascal}, {0, 12}), others);
    others = source;
    others[2].clear();
    EXPECT_EQ(OneBranchOfEach(source, {source, lanPascal}, {4, 0}), others);
}

class CSharpConditionals : public testing::Test {
protected:
    // The members of a class after a command on one of them, or the message that refuses it.
    std::wstring After(const std::wstring& members, const wchar_t* name, void (*command)(TModuleEditor&, TCodeItem&)) {
        M.Open(L"class C {\r\n" + members + L"}\r\n");
        auto error = ErrorOf([&] { command(M.Editor, M.Item(name)); });
        if (!error.empty()) return error;
        auto text = M.Host.Text();
        return text.substr(11, text.size() - 14);
    }
    TParsedModule<TCustomCSModuleEditor> M{lanCSharp, L""};
};

TEST_F(CSharpConditionals, AreTakenWholeOrNotAtAll) {
    auto remove = [](TModuleEditor& editor, TCodeItem& item) { DeleteEntity(editor, item); };
    auto comment = [](TModuleEditor& editor, TCodeItem& item) { CommentOutItem(editor, item); };
    const std::wstring attribute = L"int a;\r\n// b\r\n#if X\r\n[Obsolete]\r\n#endif\r\nint b;\r\n";
    EXPECT_EQ(After(attribute, L"b", remove), L"int a;\r\n");
    EXPECT_EQ(After(attribute, L"b", comment),
              L"int a;\r\n// TODO: b\r\n//// b\r\n//#if X\r\n//[Obsolete]\r\n//#endif\r\n//int b;\r\n");
    EXPECT_EQ(After(attribute, L"b", [](auto& editor, auto& item) { MoveItemUp(editor, &item); }),
              L"// b\r\n#if X\r\n[Obsolete]\r\n#endif\r\nint b;\r\nint a;\r\n");
    EXPECT_EQ(After(L"#if X\r\nvoid M(int a) {\r\n#else\r\nvoid M() {\r\n#endif\r\n}\r\nint b;\r\n", L"M", remove),
              L"int b;\r\n");
    EXPECT_EQ(After(L"#if X\r\nint c;\r\n[Obsolete]\r\n#endif\r\nint b;\r\n", L"b", remove),
              L"b and other code share #if X");
    EXPECT_EQ(After(L"int a; /* of\r\n a */\r\nint b;\r\n", L"a", remove), L"int b;\r\n");   // so are long comments
    EXPECT_EQ(After(L"int a; /* of\r\n a */ int b;\r\n", L"a", remove), L"a and other code share a comment");
}

TEST_F(CSharpConditionals, AreNotEnteredOrLeft) {
    auto up = [](TModuleEditor& editor, TCodeItem& item) { MoveItemUp(editor, &item); };
    auto down = [](TModuleEditor& editor, TCodeItem& item) { MoveItemDown(editor, &item); };
    const std::wstring members = L"int a;\r\n#if X\r\nint b;\r\nint c;\r\n#else\r\nint d;\r\n#endif\r\nint e;\r\n";
    EXPECT_EQ(After(members, L"a", down),
              L"#if X\r\nint b;\r\nint c;\r\n#else\r\nint d;\r\n#endif\r\nint a;\r\nint e;\r\n");
    EXPECT_EQ(After(members, L"e", up),
              L"int a;\r\nint e;\r\n#if X\r\nint b;\r\nint c;\r\n#else\r\nint d;\r\n#endif\r\n");
    EXPECT_EQ(After(members, L"b", down),
              L"int a;\r\n#if X\r\nint c;\r\nint b;\r\n#else\r\nint d;\r\n#endif\r\nint e;\r\n");
    EXPECT_EQ(After(members, L"b", up), L"Cannot move b past #if X");
    EXPECT_EQ(After(members, L"c", down), L"Cannot move c past #if X");
}

TEST_F(CSharpConditionals, AreThereAfterEveryCommand) {
    M.Open(L"#if A\r\nint a;\r\n#endif\r\n");
    const auto text = M.Host.Text();
    auto remove = [&](TEditMode mode) {
        return ErrorOf([&] {
            TEditBracket edit(M.Editor, mode);
            M.Editor.DeleteSourceLines(0, 1);
        });
    };
    EXPECT_EQ(remove(emChange), L"Nothing was changed: a compiler directive would have lost its partner");
    EXPECT_EQ(M.Host.Text(), text);
    EXPECT_FALSE(M.Editor.IsEditing());
    EXPECT_EQ(remove(emTextOnly), L"");   // the user's own lines
    EXPECT_EQ(M.Host.Text(), L"int a;\r\n#endif\r\n");
}

class PascalConditionals : public TPascalFixture {};

TEST_F(PascalConditionals, AreTakenWholeOrNotAtAll) {
    EXPECT_EQ(After(L"unit A;\r\nimplementation\r\nfunction F: Integer;\r\n{$IFDEF X}\r\nbegin\r\nend;\r\n{$ELSE}\r\n"
                    L"begin\r\nend;\r\n{$ENDIF}\r\n\r\nprocedure P;\r\nbegin\r\nend;\r\nend.\r\n",
                    L"F", [&](auto& item) { Editor.DeleteItem(item); }),
              L"unit A;\r\nimplementation\r\nprocedure P;\r\nbegin\r\nend;\r\nend.\r\n");

    M.Open(L"unit A;\r\ninterface\r\nprocedure P(A: Integer {$IFDEF D} = 0 {$ENDIF});\r\nimplementation\r\n"
           L"procedure P(A: Integer¦);\r\nbegin\r\nend;\r\nend.\r\n");
    const auto text = M.Host.Text();
    EXPECT_EQ(ErrorOf([&] { Editor.SyncDeclarationImplementation(); }),
              L"Cannot change a declaration that contains compiler directives: {$IFDEF D} {$ENDIF}");
    EXPECT_EQ(M.Host.Text(), text);

    M.Open(L"unit A;\r\nimplementation\r\nprocedure P{$IFDEF D}(A: Byte){$ENDIF};\r\nbegin\r\nend;\r\nend.\r\n");
    M.Item(L"P").Name = L"Q";
    EXPECT_EQ(ErrorOf([&] { Editor.RewriteDeclaration(M.Item(L"Q")); }),
              L"Cannot change a declaration that contains compiler directives: {$IFDEF D} {$ENDIF}");
}

TEST_F(PascalConditionals, AreNotPartedFromTheirBody) {
    M.Open(L"unit A;\r\nimplementation\r\nprocedure P;\r\nbegin\r\nend;\r\n{$IFDEF X}\r\nprocedure Q(a: T);\r\n"
           L"{$ELSE}\r\nprocedure Q(a: U);\r\n{$ENDIF}\r\nbegin\r\nend;\r\nend.\r\n");
    EXPECT_EQ(ErrorOf([&] { MoveItemDown(Editor, &M.Item(L"P")); }), L"Cannot move P past {$IFDEF X}");
}

TEST_F(PascalConditionals, NewRoutinesStandOutside) {
    Dialog = [](TProcData& item) { item.Name = L"New"; };
    auto add = [&](auto&) { Editor.AddProcedure(nullptr); };
    EXPECT_EQ(
        After(L"unit A;\r\ninterface\r\n{$IFDEF X}\r\nprocedure P;\r\n{$ENDIF}\r\nimplementation\r\n{$IFDEF X}\r\n"
              L"uses B;\r\n{$ELSE}\r\n// none\r\n{$ENDIF}\r\nend.\r\n",
              L"P", add),
        L"unit A;\r\ninterface\r\n{$IFDEF X}\r\nprocedure P;\r\n{$ENDIF}\r\n\r\nprocedure New;\r\n\r\n"
        L"implementation\r\n{$IFDEF X}\r\nuses B;\r\n{$ELSE}\r\n// none\r\n{$ENDIF}\r\n\r\nprocedure New;\r\n"
        L"begin\r\n\r\nend;\r\n\r\nend.\r\n");
}

TEST_F(PascalConditionals, KeepTheirRoutinesWhenOthersAreSorted) {
    EXPECT_EQ(After(L"unit A;\r\ninterface\r\nprocedure P;\r\nprocedure Q;\r\nprocedure R;\r\nimplementation\r\n\r\n"
                    L"procedure R; begin end;\r\n\r\n{$IFDEF X}\r\nprocedure Q; begin end;\r\n{$ENDIF}\r\n\r\n"
                    L"procedure P; begin end;\r\n\r\nend.\r\n",
                    L"P", [&](auto&) { Editor.RearrangeMembers(M.Module.get(), ImplementationsInDeclarationOrder); }),
              L"unit A;\r\ninterface\r\nprocedure P;\r\nprocedure Q;\r\nprocedure R;\r\nimplementation\r\n\r\n"
              L"procedure P; begin end;\r\n\r\nprocedure R; begin end;\r\n\r\n{$IFDEF X}\r\nprocedure Q; begin end;\r\n"
              L"{$ENDIF}\r\n\r\nend.\r\n");
}

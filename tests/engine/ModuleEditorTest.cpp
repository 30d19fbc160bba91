#include "engine/editor/ModuleEditor.h"
#include "engine/editor/EntityCommands.h"
#include "support/KeptOptions.h"
#include "support/TestEditor.h"
#include <gtest/gtest.h>

// The primitives with which every command changes lines, on a tree made by hand.
class ModuleEditor : public testing::Test {
protected:
    ModuleEditor() {
        Module.ModuleType = mtUnit;
        Editor.EditorInterface = &Host;
    }

    void Open(const std::wstring& markedText) {
        Host.UserSets(markedText);
        Host.EnsureModuleCurrent();
    }
    void OpenLines(int count) {
        std::wstring text;
        for (int i = 0; i < count; i++)
            text += L"line" + std::to_wstring(i) + L"\r\n";
        Open(text);
    }
    TProcData& AddRoutine(int line, int endLine, const std::wstring& name = L"Foo") {
        auto& routine = Module.Add<TProcData>();
        routine.Name = name;
        routine.LineNr = line;
        routine.SetEndAt(endLine, 1);
        routine.SetStartPos(1);
        return routine;
    }

    TTestEditor Host;
    TModuleItem Module;
    TModuleEditor Editor{&Module, &Host, lanPascal};
};

TEST_F(ModuleEditor, ShiftsTheModelTheMarkersAndTheResult) {
    OpenLines(20);
    auto& item = AddRoutine(10, 12);
    TEditBracket edit(Editor);
    TLineMarker before(Editor, 9), at(Editor, 11), inside(Editor, 13), behind(Editor, 15);
    Editor.EditResult.SetCursor(5, 16, -1);
    Editor.ReplaceLines(10, 5, {L"a", L"b"});
    EXPECT_EQ(at.Line, 11);
    EXPECT_EQ(inside.Line, 10);
    EXPECT_EQ(behind.Line, 12);
    EXPECT_EQ(item.LineNr, 10);
    EXPECT_EQ(Editor.EditResult.Cursor, (TTextPos{13, -1}));

    Editor.InsertLines(10, {L"c", L"d"});
    EXPECT_EQ(item.LineNr, 12);
    EXPECT_EQ(before.Line, 9);
    Editor.InsertLines(0, {L"e"}, rtKeep, &item);
    EXPECT_EQ(item.LineNr, 12);
    Editor.InsertLines(0, {L"f"}, rtKeep, TModuleEditor::NoModelShift());
    EXPECT_EQ(item.LineNr, 12);
    EXPECT_EQ(before.Line, 11);
}

TEST_F(ModuleEditor, CountsALineWithABreakAsTwo) {
    OpenLines(3);
    auto& item = AddRoutine(1, 2);
    TEditBracket edit(Editor);
    Editor.InsertLines(1, {L"a\r\nb", L"c\n"});
    EXPECT_EQ(item.LineNr, 5);
    EXPECT_EQ(Editor.Lines(), SplitLines(Host.Text()));
}

TEST_F(ModuleEditor, KeepsTheCaretInReplacedLinesAndLeavesEqualOnesAlone) {
    OpenLines(20);
    Host.SetCursorPos({13, 5});
    std::vector<std::string> calls;
    Host.OnCall = [&](const char* call) { calls.push_back(call); };
    TEditBracket edit(Editor);
    Editor.ReplaceLines(10, 5, {L"line10", L"b"});
    EXPECT_EQ(Host.Caret, (TTextPos{12, 5}));
    calls.clear();
    Editor.ReplaceLine(10, L"line10");
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "DeleteLines"), 0);
}

TEST_F(ModuleEditor, ReplacesAndDeletesRangesOfText) {
    struct {
        const wchar_t *Text, *Replaced, *Deleted;
    } cases[] = {
        {L"a «b c» d\r\n", L"a X d\r\n", L"a  d\r\n"},
        {L"a «b\r\n  c\r\n  d» e\r\nf\r\n", L"a X e\r\nf\r\n", L"a  e\r\nf\r\n"},
        {L"a\r\n  «b»\r\nc\r\n", L"a\r\n  X\r\nc\r\n", L"a\r\nc\r\n"},
    };
    for (auto& [text, replaced, deleted] : cases) {
        Open(text);
        auto range = *Host.Selection;
        {
            TEditBracket edit(Editor);
            Editor.ReplaceTextRange(range, L"X");
        }
        EXPECT_EQ(Host.Text(), replaced);
        Open(text);
        {
            TEditBracket edit(Editor);
            Editor.DeleteTextRange(range);
        }
        EXPECT_EQ(Host.Text(), deleted);
    }
    Open(L"a\r\n  b«\r\n  }» c\r\n");
    TEditBracket edit(Editor);
    Editor.ReplaceTextRange(*Host.Selection, L";\nX", TModuleEditor::tlOwnLine);
    EXPECT_EQ(Host.Text(), L"a\r\n  b;\r\nX\r\n   c\r\n");
}

TEST_F(ModuleEditor, DeletesEntitiesWithOneBlankLineEach) {
    Open(L"unit A;\r\n\r\nA1\r\nA2\r\n\r\n// B\r\nB1\r\n\r\n\r\nC\r\n");
    auto& a = AddRoutine(2, 3, L"A");
    auto& b = AddRoutine(6, 6, L"B");
    b.PrologLine = 5;
    int deletions = 0;
    Host.OnCall = [&](std::string_view call) {
        if (call == "DeleteLines") deletions++;
    };
    TEditBracket edit(Editor);
    Editor.DeleteEntityList({&b, &a, &Module});
    EXPECT_EQ(Host.Text(), L"unit A;\r\n\r\n\r\nC\r\n");
    EXPECT_EQ(deletions, 1);
    EXPECT_EQ(a.LineNr, -1);
}

TEST_F(ModuleEditor, RefusesToDeleteWhatSharesALine) {
    Open(L"procedure A; procedure B;\r\nend.\r\n");
    auto& a = AddRoutine(0, 0, L"A");
    auto& b = AddRoutine(0, 0, L"B");
    EXPECT_THROW(DeleteEntity(Editor, a), EZERavuvException);
    EXPECT_EQ(Host.Text(), L"procedure A; procedure B;\r\nend.\r\n");
    DeleteMembers(Editor, {&a, &b});
    EXPECT_EQ(Host.Text(), L"end.\r\n");
}

TEST_F(ModuleEditor, ReplacesIdentifiersInOnePass) {
    struct {
        const wchar_t* Text;
        TRename Rename;
        const wchar_t* Result;
    } cases[] = {
        {L"foo := Foo + 1; // Foo\r\n", {L"Foo", L"FooBar"}, L"FooBar := FooBar + 1; // Foo\r\n"},
        {L"Foo := 'Foo'; // foo\r\n", {L"Foo", L"X", true}, L"X := 'X'; // X\r\n"},
        {L"type T = A; &Type := '&Type';\r\n", {L"&Type", L"Kind", true}, L"type T = A; Kind := '&Type';\r\n"},
        {L"A - B\r\nunfinished ' A\r\nA\r\n", {}, L"B - A\r\nunfinished ' A\r\nB\r\n"},
    };
    cases[3].Rename.Names = {{L"A", L"B"}, {L"B", L"A"}};
    for (auto& [text, rename, result] : cases) {
        Open(text);
        EXPECT_TRUE(Editor.ReplaceIdentifiersInLines(0, 9, rename));
        EXPECT_EQ(Host.Text(), result);
    }
    Open(L"A A«A A» A\r\nA\r\n");   // only whole words inside the range
    EXPECT_TRUE(Editor.ReplaceIdentifiers(*Host.Selection, {L"A", L"X"}));
    EXPECT_EQ(Host.Text(), L"A AA X A\r\nA\r\n");
    EXPECT_FALSE(Editor.ReplaceIdentifiersInLines(0, 1, {L"a", L"A"}));
}

TEST_F(ModuleEditor, NewLinesEndAsThoseOfTheFileAndAreIndentedAsTheOptionsSay) {
    const TKeptOptions kept(Editor.Options);
    struct {
        const wchar_t* Text;
        bool UseTabs;
        const wchar_t* Result;
    } cases[] = {{L"begin\n\tA;\nend.\n", false, L"begin\n\tA;\n  B;\nend.\n"},
                 {L"begin\r\n  A;\r\nend.", true, L"begin\r\n  A;\r\n\tB;\r\nend."}};
    for (auto& [text, useTabs, result] : cases) {
        Editor.Options.UseTabs = useTabs;
        Open(text);
        TEditBracket edit(Editor);
        Editor.InsertLines(2, {L"  B;"});
        EXPECT_EQ(Host.Text(), result);
    }
}

TEST_F(ModuleEditor, RewritesAProlog) {
    Open(L"// old\r\n// more\r\nA\r\n");
    auto& a = AddRoutine(2, 2, L"A");
    a.PrologLine = 0;
    Editor.ReplaceProlog(a, {L"// new"});
    EXPECT_EQ(Host.Text(), L"// new\r\nA\r\n");
    EXPECT_EQ(a.PrologLine, 0);
    EXPECT_EQ(a.LineNr, 1);
    Editor.ReplaceProlog(a, {});
    EXPECT_EQ(a.PrologLine, -1);
    a.LineNr = -1;
    EXPECT_THROW(Editor.ReplaceProlog(a, {}), EZERavuvException);
}

TEST_F(ModuleEditor, LeavesTheTextAsItWasWhenACommandFails) {
    const wchar_t text[] = L"A\r\n«B\r\n»C";
    Open(text);
    auto& a = AddRoutine(0, 0, L"A");
    auto command = [&] {
        TEditBracket edit(Editor);
        Editor.InsertLines(1, {L"new"});
        {
            TEditBracket inner(Editor);
            Editor.ReplaceLine(0, L"changed");
        }
        Editor.DeleteSourceLines(2, 1);
        Editor.EditResult.AddEntityLine(1);
    };
    for (int failing = 1;; failing++) {   // the host fails at each call in turn
        int calls = 0;
        Open(text);
        a.LineNr = 0;
        Host.OnCall = [&](const char*) {
            if (++calls == failing) throw EError(L"The host is busy");
        };
        try {
            command();
            break;
        } catch (const EError&) {}
        Host.OnCall = nullptr;
        EXPECT_FALSE(Editor.IsEditing());
        if (Host.Text() == L"changed\r\nnew\r\nC") continue;   // only the parse that follows has failed
        EXPECT_EQ(Host.MarkedText(), text) << failing;
        EXPECT_TRUE(Editor.EditResult.EntityLines.empty());
    }
    Host.OnCall = nullptr;
    EXPECT_EQ(Host.Text(), L"changed\r\nnew\r\nC");
    Editor.UndoLast();
    EXPECT_EQ(Host.MarkedText(), text);
}

TEST_F(ModuleEditor, ClosesABracketThatCannotBegin) {
    OpenLines(3);
    Module.ModuleType = mtNone;
    EXPECT_THROW(TEditBracket edit(Editor), EZERavuvException);
    { TEditBracket edit(Editor, emTextOnly); }
    Module.ModuleType = mtUnit;
    Host.InStep = false;
    EXPECT_THROW(TEditBracket edit(Editor), EAbort);
    Host.InStep = true;
    Editor.Options.EnableAutoIDESync();
    Host.OnCall = [](std::string_view call) {
        if (call == "GetEditorOptions") throw EError(L"no");
    };
    EXPECT_THROW(TEditBracket edit(Editor), EError);
    EXPECT_FALSE(Editor.IsEditing());
    Host.OnCall = nullptr;
    Host.Options = {4, 2000, true};
    { TEditBracket edit(Editor); }
    EXPECT_EQ(Editor.Options.BlockIndention, 4);
    EXPECT_EQ(Editor.Options.WrapMargin, 1024);
    EXPECT_TRUE(Editor.Options.UseTabs);
    Editor.Options.AutoIDESync = false;
    Editor.Options.BlockIndention = 2;
    Editor.Options.WrapMargin = 80;
    Editor.Options.UseTabs = false;
}

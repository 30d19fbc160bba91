#include "support/TestEditor.h"
#include <gtest/gtest.h>

// What the other tests of the engine rely on.

TEST(TestEditor, ChangesLinesAndKeepsLineEnds) {
    TTestEditor editor(L"one\ntwo\r\nth¦ree");
    editor.EnsureModuleCurrent();
    editor.BeginUpdate(emChange);
    editor.InsertLines(1, {L"new"});
    EXPECT_EQ(editor.MarkedText(), L"one\nnew\ntwo\r\nth¦ree");
    editor.DeleteLines(3, 1);
    editor.InsertLines(3, {L"last", L"line"});
    editor.EndUpdate();
    EXPECT_EQ(editor.Text(), L"one\nnew\ntwo\r\nlast\nline");
    EXPECT_EQ(editor.Parses, 2);

    editor.UndoLast();
    EXPECT_EQ(editor.MarkedText(), L"one\ntwo\r\nth¦ree");
    EXPECT_THROW(editor.UndoLast(), EAbort);
}

TEST(TestEditor, LosesTheLastLinesOfATextWithoutALastBreak) {
    TTestEditor editor(L"one\n\nthree");
    editor.EnsureModuleCurrent();
    editor.BeginUpdate(emChange);
    editor.DeleteLines(2, 1);
    editor.EndUpdate();
    EXPECT_EQ(editor.Text(), L"one\n\n");
}

TEST(TestEditor, RevertsASessionAndRefusesOne) {
    TTestEditor editor(L"a\r\n«b\r\n»c\r\n");
    EXPECT_THROW(editor.BeginUpdate(emChange), EAbort);   // not parsed yet
    editor.EnsureModuleCurrent();
    editor.BeginUpdate(emChange);
    editor.BeginUpdate(emChange);
    editor.DeleteLines(0, 2);
    editor.EndUpdate();
    editor.RevertUpdate();
    editor.EndUpdate();
    EXPECT_EQ(editor.MarkedText(), L"a\r\n«b\r\n»c\r\n");
    EXPECT_FALSE(editor.CanUndo());
}

TEST(TestEditor, KnowsVirtualColumnsAndTheWordAtTheCaret) {
    TTestEditor editor(L"\tFoo.¦Bar\r\n");
    EXPECT_EQ(editor.GetVirtualCursorPos(), (TTextPos{0, 8}));
    EXPECT_EQ(editor.GetSelText(), L"Bar");
    editor.SetVirtualCursorPos({0, 7});
    EXPECT_EQ(editor.Caret, (TTextPos{0, 4}));
    EXPECT_EQ(editor.GetSelText(), L"Foo");
}

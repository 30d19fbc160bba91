#include "engine/text/EditorInterface.h"
#include "engine/text/EditSynchronizer.h"
#include "engine/text/MemoEditor.h"
#include "support/TestEditor.h"
#include "ui/Forms.h"
#include <gtest/gtest.h>

TEST(StringsSynchronizer, TellsWhenASessionBeginsAndEnds) {
    TLines lines{L"x"};
    int changes = 0;
    {
        TStringsSynchronizer synchronizer(lines);
        synchronizer.OnChange = [&] { changes++; };
        synchronizer.BeginUpdate(emChange);
        synchronizer.BeginUpdate(emChange);
        EXPECT_EQ(changes, 1);
        synchronizer.EndUpdate();
        EXPECT_TRUE(synchronizer.IsUpdating());
        synchronizer.EndUpdate();
        synchronizer.EndUpdate();
        EXPECT_EQ(changes, 2);
        EXPECT_THROW(synchronizer.UndoLast(), EAbort);

        synchronizer.OnChange = [] { throw EAbort(); };
        EXPECT_THROW(synchronizer.BeginUpdate(emChange), EAbort);
        EXPECT_FALSE(synchronizer.IsUpdating());

        synchronizer.OnChange = [&] { changes++; };
        synchronizer.BeginUpdate(emChange);
    }
    EXPECT_EQ(changes, 4);   // the synchronizer's end is the session's
}

TEST(StringsSynchronizer, ChangesLines) {
    TLines lines{L"x", L"y", L"z"};
    TStringsSynchronizer synchronizer(lines);
    synchronizer.BeginUpdate(emChange);
    synchronizer.InsertLines(2, {L"a", L"b"});
    EXPECT_EQ(lines, (TLines{L"x", L"y", L"a", L"b", L"z"}));
    synchronizer.DeleteLines(3, 5);
    synchronizer.ReplaceCode(L"abcdef\r\nab");
    synchronizer.InsertText(0, 3, L"Q");
    synchronizer.InsertText(1, 3, L"Q");
    synchronizer.InsertText(2, 3, L"Q");
    synchronizer.InsertText(-1, 3, L"Q");
    EXPECT_EQ(lines, (TLines{L"abcQdef", L"abQ", L"Q"}));
    synchronizer.RevertUpdate();
    EXPECT_EQ(lines, (TLines{L"x", L"y", L"z"}));
}

TEST(EditorInterface, ScrollsToTheCaret) {
    TTestEditor editor(L"a\r\nb¦\r\n");
    editor.ScrollToCursor();
    EXPECT_EQ(editor.TopLine, 0);
    editor.SetCursorPos({9, 1});
    editor.ScrollToCursor();
    EXPECT_EQ(editor.TopLine, 6);
}

TEST(EditorInterface, ShowsPlainLines) {
    TLines lines{L"a", L"b", L"c"};
    TStringsEditorInterface editor(lines);
    EXPECT_EQ(editor.GetCodeLines(1, 7), L"b\r\nc\r\n");
    EXPECT_EQ(editor.GetCodeLines(3, 7), L"");
    EXPECT_FALSE(editor.GetCursorPos());
}

TEST(MemoEditor, MapsPlacesToTheTextOfTheMemo) {
    TForm form(L"Documentation");
    TMemo memo(form, L"Text");
    memo.Text = L"Foo.Bar\r\n\r\nlast";
    TMemoEditorInterface editor(memo);
    editor.SetSelRect({{2, 99}, {0, 4}});
    EXPECT_EQ(editor.GetSelRect(), (TTextRange{{0, 4}, {2, 4}}));
    EXPECT_EQ(editor.GetSelText(), L"Bar\r\n\r\nlast");
    editor.SetCursorPos({0, 99});
    EXPECT_EQ(editor.GetCursorPos(), (TTextPos{0, 7}));
    EXPECT_EQ(editor.GetSelText(), L"Bar");
    EXPECT_EQ(editor.GetCodeLines(2, 9), L"last\r\n");

    TClipboard clipboard;
    editor.SelectLines(0, 0);
    editor.CutSelection();
    editor.SetCursorPos({9, 0});
    editor.PasteSelection();
    EXPECT_EQ(*memo.Text, L"\r\n\r\nlastFoo.Bar");
}

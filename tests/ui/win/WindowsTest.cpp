#include "ui/win/Window.h"
#include <gtest/gtest.h>
#include <richedit.h>
#include <shlobj.h>

static HDROP Dropped(const std::wstring& names) {
    HGLOBAL memory = GlobalAlloc(GHND, sizeof(DROPFILES) + names.size() * sizeof(wchar_t));
    auto* drop = static_cast<DROPFILES*>(GlobalLock(memory));
    drop->pFiles = sizeof(DROPFILES);
    drop->fWide = true;
    memcpy(drop + 1, names.data(), names.size() * sizeof(wchar_t));
    GlobalUnlock(memory);
    return HDROP(memory);
}

TEST(DroppedFiles, ArriveWithLongPaths) {
    std::wstring path = L"C:\\" + std::wstring(400, L'x') + L".cs";
    TForm form(L"Form");
    TLines dropped;
    form.OnDropFiles = [&](const TLines& files, TPoint, bool& taken) {
        dropped = files;
        taken = true;
    };
    Desktop->User = [&](TForm&) {
        SendMessageW(HandleOf(form), WM_DROPFILES, WPARAM(Dropped(path + L'\0' + L"short.cs" + L'\0' + L'\0')), 0);
        form.Close(mrCancel);
    };
    form.ShowModal();
    Desktop->User = {};
    EXPECT_EQ(dropped, (TLines{path, L"short.cs"}));
}

TEST(Fonts, AreMadeForTheirCharacters) {
    for (auto& [face, charSet] : {std::pair(L"Tahoma", DEFAULT_CHARSET), {L"Tahoma,161", GREEK_CHARSET}}) {
        LOGFONTW made{};
        GetObjectW(FontOf({face, 9}), sizeof made, &made);
        EXPECT_STREQ(made.lfFaceName, L"Tahoma");
        EXPECT_EQ(made.lfCharSet, charSet);
    }
}

TEST(Label, IsPaintedAnewWhenItsLinesBreakElsewhere) {
    TForm form(L"Form");
    TLabel label(form, L"It has more words than fit into one line");
    label.Chars = 20;
    form.Layout = Column(label);
    Desktop->User = [&](TForm&) {
        ValidateRect(HandleOf(label), nullptr);
        label.Bounds = {0, 0, label.Bounds->Width / 2, label.Bounds->Height};
        RECT stale;
        GetUpdateRect(HandleOf(label), &stale, false);
        EXPECT_EQ(stale.right, label.Bounds->Width);
        form.Close(mrCancel);
    };
    form.ShowModal();
    Desktop->User = {};
}

TEST(DropDown, LeavesTheFocusToItsEdit) {
    struct TLeftEdit : TEdit {
        using TEdit::TEdit;
        void Left() override { IsLeft = true; }
        bool IsLeft = false;
    };
    TForm form(L"Form"), list(L"");
    TLeftEdit edit(form, L"&Edit:");
    TListView rows(list, {{L"Name", 20}});
    form.Layout = Column(edit);
    list.Layout = Column(rows);
    rows.Rows = std::vector<TListView::TRow>{{L"one"}, {L"two"}};
    Desktop->User = [&](TForm&) {
        list.ShowBelow(edit);
        EXPECT_TRUE(IsWindowVisible(HandleOf(list)));
        SendMessageW(HandleOf(rows), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(5, rows.RowRect(1).Top + 2));
        SendMessageW(HandleOf(rows), WM_LBUTTONUP, 0, MAKELPARAM(5, rows.RowRect(1).Top + 2));
        EXPECT_EQ(rows.ItemIndex, 1);
        EXPECT_EQ(GetFocus(), HandleOf(edit));
        SetFocus(HandleOf(list));   // as some systems do while the user makes it larger
        EXPECT_FALSE(edit.IsLeft);
        list.Hide();
        EXPECT_FALSE(IsWindowVisible(HandleOf(list)));
        form.Close(mrCancel);
    };
    form.ShowModal();
    Desktop->User = {};
}

static void Handle(HWND window, UINT message, WPARAM w = 0, LPARAM l = 0) {
    PostMessageW(window, message, w, l);
    MSG next;
    while (PeekMessageW(&next, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&next);
}

TEST(DropDown, ClosesWhenTheUserTurnsToSomethingElse) {
    TForm form(L"Form"), list(L""), match(L"");
    TEdit edit(form, L"&Edit:"), other(form, L"&Other:");
    TListView rows(list, {{L"Name", 20}}), found(match, {{L"Name", 20}});
    form.Layout = Column(edit, other);
    list.Layout = Column(rows);
    match.Layout = Column(found);
    Desktop->User = [&](TForm&) {
        struct {
            HWND Window;
            UINT Message;
            bool Stays;
        } inputs[] = {{HandleOf(edit), WM_KEYDOWN, true},        {HandleOf(edit), WM_LBUTTONDOWN, true},
                      {HandleOf(other), WM_MOUSEMOVE, true},     {HandleOf(other), WM_LBUTTONDOWN, false},
                      {HandleOf(form), WM_NCRBUTTONDOWN, false}, {HandleOf(other), WM_KEYDOWN, false}};
        for (auto& input : inputs) {
            list.ShowBelow(edit);
            Handle(input.Window, input.Message, VK_CONTROL);
            EXPECT_EQ(list.IsOpen(), input.Stays) << input.Message;
        }
        list.ShowBelow(edit);
        match.ShowAt({10, 10});
        EXPECT_FALSE(list.IsOpen());   // there is one at a time
        SendMessageW(HandleOf(match), WM_ACTIVATEAPP, false, 0);
        EXPECT_FALSE(match.IsOpen());
        form.Close(mrCancel);
    };
    form.ShowModal();
    Desktop->User = {};
}

TEST(Forms, DoNotCoverEachOther) {
    TForm first(L"Preview"), second(L"Preview");
    RECT a, b;
    first.Show();
    second.Show();
    GetWindowRect(HandleOf(first), &a);
    GetWindowRect(HandleOf(second), &b);
    EXPECT_GT(b.left, a.left);
    EXPECT_GT(b.top, a.top);
}

TEST(Memo, GivesBackWhatWasTyped) {
    TForm form(L"Form");
    TMemo memo(form, L"");
    memo.Rich = true;
    memo.Text = L"one\r\ntwo\r\nthree";
    form.Layout = Column(memo);
    form.Show();
    EXPECT_FALSE(memo.CanUndo());
    memo.SetCaretPos({2, 0});
    memo.Insert(L"and\r\n");
    EXPECT_EQ(TextOf(HandleOf(memo)), L"one\r\ntwo\r\nand\r\nthree");
    EXPECT_EQ(memo.CaretPos(), (TTextPos{3, 0}));
    EXPECT_TRUE(memo.CanUndo());
    memo.Undo();
    EXPECT_EQ(*memo.Text, L"one\r\ntwo\r\nthree");

    Clipboard().SetText(L"2");
    memo.Selection = {5, 8};
    BYTE keys[256]{};
    keys[VK_CONTROL] = 0x80;
    SetKeyboardState(keys);
    SendMessageW(HandleOf(memo), WM_KEYDOWN, 'V', 0);
    keys[VK_CONTROL] = 0;
    SetKeyboardState(keys);
    EXPECT_EQ(*memo.Text, L"one\r\n2\r\nthree");
    EXPECT_EQ(SendMessageW(HandleOf(memo), EM_GETTEXTMODE, 0, 0) & TM_RICHTEXT, 0);
}

TEST(Memo, WritesTabs) {
    TForm form(L"Form");
    TMemo memo(form, L"");
    memo.WantTabs = true;
    form.Layout = Column(memo);
    form.Show();
    Handle(HandleOf(memo), WM_KEYDOWN, VK_TAB);   // the form asks whose key that is
    Handle(HandleOf(memo), WM_CHAR, L'\t');
    EXPECT_EQ(*memo.Text, L"\t");
}

#include "ui/win/Window.h"
#include <gtest/gtest.h>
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

TEST(DropDown, LeavesTheFocusToItsEdit) {
    TForm form(L"Form"), list(L"");
    TEdit edit(form, L"&Edit:");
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
        list.Hide();
        EXPECT_FALSE(IsWindowVisible(HandleOf(list)));
        form.Close(mrCancel);
    };
    form.ShowModal();
    Desktop->User = {};
}

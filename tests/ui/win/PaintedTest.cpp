#include "ui/win/Window.h"
#include <gtest/gtest.h>
#include <oleacc.h>

// What the window of a list does with messages.
class PaintedWindow : public testing::Test {
protected:
    PaintedWindow() {
        Form.Layout = Column(List);
        List.Rows = std::vector<TListView::TRow>(100, {L"row"});
    }
    void Uses(const std::function<void()>& script) {
        Desktop->User = [&](TForm&) {
            script();
            Form.Close(mrCancel);
        };
        Form.ShowModal();
        Desktop->User = {};
    }
    void Send(UINT message, WPARAM w, TPoint at = {}) {
        SendMessageW(HandleOf(List), message, w, MAKELPARAM(at.X, at.Y));
    }
    void Turn(int wheel) { Send(WM_MOUSEWHEEL, WPARAM(wheel) << 16); }
    TPoint In(int row) const {
        TRect r = List.TextRect(row);
        return {r.Left + 5, r.Top + 2};
    }

    TForm Form{L"Form"};
    TListView List{Form, {{L"Name", 20}}};
};

TEST_F(PaintedWindow, AddsUpTheSmallStepsOfAWheel) {
    Uses([&] {
        for (int i = 0; i < 5; i++)
            Turn(-WHEEL_DELTA / 5);
        EXPECT_EQ(List.Top, 3);
        Turn(WHEEL_DELTA);
        EXPECT_EQ(List.Top, 0);
    });
}

TEST_F(PaintedWindow, KnowsWhatCanBeDrawnOnWhenTheFormIsArrangedAnew) {
    Uses([&] {
        TSize area = List.Area;
        EXPECT_LT(area.Width, List.Bounds->Width - GetSystemMetrics(SM_CXVSCROLL));
        Form.Rearrange();
        EXPECT_EQ(List.Area, area);
    });
}

TEST_F(PaintedWindow, OpensTheMenuWithTheRightButtonAndNothingElse) {
    std::string events;
    List.CanDrag = true;
    List.OnClick = [&] { events += "click "; };
    List.OnDragOver = [&] { events += "drag "; };
    List.OnDrop = [&] { events += "drop "; };
    List.OnMenu = [&] { events += "menu for " + std::to_string(List.ItemIndex); };
    Uses([&] {
        Send(WM_RBUTTONDOWN, MK_RBUTTON, In(2));
        Send(WM_MOUSEMOVE, MK_RBUTTON, In(3));
        Send(WM_RBUTTONUP, 0, In(3));
        EXPECT_EQ(events, "menu for 2");
    });
}

TEST_F(PaintedWindow, DropsNothingWhenTheButtonWasLetGoOverADialog) {
    bool dropped = false;
    List.CanDrag = true;
    List.OnDragOver = [](TDrag& drag) { drag.May = true; };
    List.OnDrop = [&] { dropped = true; };
    Uses([&] {
        Send(WM_LBUTTONDOWN, MK_LBUTTON, In(0));
        Send(WM_MOUSEMOVE, 0, In(3));
        Send(WM_LBUTTONUP, 0, In(3));
        EXPECT_FALSE(dropped);
    });
}

TEST_F(PaintedWindow, TellsTheFormWhereTheKeysGo) {
    Uses([&] {
        EXPECT_TRUE(Form.HasFocus);
        SetFocus(nullptr);
        EXPECT_FALSE(Form.HasFocus);
        SetFocus(HandleOf(List));
        EXPECT_TRUE(Form.HasFocus);
    });
}

// As a program for the blind asks.
TEST_F(PaintedWindow, TellsItsRowsToThoseWhoListen) {
    List.SpokenName = L"Names";
    List.Rows.Edit([](auto& rows) { rows[2] = {L"third"}; });
    IAccessible* spoken = nullptr;
    VARIANT whole{}, third{}, answer{};
    whole.vt = third.vt = VT_I4;
    third.lVal = 3;
    Uses([&] {
        const HWND window = HandleOf(List);
        ASSERT_EQ(AccessibleObjectFromWindow(window, OBJID_CLIENT, IID_IAccessible, (void**)&spoken), S_OK);
        const auto nameOf = [&](VARIANT child) {
            BSTR name = nullptr;
            spoken->get_accName(child, &name);
            const std::wstring text = name ? name : L"";
            SysFreeString(name);
            return text;
        };
        EXPECT_EQ(nameOf(whole), L"Names");
        EXPECT_EQ(nameOf(third), L"third");
        spoken->get_accRole(third, &answer);
        EXPECT_EQ(answer.lVal, ROLE_SYSTEM_LISTITEM);

        EXPECT_EQ(spoken->accSelect(SELFLAG_TAKESELECTION, third), S_OK);
        EXPECT_EQ(List.ItemIndex, 2);
        for (auto ask : {&IAccessible::get_accSelection, &IAccessible::get_accFocus}) {
            (spoken->*ask)(&answer);
            EXPECT_EQ(answer.lVal, 3);
        }
        spoken->get_accState(third, &answer);
        EXPECT_EQ(answer.lVal & (STATE_SYSTEM_SELECTED | STATE_SYSTEM_FOCUSED | STATE_SYSTEM_INVISIBLE),
                  STATE_SYSTEM_SELECTED | STATE_SYSTEM_FOCUSED);
        long left = 0, top = 0, width = 0, height = 0;
        spoken->accLocation(&left, &top, &width, &height, third);
        spoken->accHitTest(left + 1, top + 1, &answer);
        EXPECT_EQ(answer.lVal, 3);
        VARIANT other = third;
        other.lVal = 101;
        EXPECT_EQ(spoken->get_accState(other, &answer), E_INVALIDARG);

        other.lVal = 1;
        EnableWindow(HandleOf(Form), false);   // as behind a dialog
        EXPECT_EQ(spoken->accSelect(SELFLAG_TAKESELECTION, other), E_ACCESSDENIED);
        EXPECT_EQ(spoken->accDoDefaultAction(other), E_ACCESSDENIED);
        EXPECT_EQ(List.ItemIndex, 2);
        EnableWindow(HandleOf(Form), true);
    });
    ASSERT_TRUE(spoken);
    EXPECT_EQ(spoken->get_accState(third, &answer), CO_E_OBJNOTCONNECTED);   // the form is closed
    spoken->Release();
}

static BOOL CALLBACK CountVisible(HWND window, LPARAM count) {
    if (IsWindowVisible(window)) ++*reinterpret_cast<int*>(count);
    return true;
}

// Handles messages until so many windows are seen, or for this time.
static bool Sees(int windows, DWORD milliseconds) {
    for (DWORD start = GetTickCount(); GetTickCount() - start < milliseconds;) {
        int count = 0;
        EnumThreadWindows(GetCurrentThreadId(), CountVisible, LPARAM(&count));
        if (count == windows) return true;
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
            DispatchMessageW(&message);
    }
    return false;
}

TEST_F(PaintedWindow, HidesTheHintOfARowAfterAClick) {
    List.Rows = std::vector<TListView::TRow>{{std::wstring(200, L'x')}, {std::wstring(200, L'y')}};
    Uses([&] {
        Send(WM_MOUSEMOVE, 0, In(0));
        EXPECT_TRUE(Sees(2, 5000));
        Send(WM_LBUTTONDOWN, MK_LBUTTON, In(0));
        Send(WM_LBUTTONUP, 0, In(0));
        Send(WM_MOUSEMOVE, 0, In(0));
        EXPECT_TRUE(Sees(1, 1));
        EXPECT_FALSE(Sees(2, 300));
        Send(WM_MOUSEMOVE, 0, In(1));
        EXPECT_TRUE(Sees(2, 5000));
    });
}

/*
 * Tries pages with tabs that are opened, closed, dragged and put on each side, and a status bar
 * with clickable panels. The fixture's Shown writes the tabs as one string in their order, so a
 * single comparison covers both the order and the page in front. As in the other form tests, Uses
 * runs the script and then closes the form.
 */
#include "samples/TabsForm.h"
#include "support/User.h"
#include <gtest/gtest.h>

class Pages : public testing::Test {
protected:
    void Uses(std::function<void()> script) {
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    // The visible page stands in brackets. Each tab is followed by a space, so the expected
    // strings end in one too.
    std::wstring Shown() const {
        std::wstring shown;
        for (auto* page : Form.Pages.Pages)
            shown += (page->Visible ? L"[" + page->Text + L"]" : *page->Text) + L" ";
        return shown;
    }
    TUser User;
    TTabsForm Form;
};

TEST_F(Pages, ComeAndGo) {
    Uses([&] {
        EXPECT_EQ(Shown(), L"Customer Invoice [Orders] ");
        Form.Search(L"Storage");
        EXPECT_EQ(Shown(), L"Customer Invoice Orders [Storage] ");
        EXPECT_EQ(Faults(Form), std::vector<std::wstring>{});
        Form.CloseTab();
        EXPECT_EQ(Shown(), L"Customer Invoice [Orders] ");
        // Closing the last tab went back to the one before it. The first has none before it, so
        // here the next one must come to the front.
        Form.Pages.Select(0);
        Form.CloseTab();
        EXPECT_EQ(Shown(), L"[Invoice] Orders ");
    });
}

TEST_F(Pages, AreDraggedToOtherPlaces) {
    Uses([&] {
        Form.Pages.Drop(2, 0);
        EXPECT_EQ(Shown(), L"[Orders] Customer Invoice ");
        // The arguments are the old and the new index: "Customer" goes from 1 to 2, while "Orders"
        // stays in front although it was not the one dragged.
        Form.Pages.Drop(1, 2);
        EXPECT_EQ(Shown(), L"[Orders] Invoice Customer ");
    });
}

TEST_F(Pages, HaveTheirTabsOnAnySide) {
    Uses([&] {
        // Bottom comes last in the loop, so the list must end where it started. Anything lost on
        // the way round would show in its top or height.
        TRect below = Form.Lists[0]->Bounds;
        for (auto side : {TTabSide::Left, TTabSide::Top, TTabSide::Right, TTabSide::Bottom}) {
            Form.Pages.SetTabSide(side);
            EXPECT_EQ(Faults(Form), std::vector<std::wstring>{});
        }
        EXPECT_EQ(Form.Lists[0]->Bounds->Top, below.Top);
        EXPECT_EQ(Form.Lists[0]->Bounds->Height, below.Height);
        Form.Pages.HasTabs = false;
        EXPECT_EQ(Form.Lists[0]->Bounds->Height, Form.Pages.Bounds->Height);
    });
}

TEST(StatusBar, TellsWhichPanelIsClicked) {
    TUser user;
    TTabsForm form;
    std::vector<int> clicked;
    form.Status.OnPanelClick = [&](int panel) { clicked.push_back(panel); };
    user.Uses(form, [&] {
        user.Click(form.Status, {10, 5});
        user.Click(form.Status, {form.Status.Area.Width - 5, 5});
        form.Close(mrCancel);
    });
    EXPECT_EQ(clicked, (std::vector{0, 2}));
}

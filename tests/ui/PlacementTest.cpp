/*
 * Checks that a form reopens with the size and the collapsed group it was left with. One form is
 * changed and closed, which stores its state, and a second one of the same class must pick it up.
 */
#include "shared/settings/FormStates.h"
#include "support/User.h"
#include <gtest/gtest.h>

struct TNamedForm : TDialog {
    TNamedForm() : TDialog(L"Named") {
        // The names are the keys of the stored state: the form's name finds the entry, and the
        // group's name finds the value within it.
        Name = L"TNamedForm";
        Options.Name = L"ShowOptions";
        Layout = Column(List, Options);
        Options.Layout = Column(Box, Hidden);
        Hidden.Visible = false;
    }
    TListView List{*this, {{L"Name", 20}}};
    TGroupBox Options{*this, L"&Options", true};
    TCheckBox Box{Options, L"&Box"}, Hidden{Options, L"&Hidden"};
};

TEST(Form, ComesBackAsItWasLeft) {
    TUser user;
    FormStateStore() = {};
    TRect left;
    {
        TNamedForm form;
        user.Uses(form, [&] {
            EXPECT_TRUE(form.Options.Expanded);
            user.Key(form, kAlt | 'O');
            form.Bounds = {0, 0, form.Bounds->Width + 50, form.Bounds->Height + 30};
            left = form.Bounds;
            form.Close(mrCancel);
        });
        EXPECT_EQ(FormStateStore().CustomState(L"TNamedForm").Value(L"ShowOptions"), L"False");
    }
    TNamedForm form;
    user.Uses(form, [&] {
        EXPECT_FALSE(form.Options.Expanded);
        EXPECT_EQ(form.Bounds->Width, left.Width);
        EXPECT_EQ(form.Bounds->Height, left.Height);
        user.Key(form, kAlt | 'O');
        // Expanding must show only what the collapsing had hidden. Hidden was made invisible by
        // itself and has to stay so.
        EXPECT_TRUE(form.Box.Visible);
        EXPECT_FALSE(form.Hidden.Visible);
        form.Close(mrCancel);
    });
    FormStateStore() = {};
}

/*
 * Plays a user at a dialog that describes a new field. Each test passes a script to User.Uses,
 * which runs it while the dialog is open and returns the modal result the dialog closed with.
 * GoogleTest builds a new fixture for each test, so neither typed values nor recorded errors carry
 * over. Checks that follow Uses read the controls of the closed dialog, which still hold what was
 * entered.
 */
#include "samples/AddField.h"
#include "support/User.h"
#include <gtest/gtest.h>

class AddField : public testing::Test {
protected:
    TUser User;
    TAddFieldDialog Dialog;
};

TEST_F(AddField, TakesWhatTheUserEnters) {
    EXPECT_EQ(User.Uses(Dialog,
                        [&] {
                            User.Type(Dialog.Name, L"count");
                            User.Select(Dialog.Type, 2);
                            User.Click(*Dialog.Visibility.Buttons[1]);
                            User.Click(Dialog.Ok);
                        }),
              mrOk);
    EXPECT_EQ(*Dialog.Name.Text, L"count");
    EXPECT_EQ(*Dialog.Type.Text, L"double");
    EXPECT_EQ(Dialog.Visibility.ItemIndex, 1);
}

TEST_F(AddField, OnlyAStaticFieldCanBeConstant) {
    User.Uses(Dialog, [&] {
        // The state of Constant is compared before Static is clicked. So the values mean: disabled
        // at first, enabled after one click, disabled again after the second.
        for (bool isStatic : {false, true, false}) {
            EXPECT_EQ(Dialog.Constant.Enabled, isStatic);
            User.Click(Dialog.Static);
        }
        User.Click(Dialog.Cancel);
    });
}

TEST_F(AddField, StaysOpenUntilTheNameIsGood) {
    const std::vector<std::wstring> bad = {L"", L"1st", L"two words", L"a-b"};
    EXPECT_EQ(User.Uses(Dialog,
                        [&] {
                            for (auto& name : bad) {
                                User.Type(Dialog.Name, name);
                                User.Click(Dialog.Ok);
                                // back() needs at least one recorded error, so a refused click on
                                // Ok has to report before this line. The size check after the
                                // script proves that there was one error for each bad name and
                                // none for the good one.
                                EXPECT_EQ(User.Errors.back(), L"\"" + name + L"\" cannot be the name of a field.");
                                EXPECT_EQ(Dialog.Focused, &Dialog.Name);
                                EXPECT_EQ(Dialog.ModalResult, mrNone);
                            }
                            User.Type(Dialog.Name, L"_good1");
                            User.Click(Dialog.Ok);
                        }),
              mrOk);
    EXPECT_EQ(User.Errors.size(), bad.size());
}

TEST_F(AddField, WorksByKeyboardAlone) {
    EXPECT_EQ(User.Uses(Dialog,
                        [&] {
                            struct {
                                TKey Key;
                                TControl* Focused;
                            } steps[] = {
                                {kTab, &Dialog.Type},
                                {kTab, Dialog.Visibility.Buttons[0].get()},
                                {kDown, Dialog.Visibility.Buttons[1].get()},
                                {kTab, &Dialog.Static},
                                {kTab, &Dialog.Ok},
                                {kSpace | kShift, &Dialog.Ok},
                                {kAlt | 'S', &Dialog.Static},
                                {kTab, &Dialog.Constant},
                                {kShift | kTab, &Dialog.Static},
                                {kAlt | 'U', Dialog.Visibility.Buttons[2].get()},
                                {kAlt | 'N', &Dialog.Name},
                                {kShift | kTab, &Dialog.Cancel},
                                {kTab, &Dialog.Name},
                            };
                            // The steps build on each other, so their order matters. Tab passes
                            // Constant as long as Static is unchecked, and stops there once Alt+S
                            // has checked it. Shift+Space on Ok must leave the dialog open, or the
                            // later steps would have nothing to act on.
                            for (auto& step : steps) {
                                User.Key(Dialog, step.Key);
                                EXPECT_EQ(Dialog.Focused, step.Focused) << "after key " << step.Key;
                            }
                            User.Type(Dialog.Name, L"x");
                            User.Key(Dialog, kEnter);
                        }),
              mrOk);
    EXPECT_EQ(Dialog.Visibility.ItemIndex, 2);
    EXPECT_TRUE(Dialog.Static.Checked);
}

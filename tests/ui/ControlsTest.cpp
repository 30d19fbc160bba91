/*
 * Tries the controls of a sample form the way a user meets them: completion, selection, limits,
 * hot keys, groups, memos, clipboard and histories. Most tests run a script through the fixture's
 * Uses, which shows the form and closes it afterwards. Within a script the steps share one form,
 * so a later check often relies on the text, focus or selection left by an earlier one. The last
 * tests need no form and check how keys are turned into text and back.
 */
#include "samples/ControlsForm.h"
#include "shared/settings/InputHistories.h"
#include "support/User.h"
#include <gtest/gtest.h>

class Controls : public testing::Test {
protected:
    // Closes the form once the script is through, so a script need not end the modal run itself.
    // The modal result is dropped, since these tests look only at the controls.
    void Uses(std::function<void()> script) {
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    TUser User;
    TControlsForm Form;
};

TEST_F(Controls, CompleteWhatIsTypedAtTheEnd) {
    Uses([&] {
        for (TTextControl* edit : {static_cast<TTextControl*>(&Form.Edit), static_cast<TTextControl*>(&Form.Combo)}) {
            User.Type(*edit, L"cu");
            EXPECT_EQ(*edit->Text, L"customer");
            EXPECT_EQ(edit->SelectedText(), L"stomer");
            // After "cu" the proposed "stomer" is selected, so typing on replaces it: "cu" and
            // "stomerL" make "customerL", which is completed to "customerList".
            User.TypeOn(*edit, L"stomerL");
            EXPECT_EQ(*edit->Text, L"customerList");
            User.Key(Form, kAlt | kRight);
            EXPECT_EQ(edit->SelectedText(), L"");
            // The step back selects "List" and not just the "ist" that was proposed, so it goes by
            // the words within a name, from the capital letter on.
            User.Key(Form, kAlt | kLeft);
            EXPECT_EQ(edit->SelectedText(), L"List");
            edit->Text = L"nvoice";
            edit->Selection = {0, 0};
            User.TypeOn(*edit, L"I");   // in front of a text nothing is completed
            EXPECT_EQ(*edit->Text, L"Invoice");
            EXPECT_EQ(edit->SelectedText(), L"");
        }
    });
}

TEST_F(Controls, SelectTheNextTextAsWell) {
    Uses([&] {
        for (TTextControl* edit : {static_cast<TTextControl*>(&Form.Edit), static_cast<TTextControl*>(&Form.Combo),
                                   static_cast<TTextControl*>(&Form.Rich)}) {
            for (auto text : {L"one", L"two"}) {
                // The text is set and selected twice on purpose. If the second SelectAll had no
                // effect, the "x" would join "two" instead of replacing it.
                edit->Text = text;
                edit->SelectAll();
            }
            User.TypeOn(*edit, L"x");
            EXPECT_EQ(*edit->Text, L"x");
        }
    });
}

TEST_F(Controls, TakeTheValuesTheyAllow) {
    Uses([&] {
        User.Type(Form.Spin, L"99");
        // A number above the range comes back as the limit. The Down key then counts from 40 and
        // not from the 99 that was typed, which gives 39.
        EXPECT_EQ(Form.Spin.Value(), 40);
        User.Key(Form, kDown);
        EXPECT_EQ(*Form.Spin.Text, L"39");
        Form.HotKey.Enter();
        User.Key(Form, kCtrl | kShift | 'K');
        EXPECT_EQ(*Form.HotKey.Text, L"Shift+Ctrl+K");
        User.Key(Form, 'X');   // would not let the user type any more
        EXPECT_EQ(Form.HotKey.HotKey(), kCtrl | kShift | 'K');
        // Delete empties the control while it holds a key, but is taken as the key itself when the
        // control is empty. So two presses in a row give 0 and then kDelete.
        User.Key(Form, kDelete);
        EXPECT_EQ(Form.HotKey.HotKey(), 0);
        User.Key(Form, kDelete);   // some commands have it
        EXPECT_EQ(Form.HotKey.HotKey(), kDelete);
        User.Key(Form, kSpace);
        EXPECT_EQ(Form.HotKey.HotKey(), 0);
        User.Select(Form.List, 2);
        EXPECT_EQ(*Form.List.Text, L"Invoice");
        User.Select(Form.Combo, 1);
        EXPECT_EQ(*Form.Combo.Text, L"CustomerList");
        // Typing a text that is no item has to drop the index chosen just before, or the combo
        // would still report item 1.
        User.Type(Form.Combo, L"x");
        EXPECT_EQ(Form.Combo.ItemIndex, -1);
    });
}

TEST(NamesCombo, TakesTheNameAtTheCaretFromItsList) {
    TForm form(L"");
    TNamesCombo names(form, L"", {L"IRun", L"IStop"});
    TEdit next(form, L"");
    struct {
        std::wstring Typed;
        // The caret tells which name is replaced. In "IRun, IX, IEnd" position 7 lies within "IX",
        // so only that name goes. In the last case position 12 lies within "Byte", but the comma
        // between angle brackets separates no names, so the whole "IMap<Word, Byte>" is replaced.
        int Caret;
        std::wstring After;
    } cases[] = {
        {L"", 0, L"IStop"},
        {L"IRu", 3, L"IStop"},
        {L"IRun,", 5, L"IRun, IStop"},
        {L"IRun, IX, IEnd", 7, L"IRun, IStop, IEnd"},
        {L"IMap<Word, Byte>, IRun", 12, L"IStop, IRun"},
    };
    // Each case opens the list twice. Closing it with false must bring back the typed text
    // although a name was selected. The second time two names are selected in turn, and the last
    // one must replace the first, not follow it.
    for (auto& each : cases) {
        names.SetFocus();
        names.Type(each.Typed, {each.Caret, each.Caret});
        names.Opened();
        names.Select(1);
        names.Closed(false);
        EXPECT_EQ(*names.Text, each.Typed);
        names.Opened();
        names.Select(0);
        names.Select(1);
        names.Closed(true);
        EXPECT_EQ(*names.Text, each.After);
    }
    names.Type(L"");
    names.Opened();
    names.Select(1);
    next.SetFocus();   // by Tab, from the open list
    // Here false does not bring the old text back, unlike in the loop, because the focus has
    // already moved to the next control. SetFocus therefore has to come before Closed.
    names.Closed(false);
    EXPECT_EQ(*names.Text, L"IStop");
    names.Opened();
    names.Type(L"IStop, IMine", {12, 12});   // below the open list
    // Text typed while the list is open must survive as well: going back to the state at opening
    // would lose "IMine".
    names.Closed(false);
    EXPECT_EQ(*names.Text, L"IStop, IMine");
    names.Opened();
    names.Select(0);
    names.Type(L"IYours");   // over what was selected there
    // The typed name stands in for the one selected in the list, and the names before it stay.
    // Closing with true must not write "IRun" over it again.
    names.Closed(true);
    EXPECT_EQ(*names.Text, L"IStop, IYours");
}

TEST_F(Controls, ChooseAndCollapse) {
    Uses([&] {
        Form.Pages.Select(1);
        std::string states;
        for (int i = 0; i < 4; i++) {
            // The state is noted before each click, so the string starts with the state the box is
            // shown in: grayed, checked, unchecked, and grayed again.
            char yesOrNo = Form.Third.Checked ? 'x' : '-';
            states += Form.Third.Grayed ? '?' : yesOrNo;
            User.Click(Form.Third);
        }
        EXPECT_EQ(states, "?x-?");
        // The arrow key starts from the focused button, so the third one is entered first. Down
        // then passes index 3 and chooses index 4.
        Form.Radio.Buttons[2]->Enter();
        User.Key(Form, kDown);   // the next one is disabled
        EXPECT_EQ(Form.Radio.ItemIndex, 4);

        // Both values are taken before the first Alt+M. Collapsing moves the link up and hides
        // First; the second Alt+M has to restore exactly these numbers, so no rounding may creep
        // in.
        int height = Form.Bounds->Height, top = Form.Link.Bounds->Top;
        User.Key(Form, kAlt | 'M');
        EXPECT_LT(Form.Link.Bounds->Top, top);
        EXPECT_FALSE(Form.First.Visible);
        User.Key(Form, kAlt | 'M');
        EXPECT_EQ(Form.Bounds->Height, height);
        EXPECT_EQ(Form.Link.Bounds->Top, top);

        User.Key(Form, kCtrl | kTab);   // over the page without a tab
        EXPECT_EQ(Form.Pages.Page(), &Form.Lists);
        User.Key(Form, kCtrl | kShift | kTab);
        // Changing the page must take the focus along, so the focused control has to be among
        // those of the page now shown.
        EXPECT_TRUE(std::ranges::count(Form.Pages.Page()->All(), Form.Focused));
    });
}

TEST_F(Controls, AreDisabledWithTheirGroup) {
    Uses([&] {
        Form.Pages.Select(1);
        // IsEnabled also takes the group around the control into account, while Enabled is the
        // control's own setting. A disabled group must leave that setting alone, so that the
        // control can come back as it was.
        EXPECT_FALSE(Form.Checked.IsEnabled());
        EXPECT_TRUE(Form.Checked.Enabled);
        for (bool enabled : {true, false}) {
            Form.Disabled.Enabled = enabled;   // the windows are compared as well
            EXPECT_EQ(Form.Picture.IsEnabled(), enabled);
            EXPECT_EQ(Faults(Form), std::vector<std::wstring>{});
        }
    });
}

TEST_F(Controls, KnowWhatTheUserChanged) {
    Uses([&] {
        Form.Memo.Text = L"one\r\ntwo";
        EXPECT_FALSE(Form.Memo.Modified);
        Form.Memo.SetCaretPos({1, 2});
        EXPECT_EQ(Form.Memo.Selection->Start, 7);
        Form.Memo.Insert(L"\r\n-");
        EXPECT_TRUE(Form.Memo.Modified);
        EXPECT_EQ(*Form.Memo.Text, L"one\r\ntw\r\n-o");
        EXPECT_EQ(Form.Memo.CaretPos(), (TTextPos{2, 1}));
        Form.Memo.SetCaretPos({0, 99});   // as far as the line goes
        EXPECT_EQ(Form.Memo.CaretPos(), (TTextPos{0, 3}));
        Form.Memo.SetCaretPos({9, 0});
        EXPECT_EQ(Form.Memo.CaretPos(), (TTextPos{2, 0}));
        Form.Memo.Text = L"";
        EXPECT_FALSE(Form.Memo.Modified);
    });
}

TEST_F(Controls, LeaveTheFormItsKeys) {
    int runs = 0;
    // The action belongs to the form and not to a memo, so its shortcut has to get past whichever
    // memo has the focus. One run from each of the two memos makes the 2 expected at the end.
    TAction tools(Form, L"Tools", kCtrl | kShift | 'A', [&] { runs++; });
    Uses([&] {
        for (auto* memo : {&Form.Memo, &Form.Rich}) {
            memo->SetFocus();
            User.Key(Form, kAlt | 'E');
            EXPECT_TRUE(Form.Edit.IsFocused());
            memo->SetFocus();
            User.Key(Form, kShift | kTab);
            EXPECT_FALSE(memo->IsFocused());
            memo->SetFocus();
            User.Key(Form, tools.ShortCut);
        }
        // A read-only memo cannot take a tab character, so Tab must move the focus even though
        // WantTabs is set.
        Form.Memo.WantTabs = Form.Memo.ReadOnly = true;
        Form.Memo.SetFocus();
        User.Key(Form, kTab);
        EXPECT_FALSE(Form.Memo.IsFocused());
    });
    EXPECT_EQ(runs, 2);
}

TEST_F(Controls, CutCopyAndPaste) {
    TClipboard clipboard;
    Uses([&] {
        Form.Edit.Text = L"one two";
        // The range includes the space behind "one", which is why the pasted text ends in a space:
        // "two" and "one " give "twoone ".
        Form.Edit.Selection = {0, 4};
        Form.Edit.CutToClipboard();
        EXPECT_EQ(*Form.Edit.Text, L"two");
        Form.Edit.Selection = {3, 3};
        Form.Edit.PasteFromClipboard();
        EXPECT_EQ(*Form.Edit.Text, L"twoone ");
    });
}

TEST_F(Controls, RememberWhatWasEntered) {
    THistoryCombo none(Form.Fields, L"", L"{-}");
    // The histories are shared beyond this test, so they are cleared here and again at the end.
    // Otherwise entries of one test would be offered in another.
    HistoryManager().Clear();
    Form.History.Text = L"first";
    AddToHistories(Form);
    Form.History.Text = L"second";
    none.Text = L"nothing";
    AddToHistories(Form);
    LoadHistories(Form);
    // The newest entry comes first. The combo named "{-}" stays empty although its text was set
    // before the second AddToHistories, so that name keeps no history.
    EXPECT_EQ(*Form.History.Items, (TLines{L"second", L"first"}));
    EXPECT_TRUE(none.Items->empty());
    EXPECT_EQ(*Form.History.Text, L"second");
    Form.History.Text = L"";
    Uses([&] {
        User.Type(Form.History, L"f");
        EXPECT_EQ(*Form.History.Text, L"first");
        EXPECT_EQ(Form.History.SelectedText(), L"irst");
    });
    Form.History.Text = L"proposed";
    Form.History.SelectAll();
    EXPECT_FALSE(Form.History.Char(L's'));
    // Pasted lines become one line: each break goes together with the spaces around it, and a
    // single space takes its place.
    EXPECT_EQ(Form.History.Pasted(L"a  \r\n  b \r\n c"), L"a b c");
    HistoryManager().Clear();
}

TEST(Keys, HaveNames) {
    // Each pair is checked in both directions, so the names must be unambiguous. That is why 97
    // reads "Num 1": it must not share a text with the digit '1'.
    for (auto [key, text] : {std::pair{kCtrl | 'S', L"Ctrl+S"},
                             {kShift | kCtrl | kAlt | kF12, L"Shift+Ctrl+Alt+F12"},
                             {TKey(kDelete), L"Del"},
                             {kCtrl | '1', L"Ctrl+1"},
                             {kCtrl | 97, L"Ctrl+Num 1"},
                             {kAlt | 219, L"Alt+["},
                             {TKey(19), L"Pause"},
                             {kCtrl | kSlash, L"Ctrl+/"}}) {
        EXPECT_EQ(KeyText(key), text);
        EXPECT_EQ(KeyOf(text), key);
    }
    // Reading a name ignores case, while KeyText writes it in one fixed form.
    EXPECT_EQ(KeyOf(L"ctrl+alt+ins"), kCtrl | kAlt | kInsert);
    EXPECT_EQ(KeyOf(L"None"), 0);
    EXPECT_EQ(KeyText(kCtrl | 17), L"");   // Ctrl alone
}

TEST(Keys, AreStoredByNumber) {
    EXPECT_EQ(ShortCutToStoredText(kCtrl | 'S'), L"#16467;Ctrl+S");
    EXPECT_EQ(ShortCutToStoredText(0), L"");
    // When the text starts with "#", the number alone decides and the name behind the semicolon is
    // ignored: 16467 is 16384 for Ctrl plus 83 for 'S'. A "#" without a valid number gives 0 even
    // if a good name follows. Without "#" the name itself is read.
    for (auto [text, key] : {std::pair{L"#16467;Ctrl+S", kCtrl | 'S'},
                             {L"#16467;Strg+S", kCtrl | 'S'},   // written in another language
                             {L"#16467", kCtrl | 'S'},
                             {L"Ctrl+S", kCtrl | 'S'},
                             {L"#;Ctrl+S", 0},
                             {L"#x;Ctrl+S", 0},
                             {L"", 0}})
        EXPECT_EQ(StoredTextToShortCut(text), key) << Utf8(text);
}

/*
 * Checks the rules that forms, actions, layouts and the input box follow, mostly on small forms
 * built within the test. Controls are created with the form as owner, placed by assigning a
 * layout, and then used by a script while the form is modal. Several tests tell apart what code
 * sets from what a user does, or look at what happens when a handler throws. The last one breaks a
 * form on purpose to see that Faults notices.
 */
#include "support/User.h"
#include "ui/InputBox.h"
#include <gtest/gtest.h>

TEST(Form, StaysOpenWhenClosingIsRefused) {
    struct {
        // The handlers differ in shape: the first takes the flag, the others take nothing and
        // refuse by throwing.
        TEvent<bool&> Query;
        // What the user gets to see. An EError is shown with its text, while an EAbort refuses
        // just as well but silently.
        std::vector<std::wstring> Shown;
    } cases[] = {
        {[](bool& close) { close = false; }, {}},
        {[] { throw EError(L"not saved"); }, {L"not saved"}},
        {[] { throw EAbort(); }, {}},
    };
    for (auto& [query, shown] : cases) {
        TUser user;
        TDialog form(L"Form");
        form.OnCloseQuery = query;
        EXPECT_EQ(user.Uses(form,
                            [&] {
                                user.Click(form.Ok);
                                EXPECT_EQ(form.ModalResult, mrNone);
                                // Without the query Escape can close the form. Uses then returns
                                // mrCancel, so nothing of the refused Ok is left.
                                form.OnCloseQuery = {};
                                user.Key(form, kEscape);
                            }),
                  mrCancel);
        EXPECT_EQ(user.Errors, shown);
    }
}

TEST(Form, SettersFireNoEventsAndUsersDo) {
    TUser user;
    TDialog form(L"Form");
    TEdit edit(form, L"&Edit:");
    TCheckBox box(form, L"&Box");
    TComboBox combo(form, L"&Combo:", {L"a", L"b", L"c"});
    TRadioGroup radio(form, L"Radio", {L"&1", L"&2"});
    TListView list(form, {{L"Name", 20}});
    form.Layout = Column(edit, combo, box, radio, list);
    list.Rows = std::vector<TListView::TRow>{{L"x"}, {L"y"}};
    std::wstring events;
    // Assigns where the others append, so it does not matter how often the event fires while
    // "typed" is entered. For the same reason the edit has to be used first: a later change would
    // wipe out the other names.
    edit.OnChange = [&] { events = L"edit"; };
    box.OnClick = [&] { events += L" box"; };
    combo.OnChange = [&] { events += L" combo"; };
    radio.OnChange = [&] { events += L" radio"; };
    list.OnChange = [&] { events += L" list"; };
    user.Uses(form, [&] {
        // These values differ from the ones the user picks below, for instance index 2 against 1
        // in the combo. So each user action is a real change and has a reason to fire.
        edit.Text = L"text";
        box.Checked = true;
        combo.ItemIndex = 2;
        radio.ItemIndex = 1;
        list.ItemIndex = 1;
        EXPECT_EQ(events, L"");
        user.Type(edit, L"typed");
        user.Click(box);
        user.Select(combo, 1);
        user.Click(*radio.Buttons[0]);
        user.Select(list, 0);
        EXPECT_EQ(events, L"edit box combo radio list");
        form.Close(mrCancel);
    });
}

TEST(Form, AnActionServesItsButtonAndItsKey) {
    struct TActionForm : TForm {
        int Runs = 0;
        // The action is declared before the button and so exists when the constructor body links
        // the two. The button has no text of its own and shows the action's.
        TAction Run{*this, L"&Run", kF2, [this] { Runs++; }};
        TButton Button{*this, L""};
        TActionForm() : TForm(L"Form") {
            Button.Action = &Run;
            Layout = Row(Button);
        }
        // The limit is reached after the click and the first F2. The action is then disabled, the
        // button follows it, and the second F2 must do nothing, which leaves Runs at 2.
        void Update() override { Run.Enabled = Runs < 2; }
    } form;
    TUser user;
    user.Uses(form, [&] {
        EXPECT_EQ(*form.Button.Text, L"&Run");
        user.Click(form.Button);
        user.Key(form, kF2);
        EXPECT_FALSE(form.Button.Enabled);
        user.Key(form, kF2);
        EXPECT_EQ(form.Runs, 2);
        form.Close(mrCancel);
    });
}

TEST(Form, KeysGoOnWhenTheFocusedControlIsDisabled) {
    TUser user;
    TDialog form(L"Form");
    TEdit edit(form, L"&Edit:");
    TButton once(form, L"&Once");
    TCheckBox box(form, L"&Box");
    form.Layout = Column(edit, once, box);
    once.OnClick = [&] { once.Enabled = false; };
    user.Uses(form, [&] {
        user.Click(once);
        // The button had the focus when its own handler disabled it. The space must reach the next
        // control, the box, instead of being lost.
        user.Key(form, kSpace);
        EXPECT_TRUE(box.Checked);
        form.Close(mrCancel);
    });
}

TEST(Form, ContainsOtherFormsWithTheirOwnRules) {
    struct TPart : TForm {
        TCheckBox Box;
        TEdit Edit;
        // A form with an owner becomes a part of that owner and is laid out there like a control.
        TPart(TControl& owner, std::wstring box, std::wstring edit)
            : TForm(L"", &owner), Box(*this, box), Edit(*this, edit) {
            Layout = Column(Box, Edit);
        }
        // Each part applies this rule to its own controls only, so checking the second box must
        // leave the first edit disabled.
        void Update() override { Edit.Enabled = Box.Checked; }
    };
    TUser user;
    TDialog form(L"Form");
    TPart first(form, L"&1", L"&One:"), second(form, L"&2", L"&Two:");
    form.Layout = Column(first, second);
    user.Uses(form, [&] {
        user.Click(second.Box);
        EXPECT_FALSE(first.Edit.Enabled);
        EXPECT_TRUE(second.Edit.Enabled);
        // Tab runs through the parts as if they were one form: from the box to the edit beside it,
        // then out of the part to the Ok button of the outer form.
        user.Key(form, kTab);
        EXPECT_EQ(form.Focused, &second.Edit);
        user.Key(form, kTab);
        EXPECT_EQ(form.Focused, &form.Ok);
        user.Key(form, kEscape);
    });
}

TEST(InputBox, StaysOpenUntilTheTextIsGood) {
    TUser user;
    TInputBox box(L"Template", L"&Name:", L"old");
    // Throwing is how a handler refuses a text. The message is shown, the box stays open and the
    // focus goes back to the value.
    box.OnAccept = [](const std::wstring& name) {
        if (name == L"old") throw EError(L"This name exists already.");
    };
    EXPECT_EQ(user.Uses(box,
                        [&] {
                            user.Click(box.Ok);
                            EXPECT_EQ(box.Focused, &box.Value);
                            user.Type(box.Value, L"new");
                            user.Key(box, kEnter);
                        }),
              mrOk);
    EXPECT_EQ(user.Errors, std::vector<std::wstring>{L"This name exists already."});
}

TEST(Layout, MakesButtonsOfAColumnEquallyWide) {
    TForm form(L"Form");
    TButton first(form, L"A button with a long text"), second(form, L"B");
    TEdit field(form, L"&Short:");
    // A fixed number of characters and Grows set to false must hold the field at the width it
    // needs, although the form offers 900.
    field.Chars = 5;
    field.Grows = false;
    form.Layout = Column(first, second, field);
    // Setting the bounds is enough to place the controls; the form is never shown. Both buttons
    // get the width of the longer one, and neither stretches to the full 900.
    form.Bounds = {0, 0, 900, 100};
    EXPECT_EQ(second.Bounds->Width, first.Bounds->Width);
    EXPECT_EQ(first.Bounds->Width, first.Need().Width);
    EXPECT_EQ(field.Bounds->Width, field.Need().Width);
}

TEST(Form, FaultsAreFound) {
    TForm form(L"Form");
    TButton one(form, L"&One"), two(form, L"&Two");
    form.Layout = Row(one, two);
    struct {
        std::function<void()> Break;
        std::wstring Fault;
    } cases[] = {
        {[&] { two.Text = L"&Other"; }, L"&Other: mnemonic used twice"},
        {[&] { two.Text = L"&Two, and much longer"; }, L"&Two, and much longer: clipped"},
        {[&] { two.Bounds = one.Bounds; }, L"Form: children overlap"},
    };
    Desktop->User = [&](TForm&) {
        EXPECT_EQ(Faults(form), std::vector<std::wstring>{});
        // The breaks are not undone, so faults may pile up. That is why each round counts just the
        // expected one instead of comparing the whole list, which was empty before the first
        // break.
        for (auto& [breakIt, fault] : cases) {
            breakIt();
            auto faults = Faults(form);
            EXPECT_EQ(std::count(faults.begin(), faults.end(), fault), 1) << Utf8(fault);
        }
        form.Close(mrOk);
    };
    form.ShowModal();
    // The handler refers to local variables of this test, so it has to be removed before they go
    // out of scope.
    Desktop->User = {};
}

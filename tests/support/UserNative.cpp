/*
 * Works the controls by direct calls, without windows: most steps go through Act, which wants a
 * usable control, enters it and runs the step under Guard.
 */
#include "support/User.h"
#include <gtest/gtest.h>

static void Act(TControl& control, const std::function<void()>& act) {
    ASSERT_TRUE(control.Usable()) << Utf8(*control.Text);
    Guard([&] {
        control.Enter();
        act();
    });
}

void TUser::Click(TControl& control) {
    Act(control, [&] { control.Click(); });
}
void TUser::Type(TTextControl& edit, const std::wstring& text) {
    Act(edit, [&] {
        edit.SelectAll();
        // Inserting nothing over the whole selection empties the text before TypeOn fills it.
        edit.Insert({});
    });
    TypeOn(edit, text);
}
void TUser::Select(TComboBox& combo, int index) {
    Act(combo, [&] {
        combo.Opened();
        combo.Select(index);
        combo.Closed(true);
    });
}
void TUser::TypeOn(TTextControl& edit, const std::wstring& text) {
    Act(edit, [&] {
        // Char has the first say on a character; what it does not take is inserted as text.
        for (wchar_t c : text)
            if (!edit.Char(c)) edit.Insert({c});
    });
}
void TUser::Key(TForm& form, TKey key) {
    Desktop->HeldKeys = key & (kShift | kCtrl | kAlt);
    Guard([&] { form.Key(key); });
    Desktop->HeldKeys = 0;
}
void TUser::TypeAhead(TRowView& view, const std::wstring& text) {
    Act(view, [&] {
        for (wchar_t c : text)
            view.Char(c);
    });
}
void TUser::Drag(TPaintedControl& control, TPoint from, TPoint to, TKey held) {
    auto drag = [&] {
        control.Press(from, held);
        control.Move(to, true);
        control.Release(to);
    };
    Desktop->HeldKeys = held;
    // A control that takes no focus by clicks must not be entered, so Act is left out for it.
    if (control.ClickFocuses())
        Act(control, drag);
    else
        Guard(drag);
    Desktop->HeldKeys = 0;
}

/*
 * Plays the user of a form shown modally by leaving a script on the Desktop for it, and reduces
 * clicks on buttons, rows and tree nodes to clicks at points.
 */
#include "support/User.h"
#include <gtest/gtest.h>

TUser::~TUser() { Desktop->User = {}; }

int TUser::Uses(TForm& form, std::function<void()> script) {
    // Captured by value, as this stays on the Desktop after Uses has returned.
    Desktop->User = [=](TForm& shown) {
        auto check = [&] {
            for (auto& fault : Faults(shown))
                ADD_FAILURE() << Utf8(fault);
        };
        check();
        script();
        check();
        EXPECT_TRUE(shown.ModalResult) << "the script has to close the form";
        if (!shown.ModalResult) shown.ModalResult = mrCancel;
    };
    return form.ShowModal();
}

TPoint MiddleOf(TRect r) { return {r.Left + r.Width / 2, r.Top + r.Height / 2}; }

void TUser::Click(TToolBar& bar, TAction& action) {
    ASSERT_NE(bar.PlaceOf(action), TRect{}) << Utf8(action.Text);
    Click(bar, MiddleOf(bar.PlaceOf(action)));
}

void TUser::Click(TRowView& view, int row, TKey held) {
    // The top of the next row is the bottom of this one, so a row half in view is scrolled to as
    // well.
    if (view.RowRect(row).Top < 0 || view.RowRect(row + 1).Top > view.Area.Height) view.ScrollTo(row);
    Click(view, MiddleOf(view.LabelRect(row)), held);
}

void TUser::Expand(TTreeView& tree, TTreeNode& node) {
    TRect label = tree.LabelRect(node.Row);
    Click(tree, {label.Left - 5, MiddleOf(label).Y});
}

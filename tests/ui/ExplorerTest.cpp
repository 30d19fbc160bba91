/*
 * Drives a sample explorer with a tree of types, a list of their members, a search and a toolbar.
 * Scripts act through the user and then compare the rows shown or the project behind them, so both
 * the view and the data are checked. Shown turns the visible rows into one string, and Node finds
 * a type in the tree by its text. The tests address types by their index in the sample project, so
 * they depend on its order and contents.
 */
#include "samples/Explorer.h"
#include "shared/settings/FormStates.h"
#include "support/User.h"
#include <gtest/gtest.h>

// What the tree and the list show, a line for each row.
static std::string Shown(const TRowView& view) {
    std::wstring text;
    for (int row = 0; row < view.RowCount(); row++)
        text += view.LabelOf(row) + L"\n";
    return Utf8(text);
}

class Explorer : public testing::Test {
protected:
    // Empties the shared form states, so that sizes and settings left by another test cannot come
    // back here. The form is a member and thus already built at this point, but no script has
    // shown it yet.
    Explorer() { FormStateStore() = {}; }
    void Uses(std::function<void()> script) {
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    TTreeNode& Node(const std::wstring& text) {
        // Looks only at the second level, the types within the groups. A group itself is not found
        // this way and has to be taken from Root.Nodes.
        for (auto& group : Form.Types.Root.Nodes)
            for (auto& node : group.Nodes)
                if (node.Text == text) return node;
        // The failure does not stop the test, and the function must return a reference to
        // something, so the root stands in for the node.
        ADD_FAILURE() << "not shown: " << Utf8(text);
        return Form.Types.Root;
    }
    TUser User;
    TExplorer Form{SampleProject()};
};

TEST_F(Explorer, ShowsTheMembersOfTheChosenType) {
    Uses([&] {
        User.Select(Form.Types, Node(L"Money"));
        EXPECT_EQ(Shown(Form.Members), "amount\nCurrency\nRound\n");
        User.Click(Form.Tools, Form.PublicOnly);
        EXPECT_EQ(Shown(Form.Members), "Currency\nRound\n");
        int opened = 0;
        Form.OnOpen = [&](const TType&, int line) { opened = line; };
        // With only public members shown, row 1 is "Round" and no longer "Currency". The line
        // handed to OnOpen must belong to the row as shown.
        User.Click(Form.Members, 1);
        User.Key(Form, kEnter);
        EXPECT_EQ(opened, 21);
    });
}

TEST_F(Explorer, FindsTypesByTheirMembers) {
    Uses([&] {
        // The search ignores case, as "save" finds "Save", and hides groups without a match. The
        // kind chosen next narrows the result further instead of replacing the search.
        User.Type(Form.Search, L"save");
        EXPECT_EQ(Shown(Form.Types), "Billing.Storage\nIRepository<T>\nSqlInvoiceRepository\n");
        EXPECT_EQ(Shown(Form.Members), "Save\n");
        User.Select(Form.Kinds, 2);
        EXPECT_EQ(Shown(Form.Types), "Billing.Storage\nIRepository<T>\n");
    });
}

TEST_F(Explorer, GroupsByWhatIsChosenInTheMenu) {
    Uses([&] {
        // The choice is laid down before the click, because the click on the tool opens the menu
        // and the script gets no turn while it is open.
        User.Chooses(Form.ByKind);
        User.Click(Form.Tools, Form.Group);
        EXPECT_EQ((*Form.Types.Selected)->Text, L"Invoice");   // the menu's keys were not for the tree
        User.Click(Form.Tools, Form.CollapseAll);
        EXPECT_EQ(Shown(Form.Types), "Classes\nEnumerations\nInterfaces\nStructures\n");
    });
}

TEST_F(Explorer, RenamesOnlyToGoodNames) {
    Uses([&] {
        User.Select(Form.Types, Node(L"Money"));
        // F2 has to open the editor and focus it, since the cast takes the focused control for an
        // edit without checking. So a type must be selected and the tree focused when this is
        // called.
        auto rename = [&](const std::wstring& name) {
            User.Key(Form, kF2);
            User.Type(static_cast<TEdit&>(*Form.Focused), name);
            User.Key(Form, kEnter);
        };
        rename(L"1 Amount");
        EXPECT_EQ(User.Errors, std::vector<std::wstring>{L"\"1 Amount\" cannot be a name."});
        EXPECT_NE(Form.Focused, &Form.Types);   // still editing
        User.Key(Form, kEscape);
        EXPECT_EQ(Form.Focused, &Form.Types);
        rename(L"Amount");
        EXPECT_EQ((*Form.Types.Selected)->Text, L"Amount");
        // Index 2 is the type that was called "Money", so the new name has reached the project and
        // not just the tree.
        EXPECT_EQ(Form.Project[2].Name, L"Amount");
        EXPECT_EQ(User.Errors.size(), 1u);
    });
}

TEST_F(Explorer, MovesTypesToTheNamespaceTheyAreDroppedOn) {
    Uses([&] {
        // Both places are worked out from the current rows on each call, as an earlier drop may
        // have moved them.
        auto drag = [&](const std::wstring& type, TTreeNode& target) {
            User.Drag(Form.Types, MiddleOf(Form.Types.LabelRect(Node(type).Row)),
                      MiddleOf(Form.Types.LabelRect(target.Row)));
        };
        drag(L"Address", Node(L"Customer"));   // a type takes none
        EXPECT_EQ(Form.Project[5].Namespace, L"Billing.Customers");
        drag(L"Address", Form.Types.Root.Nodes.front());
        EXPECT_EQ(Form.Project[5].Namespace, L"Billing");
    });
}

TEST_F(Explorer, DeletesWhatIsSelectedButNotWhileTyping) {
    Uses([&] {
        User.Type(Form.Search, L"o");
        // The focus is still in the search field, so Delete belongs to the text there and all
        // eight types must remain.
        User.Key(Form, kDelete);
        EXPECT_EQ(Form.Project.size(), 8u);
        User.Type(Form.Search, L"");
        User.Select(Form.Types, Node(L"Invoice"));
        // The click and the Shift+click select rows 0 to 2, and the Ctrl+click takes row 1 out
        // again. So Delete has to cope with a selection that has a gap.
        User.Click(Form.Members, 0);
        User.Click(Form.Members, 2, kShift);
        User.Click(Form.Members, 1, kCtrl);
        User.Key(Form, kDelete);
        EXPECT_EQ(Form.Project[0].Members.size(), 9u);
        EXPECT_EQ(Form.Project[0].Members[0].Name, L"nextNumber");
    });
}

TEST_F(Explorer, StandsAgainAsItWasLeft) {
    // Declared outside the script, because the states are saved while the first form is open and
    // loaded into a second one later.
    TStates states;
    Uses([&] {
        int before = Form.Types.Bounds->Height;
        User.Drag(Form.Split, {20, 2}, {20, 42});
        EXPECT_NEAR(Form.Types.Bounds->Height, before + 40, 1);
        User.Click(Form.Members, {10, 5});   // sorts by name
        User.Click(Form.Tools, Form.PublicOnly);
        states = SaveStates(Form);
    });
    TExplorer next(SampleProject());
    LoadStates(next, states);
    User.Uses(next, [&] {
        EXPECT_EQ(next.Types.Bounds, *Form.Types.Bounds);
        EXPECT_EQ(next.Members.LabelOf(0), L"Add");
        // Fewer rows and "Add" at the top show that the filter and the sorting came back along
        // with the sizes.
        EXPECT_EQ(next.Members.RowCount(), 8);
        next.Close(mrCancel);
    });
}

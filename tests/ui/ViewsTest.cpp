#include "support/User.h"
#include <gtest/gtest.h>

TEST(Views, ShowAHundredThousandItems) {
    TUser user;
    TForm form(L"Views");
    TTreeView tree(form);
    TListView list(form, {{L"Name", 20}, {L"Line", 8}});
    form.Layout = Row(tree, list);
    std::vector<TListView::TRow> rows;
    for (int i = 0; i < 100000; i++) {
        rows.push_back({L"item " + std::to_wstring(i), std::to_wstring(i * 7)});
        tree.Root.Add(L"node " + std::to_wstring(i));
    }
    list.Rows = rows;
    TTreeNode& first = tree.Root.Nodes.front();
    first.Add(L"leaf");
    user.Uses(form, [&] {
        user.Select(list, 3);
        EXPECT_EQ(list.ItemIndex, 3);
        user.Expand(tree, first);
        EXPECT_TRUE(first.Expanded);
        user.Select(tree, first.Nodes.front());
        EXPECT_EQ(tree.Selected, &first.Nodes.front());
        user.Select(tree, tree.Root.Nodes.back());
        EXPECT_EQ(tree.Selected, &tree.Root.Nodes.back());
        form.Close(mrOk);
    });
}

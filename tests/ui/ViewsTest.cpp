#include "support/User.h"
#include <gtest/gtest.h>
#include <map>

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

static void Fill(TTreeNode& root, std::initializer_list<const wchar_t*> names) {
    for (auto* name : names) {
        auto& node = root.Add(name);
        for (auto* inner : {L"one", L"one", L"two"})
            node.Add(inner).Add(L"leaf");
    }
}

TEST(Views, ARefilledTreeLooksAsBefore) {
    TUser user;
    TForm form(L"Form");
    TTreeView tree(form);
    form.Layout = Column(tree);
    tree.MultiSelect = true;
    tree.OnExpand = [](TTreeNode& node) {
        if (node.MayHaveNodes && node.Nodes.empty()) node.Add(L"late");
    };
    Fill(tree.Root, {L"a", L"b", L"c"});
    tree.Root.Add(L"lazy").MayHaveNodes = true;
    user.Uses(form, [&] {
        auto& b = *std::next(tree.Root.Nodes.begin());
        tree.Expand(tree.Root.Nodes.back(), true);
        tree.Expand(b, true);
        tree.Expand(*std::next(b.Nodes.begin()), true);   // the second one of that name
        user.Click(tree, 2);
        user.Click(tree, 3, kCtrl);
        auto refill = [&](std::initializer_list<const wchar_t*> names) {
            tree.Refill([&] {
                Fill(tree.Root, names);
                tree.Root.Add(L"lazy").MayHaveNodes = true;
            });
            std::wstring seen;
            for (int row = 0; row < tree.RowCount(); row++)
                seen += (tree.IsMarked(row) ? L" *" : L" ") + tree.LabelOf(row);
            return seen;
        };
        EXPECT_EQ(refill({L"new", L"a", L"b"}), L" new a b *one *one leaf two lazy late");
        EXPECT_EQ(tree.Current(), 4);
        EXPECT_EQ(refill({L"a"}), L" a lazy late");   // the selected ones are gone
        EXPECT_EQ(tree.Selected, nullptr);
        form.Close(mrCancel);
    });
}

TEST(Views, ColumnsStandWhereTheyAreWanted) {
    struct TPlaces : TCanvas {
        std::map<std::wstring, int> Left;
        void Fill(TRect, TColor) override {}
        void Behind(TRect) override {}
        void Wrapped(TRect, std::wstring_view, const TFont&, TColor) override {}
        void Picture(TPoint, TPicture, bool) override {}
        void Text(TRect r, std::wstring_view text, const TFont&, TColor) override { Left[std::wstring(text)] = r.Left; }
    };
    TForm form(L"Form");
    using enum TListView::TAlign;
    TListView list(form, {{L"Name", 20}, {L"Size", 10, Right}, {L"Kind", 10, Middle}, {L"Note", 10}});
    list.Rows = std::vector<TListView::TRow>{{L"n", L"7", L"k", L"x"}, {L"m", L"12345", L"much longer than it", L"y"}};
    list.Bounds = {0, 0, 600, 200};
    TPlaces at;
    list.Paint(at);
    auto end = [&](const wchar_t* text) { return at.Left[text] + Desktop->Measure(text, {}).Width; };
    EXPECT_EQ(end(L"7"), end(L"12345"));
    EXPECT_EQ(end(L"7"), end(L"Size"));
    EXPECT_LT(end(L"7"), list.CellRect(0, 2).Left);
    EXPECT_NEAR(at.Left[L"k"] + end(L"k"), at.Left[L"Kind"] + end(L"Kind"), 2);   // the same middle
    EXPECT_EQ(at.Left[L"much longer than it"] - list.CellRect(0, 2).Left, at.Left[L"x"] - list.CellRect(0, 3).Left);
}

TEST(Views, AnEmbeddedFormGivesTheRoomOfHiddenControlsToTheOthers) {
    TForm form(L"Pane");
    TButton button(form, L"Button");
    TTreeView tree(form);
    form.Layout = Column(button, tree);
    form.Style = TForm::TStyle::Embedded;
    form.Bounds = {0, 0, 300, 400};
    int top = tree.Bounds->Top;
    button.Visible = false;
    EXPECT_LT(tree.Bounds->Top, top);
    button.Visible = true;
    EXPECT_EQ(tree.Bounds->Top, top);
    EXPECT_EQ(form.Bounds->Height, 400);
}

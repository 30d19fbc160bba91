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
        tree.Root.Add(L"node " + std::to_wstring(i)).Add(L"leaf");
    }
    list.Rows = rows;
    TTreeNode& first = tree.Root.Nodes.front();
    user.Uses(form, [&] {
        user.Select(list, 3);
        EXPECT_EQ(list.ItemIndex, 3);
        user.Expand(tree, first);
        EXPECT_TRUE(first.Expanded);
        user.Select(tree, first.Nodes.front());
        EXPECT_EQ(tree.Selected, &first.Nodes.front());
        user.Select(tree, tree.Root.Nodes.back());
        EXPECT_EQ(tree.Selected, &tree.Root.Nodes.back());
        user.Key(form, kShift | kRight);
        EXPECT_EQ(tree.RowCount(), 200000);
        user.Key(form, kShift | kLeft);
        EXPECT_EQ(tree.RowCount(), 100000);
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
        EXPECT_EQ(refill({L"a", L"b"}), L" a b *one *one leaf two lazy late");   // and here again
        EXPECT_EQ(tree.Current(), 3);
        form.Close(mrCancel);
    });
}

// Its nodes are found again while their names are typed, while an error hides them, and when it shows something else for
// a while.
TEST(Views, ARefilledTreeKnowsItsNodes) {
    TUser user;
    TForm form(L"Form");
    TTreeView tree(form);
    form.Layout = Column(tree);
    tree.Lines = 4;
    struct TClass {
        std::wstring Name, Key;
    };
    auto fill = [&](std::vector<TClass> classes) {
        return [&tree, classes] {
            for (auto& [name, key] : classes) {
                auto& node = tree.Root.Add(name);
                node.Key = key;
                node.Expanded = true;
                node.Add(L"in " + name);
            }
        };
    };
    auto seen = [&] {
        std::wstring rows;
        for (int row = tree.Top; row < tree.RowCount(); row++)
            rows += (tree.IsMarked(row) ? L" *" : L" ") + tree.LabelOf(row);
        return rows;
    };
    std::vector<TClass> classes{{L"A"}, {L"B"}, {L"C"}, {L"Errors (1)", L"Errors"}, {L"E"}};
    tree.Refill(fill(classes));
    user.Uses(form, [&] {
        for (const wchar_t* name : {L"B", L"Errors (1)"})
            for (auto& node : tree.Root.Nodes)
                if (node.Text == name) tree.Expand(node, false);
        tree.Select(&tree.Root.Nodes.front());
        tree.Select(&*std::next(tree.Root.Nodes.begin()));
        tree.ScrollTo(2);
        EXPECT_EQ(seen(), L" *B C in C Errors (1) E in E");

        struct {
            const char* What;
            std::vector<TClass> Classes;
            std::wstring Seen;
        } steps[] = {
            {"its name is typed",
             {{L"A"}, {L"Bx"}, {L"C"}, {L"Errors (1)", L"Errors"}, {L"E"}},
             L" *Bx C in C Errors (1) E in E"},
            {"one comes above",
             {{L"0"}, {L"A"}, {L"Bx"}, {L"C"}, {L"Errors (2)", L"Errors"}, {L"E"}},
             L" *Bx C in C Errors (2) E in E"},
            {"an error hides it", {{L"A"}, {L"C"}, {L"Errors (3)", L"Errors"}, {L"E"}}, L" C in C Errors (3) E in E"},
            {"and more", {{L"A"}}, L" A in A"},
            {"all are back",
             {{L"A"}, {L"Bx"}, {L"C"}, {L"Errors (1)", L"Errors"}, {L"E"}},
             L" *Bx C in C Errors (1) E in E"},
        };
        for (auto& step : steps) {
            tree.Refill(fill(step.Classes));
            EXPECT_EQ(seen(), step.Seen) << step.What;
        }
        TTreePast past = tree.Past();
        tree.Refill(fill({{L"B"}, {L"C"}}), {});
        EXPECT_EQ(seen(), L" B in B C in C");
        tree.Refill(fill(classes), past);
        EXPECT_EQ(seen(), L" *B C in C Errors (1) E in E");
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

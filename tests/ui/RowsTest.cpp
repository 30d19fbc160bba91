#include "samples/MembersForm.h"
#include "support/User.h"
#include <gtest/gtest.h>

// Notes what is drawn.
struct TNotes : TCanvas {
    std::wstring Seen;
    void Fill(TRect, TColor) override {}
    void Behind(TRect) override {}
    void Wrapped(TRect, std::wstring_view text, const TFont&, TColor) override { Seen += text; }
    void Text(TRect, std::wstring_view text, const TFont& font, TColor) override {
        Seen += (font.Bold ? L" *" : L" ") + std::wstring(text);
    }
    void Picture(TPoint, TPicture picture, bool) override {
        if (picture != TPicture::None) Seen += L" #" + std::to_wstring(int(picture));
    }
};

class TreeView : public testing::Test {
protected:
    TreeView() {
        Form.Layout = Column(Tree);
        Tree.MultiSelect = true;
        for (std::wstring name : {L"Alpha", L"Beta", L"Bravo"}) {
            auto& node = Tree.Root.Add(name);
            node.Add(name + L" one");
            node.Add(name + L" two");
        }
    }
    std::wstring Selected() const {
        std::wstring texts;
        for (auto* node : Tree.SelectedNodes())
            texts += (texts.empty() ? L"" : L", ") + node->Text;
        return texts;
    }
    void Uses(std::function<void()> script) {
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }

    TUser User;
    TForm Form{L"Form"};
    TTreeView Tree{Form};
};

TEST_F(TreeView, IsUsedByKeys) {
    Uses([&] {
        struct {
            TKey Key;
            const wchar_t* Selected;
            int Rows;
        } steps[] = {
            {kDown, L"Alpha", 3},
            {kRight, L"Alpha", 5},
            {kRight, L"Alpha one", 5},
            {kShift | kDown, L"Alpha one, Alpha two", 5},
            {kDown, L"Beta", 5},
            {kCtrl | kSpace, L"", 5},
            {kUp, L"Alpha two", 5},
            {kLeft, L"Alpha", 5},
            {kLeft, L"Alpha", 3},
            {kEnd, L"Bravo", 3},
            {kHome, L"Alpha", 3},
            {kCtrl | 'A', L"Alpha, Beta, Bravo", 3},
            {kCtrl | kDown, L"Alpha, Beta, Bravo", 3},
            {kCtrl | kSpace, L"Alpha, Bravo", 3},
        };
        for (auto& step : steps) {
            User.Key(Form, step.Key);
            EXPECT_EQ(Selected(), step.Selected) << "after key " << step.Key;
            EXPECT_EQ(Tree.RowCount(), step.Rows) << "after key " << step.Key;
        }
    });
}

TEST_F(TreeView, GoesToWhatIsTyped) {
    Uses([&] {
        struct {
            const wchar_t *Typed, *Selected;
        } steps[] = {{L"b", L"Beta"}, {L"b", L"Bravo"}, {L"b", L"Beta"}};
        for (auto& [typed, selected] : steps) {
            User.TypeAhead(Tree, typed);
            EXPECT_EQ(Selected(), selected);
        }
        User.Key(Form, kHome);
        User.TypeAhead(Tree, L"br");
        EXPECT_EQ(Selected(), L"Bravo");
    });
}

TEST_F(TreeView, CollapsingSelectsTheNodeThatHidesTheSelection) {
    Tree.Selected = &Tree.Root.Nodes.front().Nodes.back();
    EXPECT_TRUE(Tree.Root.Nodes.front().Expanded);
    Uses([&] {
        User.Expand(Tree, Tree.Root.Nodes.front());
        EXPECT_EQ(Selected(), L"Alpha");
    });
}

TEST_F(TreeView, ScrollsWhileSomethingIsDraggedToItsEdge) {
    for (int i = 0; i < 50; i++)
        Tree.Root.Add(L"more");
    int target = -1;
    Tree.CanDrag = true;
    Tree.OnDragOver = [](TDrag& drag) { drag.May = true; };
    Tree.OnDrop = [&](TDrag& drag) { target = drag.Row; };
    struct : TClock {
        std::chrono::milliseconds Now{};
        std::chrono::milliseconds Ticks() override { return Now; }
    } clock;
    Uses([&] {
        TPoint edge{40, Tree.Area.Height - 2};
        Tree.Press({40, 5}, 0);
        std::vector<int> steps;   // faster and faster
        for (int top = 0; clock.Now.count() < 800; clock.Now += std::chrono::milliseconds(1)) {
            Tree.Move(edge, true);   // as the window does while the button is down
            if (Tree.Top != top) steps.push_back(int(clock.Now.count()));
            top = Tree.Top;
        }
        EXPECT_EQ(steps, (std::vector<int>{250, 437, 577, 682, 760}));
        Tree.Release(edge);
        EXPECT_EQ(target, Tree.RowAt(edge));
    });
}

TEST(List, SortsByAClickAndKeepsWhatIsSelected) {
    TUser user;
    TForm form(L"Form");
    TListView list(form, {{L"Name", 20}, {L"Line", 8}});
    form.Layout = Column(list);
    list.MultiSelect = true;
    list.Rows = std::vector<TListView::TRow>{{L"b", L"10"}, {L"C", L"9"}, {L"a", L"9"}};
    auto order = [&] {
        std::wstring names;
        for (auto& row : *list.Rows)
            names += row[0];
        return names;
    };
    user.Uses(form, [&] {
        user.Click(list, 0);
        user.Click(list, 2, kCtrl);
        struct {
            int Column;
            const wchar_t* Order;
            std::vector<int> Marked;
        } clicks[] = {{0, L"abC", {0, 1}}, {0, L"Cba", {1, 2}}, {1, L"aCb", {0, 2}}, {1, L"bCa", {0, 2}}};
        for (auto& [column, names, marked] : clicks) {
            user.Click(list, {column ? list.Area.Width - 10 : 10, 5});
            EXPECT_EQ(order(), names);
            EXPECT_EQ(list.Marked(), marked);
        }
        form.Close(mrCancel);
    });
}

TEST(List, LetsItsOwnerDrawTheTexts) {
    TForm form(L"Form");
    TListView list(form, {{L"Name", 20}, {L"Line", 8}});
    TListView::TRow row{L"text", L"7"};
    row.Bold = true;
    row.Picture = TPicture::Class;
    list.Rows = std::vector<TListView::TRow>{row};
    list.Bounds = {0, 0, 200, 100};
    struct {
        TEvent<TCanvas&, int, TRect> Paint;
        std::wstring Seen;
    } cases[] = {
        {{}, L" #" + std::to_wstring(int(TPicture::Class)) + L" *text 7 Name Line"},
        {[](TCanvas& canvas, int row, TRect r) { canvas.Text(r, L"row " + std::to_wstring(row), {}, 0); },
         L" #" + std::to_wstring(int(TPicture::Class)) + L" row 0 7 Name Line"},
    };
    for (auto& [paint, seen] : cases) {
        TNotes notes;
        list.OnPaintText = paint;
        list.Paint(notes);
        EXPECT_EQ(notes.Seen, seen);
    }
}

// Not inside the test: clang 14 takes the lambdas of a local class for one.
struct TTools : TForm {
    std::wstring Done;
    TAction One{*this, L"&One", kCtrl | kF2, [this] { Done += L"1"; }, TPicture::Add, L"@Title|Text."};
    TAction Two{*this, L"&Two", 0, [this] { Done += L"2"; }, TPicture::Add};
    TAction Three{*this, L"T&hree", 0, [this] { Done += L"3"; }, TPicture::Add};
    TToolBar Bar{*this, {One, Line, Two, Three}};
    TTools() : TForm(L"Form") { Layout = Column(Bar); }
};

TEST(ToolBar, HasAMenuForWhatDoesNotFit) {
    TTools form;
    TUser user;
    user.Uses(form, [&] {
        EXPECT_EQ(form.Bar.PlaceOf(form.Three), TRect{});
        user.Click(form.Bar, form.One);
        user.Chooses(form.Three);
        user.Click(form.Bar, {form.Bar.Area.Width - 3, 9});
        EXPECT_EQ(form.Done, L"13");
        THint hint = form.Bar.HintAt({5, 5});
        EXPECT_EQ(hint.Title, L"Title (Ctrl+F2)");
        EXPECT_EQ(hint.Text, L"Text.");
        form.Close(mrCancel);
    });
}

// Rows straight from the data of their owner.
struct TPeople : TRowList {
    struct TPerson {
        std::wstring Name, Shown;
        bool Friend = false;
    };
    using TRowList::TRowList;
    std::vector<TPerson> People;
    int RowCount() const override { return int(People.size()); }
    const std::wstring& LabelOf(int row) const override { return People[size_t(row)].Shown; }
    const std::wstring& NameOf(int row) const override { return People[size_t(row)].Name; }
    TEntry EntryOf(int row) const override {
        TEntry entry{.Picture = TPicture::Class, .More = {TPicture::None, TPicture::Static}};
        if (People[size_t(row)].Friend) entry.Badge = TPicture::Favorite;
        return entry;
    }
};

TEST(RowList, ShowsTheDataOfItsOwner) {
    TUser user;
    TForm form(L"Form");
    TPeople list(form);
    form.Layout = Column(list);
    list.MultiSelect = true;
    list.People = {{L"Ann", L"Dr. Ann", true}, {L"Bob", L"Mr. Bob"}, {L"Bea", L"Ms. Bea"}};
    list.Changed(TAspect::Items);
    user.Uses(form, [&] {
        TNotes notes;
        list.Paint(notes);
        auto picture = [](TPicture p) { return L" #" + std::to_wstring(int(p)); };
        std::wstring both = picture(TPicture::Class) + picture(TPicture::Static);
        EXPECT_EQ(notes.Seen, picture(TPicture::Class) + picture(TPicture::Favorite) + picture(TPicture::Static) +
                                  L" Dr. Ann" + both + L" Mr. Bob" + both + L" Ms. Bea");
        user.TypeAhead(list, L"be");   // by the name, not by what is shown
        EXPECT_EQ(list.ItemIndex, 2);
        list.People.pop_back();
        list.Changed(TAspect::Items);
        EXPECT_EQ(list.ItemIndex, -1);
        list.Mark({0, 1}, 1);
        EXPECT_EQ(list.Marked(), (std::vector<int>{0, 1}));
        user.Key(form, kShift | kUp);   // from there on
        EXPECT_EQ(list.Marked(), (std::vector<int>{0, 1}));
        EXPECT_EQ(list.ItemIndex, 0);
        form.Close(mrCancel);
    });
}

// Of a desktop with light letters on black.
struct TDarkDesktop : TDesktop {
    TDarkDesktop() { Desktop = this; }
    ~TDarkDesktop() override { Desktop = Former; }
    TColor Color(TShade shade) const override {
        if (shade == TShade::Highlight) return 0x800080;
        return shade == TShade::Text || shade == TShade::HighlightText ? 0xFFFFFF : 0x000000;
    }
    TDesktop* const Former = Desktop;
};

TEST(List, TextsCanBeReadOnAnyGround) {
    struct TColors : TNotes {
        std::map<std::wstring, TColor> Of;
        void Text(TRect, std::wstring_view text, const TFont&, TColor color) override {
            Of[std::wstring(text)] = color;
        }
    };
    const TDarkDesktop dark;
    TForm form(L"");
    TListView list(form, {{L"Name", 20}, {L"Kind", 10}});
    list.Rows.Edit([](auto& rows) {
        rows = {{L"plain", L"1"}, {L"favourite", L"2"}, {L"red", L"3"}};
        rows[1].Back = 0xFFFFAA;
        rows[2].Color = 0xFF0000;
    });
    list.Bounds = {0, 0, 300, 200};
    TColors seen;
    list.Paint(seen);
    EXPECT_EQ(seen.Of[L"plain"], 0xFFFFFF);
    EXPECT_EQ(seen.Of[L"favourite"], 0x000000);
    EXPECT_EQ(seen.Of[L"red"], 0xFF0000);
    EXPECT_LT(seen.Of[L"2"] & 255, 200);
}

TEST(List, ASelectedRowIsSeenInHighContrast) {
    struct : TDarkDesktop {
        bool HighContrast() const override { return true; }
    } desktop;
    struct TColors : TNotes {
        void Fill(TRect, TColor color) override { Grounds.push_back(color); }
        void Text(TRect, std::wstring_view, const TFont&, TColor color) override { Letters = color; }
        std::vector<TColor> Grounds;
        TColor Letters = 0;
    } seen;
    TForm form(L"");
    TListView list(form, {{L"Name", 20}});
    list.Rows.Edit([](auto& rows) {
        rows = {{L"one"}};
        rows[0].Color = 0xFF0000;
    });
    list.HasHeader = false;
    list.Bounds = {0, 0, 300, 200};
    list.ItemIndex = 0;
    list.Paint(seen);
    EXPECT_EQ(std::ranges::count(seen.Grounds, Color(TShade::Highlight)), 1);
    EXPECT_EQ(seen.Letters, Color(TShade::HighlightText));
}

TEST(List, SaysThatItIsEmptyInAnyRoom) {
    struct TPlace : TNotes {
        TRect Place;
        void Wrapped(TRect place, std::wstring_view, const TFont&, TColor) override { Place = place; }
    } seen;
    TForm form(L"");
    TListView list(form, {{L"Name", 20}});
    list.HasHeader = false;
    list.EmptyText = L"no matches";
    for (int rows : {1, 2, 10}) {
        list.Bounds = {0, 0, 200, rows * list.RowHeight()};
        list.Paint(seen);
        EXPECT_GE(seen.Place.Top, 0);
        EXPECT_GE(seen.Place.Height, Desktop->Measure(list.EmptyText, {}).Height) << rows;
    }
    EXPECT_EQ(seen.Place.Top, list.RowHeight() / 2);
}

TEST(List, EditsALabelOnASecondClickOnly) {
    TUser user;
    TForm form(L"Form");
    TEdit edit(form, L"&Edit:");
    TListView list(form, {{L"Name", 20}});
    std::wstring renamed, used;
    TAction use(form, L"&Use", 0, [&] { used = renamed; }), more(form, L"More", 0, {});
    TToolBar tools(form, {use, TItem(more, {use})});
    form.Layout = Column(tools, edit, list);
    list.Rows = std::vector<TListView::TRow>{{L"one"}, {L"two"}};
    list.Font = TFont{.Points = 14};
    list.ItemIndex = 1;
    list.OnEditText = [](std::wstring& text) { text += L"!"; };
    list.OnRename = [&](const std::wstring& name) { renamed = name; };
    struct : TClock {
        std::chrono::milliseconds Now{};
        std::chrono::milliseconds Ticks() override { return Now; }
    } clock;
    auto wait = [&] {
        clock.Now += std::chrono::seconds(1);
        TimerPool().Tick();
    };
    user.Uses(form, [&] {
        user.Type(edit, L"x");
        user.Click(list, 1);   // brings the focus
        wait();
        EXPECT_FALSE(list.IsEditing());
        user.Click(list, 1);
        form.HasFocus = false;   // he types in another window already
        wait();
        EXPECT_FALSE(list.IsEditing());
        form.HasFocus = true;
        user.Click(list, 1);
        wait();
        ASSERT_TRUE(list.IsEditing());
        EXPECT_EQ(form.Focused->Font, list.Font);
        user.Type(static_cast<TEdit&>(*form.Focused), L"three");
        user.Key(form, kEnter);
        EXPECT_EQ(renamed, L"three");
        EXPECT_EQ(form.Focused, &list);
        list.EditLabel();
        user.Type(static_cast<TEdit&>(*form.Focused), L"four");
        edit.SetFocus();   // by a command
        EXPECT_EQ(renamed, L"four");
        EXPECT_FALSE(list.IsEditing());
        EXPECT_EQ(form.Focused, &edit);
        for (auto* button : {&use, &more}) {   // the focus stays
            list.EditLabel();
            user.Type(static_cast<TEdit&>(*form.Focused), button->Text);
            if (button == &more) user.Chooses(use);
            user.Click(tools, *button);
            EXPECT_EQ(used, button->Text);
            EXPECT_FALSE(list.IsEditing());
            EXPECT_EQ(form.Focused, &list);
        }
        form.Close(mrCancel);
    });
}

TEST(List, RenamesNoOtherRowThanTheEditedOne) {
    TUser user;
    TForm form(L"Form");
    TListView list(form, {{L"Name", 20}});
    form.Layout = Column(list);
    using TRows = std::vector<TListView::TRow>;
    list.Rows = TRows{{L"one"}, {L"two"}};
    std::wstring renamed;
    list.OnRename = [&](const std::wstring& name) {
        renamed += *list.Rows->at(size_t(*list.ItemIndex)).begin() + name;
    };
    user.Uses(form, [&] {
        auto edit = [&](const TRows& meanwhile, int selected) {
            list.Rows = TRows{{L"one"}, {L"two"}};
            user.Click(list, 1);
            list.EditLabel();
            list.Rows = meanwhile;
            list.ItemIndex = selected;
            form.UpdateAll();
            if (list.IsEditing()) user.Type(static_cast<TEdit&>(*form.Focused), L"!");
            user.Key(form, kEnter);
            EXPECT_FALSE(list.IsEditing());
            EXPECT_EQ(form.Focused, &list);
            return std::exchange(renamed, {});
        };
        EXPECT_EQ(edit({{L"zero"}, {L"one"}, {L"two"}}, 2), L"two!");
        EXPECT_EQ(edit({{L"one"}, {L"two"}}, 0), L"");
        EXPECT_EQ(edit({}, -1), L"");
        form.Close(mrCancel);
    });
}

TEST(List, TellsEnterFromADoubleClick) {
    TUser user;
    TForm form(L"Form");
    TListView list(form, {{L"Name", 20}});
    form.Layout = Column(list);
    list.Rows = std::vector<TListView::TRow>{{L"one"}};
    std::string done;
    list.OnActivate = [&] { done += "activated "; };
    user.Uses(form, [&] {
        user.Click(list, 0);
        user.Key(form, kEnter);
        list.DoubleClick(MiddleOf(list.LabelRect(0)));
        list.OnDoubleClick = [&] { done += "double clicked "; };
        user.Key(form, kEnter);
        list.DoubleClick(MiddleOf(list.LabelRect(0)));
        EXPECT_EQ(done, "activated activated activated double clicked ");
        form.Close(mrCancel);
    });
}

TEST(RowList, TakesRowsBetweenOthers) {
    TUser user;
    TMembersForm form;
    auto& list = form.Members;
    user.Uses(form, [&] {
        auto place = [&](int row, int below) {
            TRect r = list.TextRect(row);
            return TPoint{r.Left + 5, r.Top + below};
        };
        auto names = [&](int count) {
            std::wstring all;
            for (int row = 0; row < count; row++)
                all += list.NameOf(row) + L" ";
            return all;
        };
        struct {
            int Row;   // selected before, with the next one
            int To, Below;
            TKey Held;
            std::wstring Names;
        } drags[] = {
            {0, 3, 2, 0, L"Find Count Customers Matches Current "},
            {3, 0, 2, 0, L"Matches Current Find Count Customers "},
            {0, 1, 2, 0, L"Matches Current Find Count Customers "},   // where they are
            {0, 4, list.RowHeight() - 2, kCtrl, L"Find Count Customers Matches Current "},
        };
        for (auto& [row, to, below, held, after] : drags) {
            list.Mark({row, row + 1}, row);
            user.Drag(list, place(row, 5), place(to, below), held);
            EXPECT_EQ(names(5), after);
            EXPECT_EQ(list.Marked().size(), 2u);
        }
        list.Press(place(0, 5), 0);
        list.Move(place(1, 4), true);
        EXPECT_EQ(list.CursorAt({}), TMouseCursor::Arrow);   // a hand that slips drags nothing
        list.Move(place(2, 5), true);
        EXPECT_EQ(list.CursorAt({}), TMouseCursor::Move);
        list.Leave();
        form.Close(mrCancel);
    });
}

TEST(List, LeavesSortingToItsOwner) {
    TUser user;
    TForm form(L"Form");
    TListView list(form, {{L"Name", 20}, {L"Line", 8}});
    form.Layout = Column(list);
    list.Rows = std::vector<TListView::TRow>{{L"b", L"1"}, {L"a", L"2"}};
    list.OwnerSorts = true;
    std::vector<int> sorted;
    list.OnColumnClick = [&] { sorted.push_back(list.SortBy); };
    user.Uses(form, [&] {
        for (int i = 0; i < 2; i++)
            user.Click(list, TPoint{10, 5});
        EXPECT_EQ(sorted, (std::vector<int>{1, -1}));
        EXPECT_EQ(list.LabelOf(0), L"b");
        form.Close(mrCancel);
    });
}

TEST(List, ChecksRowsAndDragsColumns) {
    TUser user;
    TForm form(L"Form");
    TListView list(form, {{L"Name", 20}, {L"Type", 10}});
    form.Layout = Column(list);
    TListView::TRow row{L"one", L"int"};
    row.Check = TCheck::Off;
    list.Rows = std::vector<TListView::TRow>(3, row);
    int checks = 0;
    list.OnCheck = [&] { checks++; };
    user.Uses(form, [&] {
        TRect label = list.LabelRect(1);
        user.Click(list, TPoint{label.Left + 5, MiddleOf(label).Y});
        user.Key(form, kDown);
        user.Key(form, kSpace);
        EXPECT_EQ(checks, 2);
        for (int i = 0; i < 3; i++)
            EXPECT_EQ(list.EntryOf(i).Check, i ? TCheck::On : TCheck::Off);

        int edge = list.CellRect(0, 1).Left;
        user.Drag(list, {edge, 5}, {edge - 30, 5});
        EXPECT_NEAR(list.CellRect(0, 1).Left, edge - 30, 2);
        EXPECT_EQ(list.SortBy, 0);
        list.MoveRow(0, 2);
        EXPECT_EQ(list.EntryOf(2).Check, TCheck::Off);
        EXPECT_EQ(list.ItemIndex, 2);
        form.Close(mrCancel);
    });
}

TEST_F(TreeView, ExpandsByKeyWhatIsAroundOrEverything) {
    Uses([&] {
        auto expanded = [&] {
            std::string all;
            for (auto& node : Tree.Root.Nodes)
                all += node.Expanded ? '+' : '-';
            return all;
        };
        struct {
            TKey Key;
            const char* Expanded;
        } steps[] = {{kCtrl | kLeft, "---"},
                     {kShift | kRight, "+++"},
                     {kShift | kLeft, "---"},
                     {kRight, "+--"},
                     {kCtrl | kRight, "+++"}};
        User.Click(Tree, 0);
        for (auto& [key, after] : steps) {
            User.Key(Form, key);
            EXPECT_EQ(expanded(), after) << key;
        }
    });
}

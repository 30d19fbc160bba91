#include "samples/ToolbarsForm.h"
#include "shared/settings/FormStates.h"
#include "support/User.h"
#include "ui/toolbars/ActionGroups.h"
#include "ui/toolbars/CustomizeToolbar.h"
#include "ui/toolbars/DockConfigs.h"
#include "ui/toolbars/Panels.h"
#include <gtest/gtest.h>

class ToolBars : public testing::Test {
protected:
    ToolBars() {
        ToolbarConfigStore() = {};
        FormStateStore() = {};
    }
    ~ToolBars() { ToolbarConfigStore() = {}; }
    void Uses(TToolbarsForm& form, std::function<void()> script) {
        User.Uses(form, [&] {
            script();
            form.Close(mrCancel);
        });
    }
    static std::string Added(const TToolbarsForm& form) {
        std::wstring added;
        for (int row = 0; row < form.Added.RowCount(); row++)
            added += form.Added.LabelOf(row) + L";";
        return Utf8(added);
    }
    TUser User;
};

TEST_F(ToolBars, AreUsedWithKeysLikeAMenu) {
    TToolbarsForm form;
    Uses(form, [&] {
        auto* focused = form.Focused;
        User.Key(form, kCtrl | kF2);
        EXPECT_FALSE(focused->IsFocused());
        EXPECT_EQ(form.Focused, focused);   // commands are still about it
        User.Key(form, kRight);
        User.Key(form, kSpace);
        EXPECT_TRUE(focused->IsFocused());
        User.Key(form, kCtrl | kF2);
        User.Key(form, kEnter);
        EXPECT_EQ(Added(form), "Add Method;Add Class;");
        User.Key(form, kCtrl | kF2);
        User.Key(form, kEscape);
        EXPECT_TRUE(focused->IsFocused());
        EXPECT_EQ(form.ModalResult, mrNone);
    });
}

TEST_F(ToolBars, OpenMenusThatAreMadeOnlyThen) {
    TToolbarsForm form;
    Uses(form, [&] {
        User.Chooses(form.AddMethod);
        User.Click(form.Main, form.History);
        User.Click(form.Main, form.Back);   // beside its arrow
        EXPECT_EQ(Added(form), "Add Method;Back;");
    });
}

TEST_F(ToolBars, ComeBackAsTheUserArrangedThem) {
    {
        TToolbarsForm form;
        TToolbarEditForm edit(form.Main);
        User.Uses(edit, [&] {
            EXPECT_EQ(edit.Available.RowCount(), 2);   // the hidden one, and a separator
            User.Click(edit.Add);
            User.Select(edit.Current, 0);
            User.Click(edit.Remove);
            User.Click(edit.Down);
            User.Click(edit.Down);
            User.Click(edit.Ok);
        });
    }
    TToolbarsForm next;
    next.Main.SetItems(TMenu(next.Main.Items));   // filled anew
    Uses(next, [&] {
        EXPECT_EQ(next.Main.PlaceOf(next.AddClass), TRect{});
        EXPECT_LT(next.Main.PlaceOf(next.Public).Left, next.Main.PlaceOf(next.AddMethod).Left);
        EXPECT_GT(next.Main.PlaceOf(next.Move).Left, next.Main.PlaceOf(next.Wizard).Left);
        next.Main.Register(2);
        EXPECT_EQ(next.Main.GetLayout().front().Name, L"Public");   // what it shows now is the new version's layout
        EXPECT_THROW(ToolbarConfigStore().GetDefaultItems(L"Other"), EError);
    });
}

TEST_F(ToolBars, TakeAsManyRowsAsTheyNeed) {
    TToolbarsForm form;
    Uses(form, [&] {
        int height = form.Wrapped.Bounds->Height;
        form.Bounds = {0, 0, form.Bounds->Width * 2, form.Bounds->Height};
        EXPECT_LT(form.Wrapped.Bounds->Height, height);
        EXPECT_NE(form.Wrapped.PlaceOf(*form.Wrapped.Items.back().Action), TRect{});
    });
}

TEST_F(ToolBars, ShortenAFieldBeforeItIsLost) {
    TForm form(L"");
    TAction before(form, L"Before", 0, {}), after(form, L"After", 0, {});
    TToolBar bar(form, {});
    TSizingPanel field(bar, 300, 300);
    bar.SetItems({before, field, after});
    form.Layout = Column(bar);
    form.Bounds = {0, 0, 600, 30};
    const int width = field.Bounds->Width;
    EXPECT_NE(bar.PlaceOf(after), TRect{});
    form.Bounds = {0, 0, 250, 30};
    EXPECT_TRUE(field.Visible);
    EXPECT_LT(field.Bounds->Width, 250);
    EXPECT_EQ(bar.PlaceOf(after), TRect{});   // it is in the menu
    form.Bounds = {0, 0, 600, 30};
    EXPECT_EQ(field.Bounds->Width, width);
}

TEST_F(ToolBars, AreDraggedToOtherRowsOfTheirDock) {
    TToolbarsForm form;
    Uses(form, [&] {
        auto place = [&](TToolBar& bar) { return *bar.Bounds; };
        auto drag = [&](TToolBar& bar, TPoint to) {
            User.Drag(form.Dock, {place(bar).Left - 3, place(bar).Top + 5}, to);
        };
        int height = form.Dock.Bounds->Height;
        EXPECT_EQ(place(form.Second).Left, 98);
        drag(form.First, {3, height + 5});
        EXPECT_EQ(form.Dock.Bounds->Height, 2 * height);
        EXPECT_EQ(place(form.First).Top, height);
        drag(form.Second, {900, height + 5});
        EXPECT_EQ(form.Dock.Bounds->Height, height);
        EXPECT_EQ(place(form.Second).Left + place(form.Second).Width, form.Dock.Area.Width);   // as far as it can go
    });
}

TEST_F(ToolBars, ShareARowThatIsTooShortForThem) {
    TForm form(L"");
    TAction action(form, L"Do", 0, {}, TPicture::Command);
    TToolDock dock(form);
    TToolBar small(dock, TMenu(2, action)), large(dock, TMenu(12, action)), larger(dock, TMenu(14, action));
    for (auto* bar : {&larger, &small, &large}) {
        bar->Wraps = true;
        dock.Dock(*bar, 0, int(dock.Bars.size()));
    }
    form.Layout = Column(dock);
    form.Bounds = {0, 0, 1000, 300};
    const int needed = small.Bounds->Width;
    EXPECT_EQ(large.Bounds->Width, 6 * needed);
    form.Bounds = {0, 0, 300, 300};
    EXPECT_EQ(small.Bounds->Width, needed);
    EXPECT_EQ(large.Bounds->Width, larger.Bounds->Width);
    EXPECT_GE(large.Bounds->Width, 2 * needed);
    EXPECT_LE(large.Bounds->Left + large.Bounds->Width, dock.Area.Width);
}

TEST_F(ToolBars, ComeBackToTheirPlacesInTheDock) {
    TMemoryStore store;
    {
        TToolbarsForm form;
        form.First.Name = L"First";
        form.Second.Name = L"Second";
        form.Dock.Dock(form.First, 1, 40);
        form.First.Wraps = true;
        TDockConfiguration layout;
        layout.Capture(form.Dock);
        layout.SaveTo(store);
    }
    EXPECT_EQ(store.ReadString(L"First", L"ShrinkMode"), L"tbsmWrap");
    TDockConfiguration layout;
    layout.LoadFrom(store);
    TToolbarsForm next;
    next.First.Name = L"First";
    next.Second.Name = L"Second";
    layout.Apply(next.Dock);
    EXPECT_EQ(next.Dock.Bars[0].Bar, &next.Second);
    EXPECT_EQ(next.Dock.Bars[1].Row, 1);
    EXPECT_EQ(next.Dock.Bars[1].Pos, 40);
    EXPECT_TRUE(next.First.Wraps);
    EXPECT_FALSE(next.Second.Wraps);

    store.EraseSection(L"First");
    store.WriteString(L"Second", L"DockRow", L"-7");
    TToolbarsForm other;
    other.First.Name = L"First";
    other.Second.Name = L"Second";
    layout.LoadFrom(store);
    layout.Apply(other.Dock);
    EXPECT_EQ(other.Dock.Bars[0].Bar, &other.First);
    EXPECT_EQ(other.Dock.Bars[1].Row, 0);
}

TEST_F(ToolBars, HaveAShutterThatHidesWhatIsBesideIt) {
    TToolbarsForm form;
    Uses(form, [&] {
        TPoint button{form.Shutter.Area.Width / 2, 3};
        int height = form.Added.Bounds->Height;
        EXPECT_EQ(form.Shutter.HintAt(button).Text, L"Hide notes");
        User.Click(form.Shutter, button);
        EXPECT_FALSE(form.Notes.Visible);
        EXPECT_EQ(form.Shutter.HintAt(button).Text, L"Show notes");
        User.Drag(form.Shutter, {2, 3}, {2, 30});   // there is nothing to share
        User.Click(form.Shutter, button);
        EXPECT_TRUE(form.Notes.Visible);
        EXPECT_EQ(form.Added.Bounds->Height, height);
        User.Drag(form.NamePanel, {form.NamePanel.Area.Width - 2, 3}, {900, 3});
        EXPECT_EQ(form.NamePanel.Width, 129);
    });
}

TEST(ActionGroups, FollowTheKeysThatAreHeld) {
    TAction a(L"A", {}), b(L"B", {}), c(L"C", {});
    TActionGroup group{&a, &b, &c};
    struct {
        TKey Held;
        const char *Before, *After;   // b is clicked
    } cases[] = {{0, "101", "111"}, {kCtrl, "101", "010"}, {kCtrl, "111", "101"}, {kCtrl | kShift, "010", "111"}};
    auto states = [&] {
        std::string text;
        for (auto* action : group)
            text += action->Checked ? '1' : '0';
        return text;
    };
    for (auto& each : cases) {
        for (size_t i = 0; i < 3; i++)
            group[i]->Checked = each.Before[i] == '1';
        Desktop->HeldKeys = each.Held;
        if (Desktop->Held() != each.Held) continue;   // real windows ask the keyboard
        b.Checked = !b.Checked;
        ClickFilter(group, b);
        EXPECT_EQ(states(), each.After);
    }
    Desktop->HeldKeys = 0;
    a.Checked = b.Checked = true;
    c.Checked = c.Visible = false;
    ShowAllFilters(group);   // all that can be seen are on
    EXPECT_EQ(states(), "000");
    ShowAllFilters(group);
    EXPECT_EQ(states(), "111");
}

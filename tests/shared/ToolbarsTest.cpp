/*
 * Checks toolbar layouts, the texts of commands and the names of themes. A layout is a list of
 * items in which hidden ones come last. The store merges a saved layout with the items that a
 * toolbar registers, and the choice object moves items between a current and an available list.
 * The theme is shared by the whole program, so its test puts the default back.
 */
#include "shared/settings/CommandTexts.h"
#include "shared/settings/Themes.h"
#include "shared/settings/ToolbarLayouts.h"
#include <gtest/gtest.h>

static const TToolbarItem Separator{L"#separator"};

// The test library calls this to show an item when a comparison fails.
static void PrintTo(const TToolbarItem& item, std::ostream* out) {
    *out << Utf8(item.Name) << (item.Visible ? "" : " (hidden)");
}

TEST(ToolbarLayouts, ArrangeTheItemsThatExist) {
    const TToolbarLayout items{{L"A"}, Separator, {L"B"}, {L"C"}};
    // Names match in any case and Gone is dropped. C is missing from the layout, so it is added as
    // visible, ahead of the hidden B.
    EXPECT_EQ(ArrangeToolbar(items, {{L"a"}, Separator, {L"Gone"}, {L"B", false}}),
              (TToolbarLayout{{L"a"}, Separator, {L"C"}, {L"B", false}}));
    // Separators at the ends go, and so do doubled ones. The hidden B does not count as something
    // between two of them.
    EXPECT_EQ(NormalizedLayout({Separator, {L"A"}, Separator, Separator, {L"B", false}, Separator, {L"C"}, Separator}),
              (TToolbarLayout{{L"A"}, Separator, {L"C"}, {L"B", false}}));
}

TEST(ToolbarLayouts, AreStoredUntilANewVersion) {
    const TToolbarLayout items{{L"A"}, {L"B"}, {L"C"}}, chosen{{L"C"}, Separator, {L"A"}, {L"B", false}};
    TMemoryStore settings;
    {
        TToolbarConfigStore store;
        EXPECT_THROW(store.GetDefaultItems(L"Form.Bar"), EError);
        EXPECT_EQ(store.RegisterToolbar(L"Form.Bar", 1, items), items);
        store.SaveToStore(settings, L"Toolbars");
        // The default layout is not written, just one that was set.
        EXPECT_TRUE(settings.ReadSection(L"Toolbars").empty());

        // B is left out here, which means hidden, and the store adds it at the end.
        EXPECT_EQ(store.SetLayout(L"Form.Bar", {{L"C"}, Separator, {L"A"}}), chosen);
        store.SaveToStore(settings, L"Toolbars");
    }
    EXPECT_EQ(settings.ReadString(L"Toolbars", L"Form.Bar"), L"C=1,#separator=1,A=1,B=0");
    EXPECT_EQ(settings.ReadString(L"Toolbars", L"Form.Bar#version"), L"1");

    TToolbarConfigStore store;
    store.LoadFromStore(settings, L"Toolbars");
    EXPECT_EQ(store.RegisterToolbar(L"form.bar", 1, items), chosen);
    EXPECT_EQ(store.GetDefaultItems(L"Form.Bar"), items);
    // A higher version discards the user's layout in favour of the new defaults.
    EXPECT_EQ(store.RegisterToolbar(L"Form.Bar", 2, items), items);
}

TEST(ToolbarLayouts, LetItemsMoveBetweenTwoLists) {
    TToolbarChoice choice({{L"A"}, {L"B", false}, {L"C"}});
    // The hidden B is on offer, followed by a separator that stays there however often it is
    // added.
    EXPECT_EQ(choice.Available(), (TToolbarLayout{{L"B"}, Separator}));
    choice.Add(1, 1);
    // Positions beyond the end are cut to it, so B is added last.
    choice.Add(0, 99);
    EXPECT_EQ(choice.Current(), (TToolbarLayout{{L"A"}, Separator, {L"C"}, {L"B"}}));
    EXPECT_EQ(choice.Available(), (TToolbarLayout{Separator}));
    choice.Move(3, 0);
    choice.Remove(2, 0);
    // A goes ahead of the separator despite the 99, since that one remains last.
    choice.Remove(1, 99);
    EXPECT_EQ(choice.Current(), (TToolbarLayout{{L"B"}, {L"C"}}));
    EXPECT_EQ(choice.Available(), (TToolbarLayout{{L"A"}, Separator}));
}

TEST(CommandTexts, AreFoundByNumber) {
    EXPECT_STREQ(FindCommandText(-2)->Caption, L"Order implementations like interface");
    EXPECT_STREQ(FindCommandText(14)->Hint, L"@Add Delegate|Add a delegate (event type) to the module");
    EXPECT_EQ(FindCommandText(200), nullptr);
}

TEST(Themes, HaveNamesForTheUser) {
    EXPECT_EQ(ThemeDisplayName(L"officexp"), L"Office XP");
    EXPECT_EQ(ThemeInternalName(L"Office xp"), L"OfficeXP");
    EXPECT_EQ(ThemeInternalName(L"Other"), L"Other");

    int changes = 0;
    TSubject<>::TObserver observer(ThemeChange(), [&] { changes++; });
    SetThemeByDisplayName(L"Office XP");
    SetThemeByDisplayName(L"Office XP");
    SetThemeByDisplayName(L"None");
    // Neither the same theme again nor an unknown name changes anything, so the observer is called
    // once.
    EXPECT_EQ(CurrentThemeDisplayName(), L"Office XP");
    EXPECT_EQ(changes, 1);
    SetThemeByDisplayName(DefaultThemeDisplayName());
}

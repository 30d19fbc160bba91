/*
 * Checks how tips are read from name and text lines, and how the current one moves and is saved.
 * Tips made from command hints are added after the loaded ones, so a saved position may lie beyond
 * the tips that exist so far.
 */
#include "shared/settings/Tips.h"
#include <gtest/gtest.h>

TEST(Tips, ReadTextsWithPictures) {
    TTipsStore store;
    EXPECT_GT(store.Tips().size(), 80u);
    for (auto& tip : store.Tips())
        EXPECT_TRUE(!tip.Text.empty() && !tip.Text.starts_with(L'[')) << Utf8(tip.Name);
    store.LoadFromText(
        L"; a comment = none\r\n\r\nA= [IMG=6,IMAGES=model]One\\N\\LTwo \r\nB=[IMG=x]\r\nC=\r\nno tip\r\nD=Plain [x]");
    // A, B and D remain: the comment, the empty C and the line without an equals sign are dropped.
    // B has no text but stays because of its picture tag, whose x is no number and gives -1.
    ASSERT_EQ(store.Tips().size(), 3u);
    EXPECT_EQ(store.Tips()[0].Text, L"One\r\nTwo");
    EXPECT_EQ(store.Tips()[0].ImageIndex, 6);
    EXPECT_TRUE(store.Tips()[0].ModelImage);
    EXPECT_EQ(store.Tips()[1].Text, L"");
    EXPECT_EQ(store.Tips()[1].ImageIndex, -1);
    EXPECT_EQ(store.Tips()[2].Text, L"Plain [x]");
}

TEST(Tips, GoRoundAndComeBackToTheSavedOne) {
    TMemoryStore settings;
    const std::wstring_view twoTips = L"A=One\r\nB=Two";
    TTipsStore store;
    store.LoadFromText(twoTips);
    EXPECT_EQ(store.PrevTip(), 1);
    EXPECT_EQ(store.NextTip(), 0);
    // A hint without a title in the form @Title| adds no tip, so the next one gets index 2.
    store.AddActionTip(L"No title", 1);
    store.AddActionTip(L"@Add Event|Adds an event\\N\\Land more.", 11);
    EXPECT_EQ(store.PrevTip(), 2);
    EXPECT_EQ(store.GetCurrentTip(), L"Feature: Add Event.\r\nAdds an event\r\nand more.");
    store.TipsAtStartup = false;
    SaveProperties(store, settings, L"Tips");
    EXPECT_EQ(settings.ReadSection(L"Tips"), (TLines{L"Current", L"MessageTip", L"SaveCurrent", L"TipsAtStartup"}));

    TTipsStore next;
    next.LoadFromText(twoTips);
    LoadProperties(next, settings, L"Tips");
    EXPECT_FALSE(next.TipsAtStartup);
    // The saved 2 is shown as 1 while there are two tips, but it is remembered and holds again
    // once the third is added.
    EXPECT_EQ(next.Current(), 1);   // the tip of the command is not there yet
    next.AddActionTip(L"@Add Event|Adds an event.", 11);
    EXPECT_EQ(next.Current(), 2);

    next.LoadFromText(L"");
    EXPECT_EQ(next.NextTip(), 0);
    EXPECT_EQ(next.GetCurrentTip(), L"");
    // With no tips, a position that is set becomes -1.
    next.SetCurrent(5);
    EXPECT_EQ(next.Current(), -1);
}

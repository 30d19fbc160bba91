/*
 * Checks how lists of earlier entries grow, how a manager loads and saves them by section, and how
 * typed or pasted text is completed from such entries. The history functions change the caller's
 * list in place. The completion functions return their result instead, with nullopt when there is
 * nothing to add.
 */
#include "shared/settings/InputHistories.h"
#include "shared/text/TextCompletion.h"
#include <gtest/gtest.h>

TEST(InputHistories, KeepTheLatestOnTop) {
    TLines history{L"foo", L"bar", L"baz"};
    // Foo differs from the top entry in case alone, so the list keeps foo. BAZ further down moves
    // to the top in its new spelling.
    AddHistoryEntry(L"Foo", history);
    AddHistoryEntry(L"", history);
    EXPECT_EQ(history, (TLines{L"foo", L"bar", L"baz"}));
    AddHistoryEntry(L"BAZ", history);
    EXPECT_EQ(history, (TLines{L"BAZ", L"foo", L"bar"}));
    AddHistoryNameValue(L"a", L"1", history);
    AddHistoryNameValue(L"A", L"2", history, 2);
    EXPECT_EQ(history, (TLines{L"A=2", L"BAZ"}));

    // A max of -1 keeps 60 lines, 0 keeps 30 and -5 still keeps one. The size is checked after the
    // second call, where the entry is on top already and the list must be cut all the same.
    for (auto [max, kept] : {std::pair(-1, 60u), {0, 30u}, {-5, 1u}, {7, 7u}}) {
        TLines many(100, L"old");
        AddHistoryEntry(L"new", many, max);
        many.assign(100, L"old");
        many[0] = L"new";
        AddHistoryEntry(L"new", many, max);
        EXPECT_EQ(many.size(), kept);
    }
}

TEST(InputHistories, StayDeletedInTheSettings) {
    TMemoryStore store;
    store.WriteStrings(L"Rename", {L"a", L"b"});
    store.WriteStrings(L"Search", TLines(70, L"x"));
    THistoryManager manager;
    manager.LoadFromStore(store);
    EXPECT_EQ(manager.GetHistory(L" rename "), (TLines{L"a", L"b"}));
    EXPECT_EQ(manager.GetHistory(L"Search").size(), 60u);

    manager.DeleteHistory(L"Rename");
    manager.GetHistory(L"New") = {L"n"};
    manager.SaveToStore(store);
    EXPECT_EQ(store.ReadSections(), (TLines{L"New", L"Search"}));
    EXPECT_EQ(store.ReadStrings(L"New"), (TLines{L"n"}));
}

TEST(TextCompletion, AddsTheRestOfAnEntryAtTheEnd) {
    const TLines entries{L"GetItem", L"getItemCount", L"Go"};
    // The typed letters stay as they are: gE gets tItem added, which is selected from 2 to 7 so
    // that the next key replaces it.
    EXPECT_EQ(CompleteTyped({L"g", 1, 1}, 'E', entries), (TEditText{L"gEtItem", 2, 7}));
    EXPECT_EQ(CompleteTyped({L"GetItem", 2, 7}, 'o', entries), std::nullopt);
    EXPECT_EQ(CompleteTyped({L"Getters", 1, 7}, 'o', entries), (TEditText{L"Go", 2, 2}));   // over the selected part
    EXPECT_EQ(CompleteTyped({L"ge", 2, 2}, 't', entries, true), (TEditText{L"getItemCount", 3, 12}));
    // Text would remain behind the typed letter here and in the next case, so nothing is added.
    EXPECT_EQ(CompleteTyped({L"et", 0, 0}, 'G', entries), std::nullopt);
    EXPECT_EQ(CompleteTyped({L"GetI", 0, 2}, 'G', entries), std::nullopt);
    EXPECT_EQ(CompleteTyped({L"G", 1, 1}, 8, {L"G\bx"}), std::nullopt);
}

TEST(TextCompletion, IsTakenWordByWord) {
    EXPECT_EQ(NextWordStart(L"GetItemCount", 0), 3u);
    EXPECT_EQ(NextWordStart(L"GetItemCount", 3), 7u);
    EXPECT_EQ(NextWordStart(L"GetItemCount", 7), 12u);
    EXPECT_EQ(NextWordStart(L"GetItemCount", 12), 12u);
    EXPECT_EQ(FormerWordStart(L"GetItemCount", 12), 7u);
    EXPECT_EQ(FormerWordStart(L"items", 3), 0u);
}

TEST(TextCompletion, PastesLinesAsOne) {
    EXPECT_EQ(JoinPastedLines(L" a  \r\n  b  \r\n  c "), L" a b c ");
    EXPECT_EQ(JoinPastedLines(L" one "), L" one ");
}

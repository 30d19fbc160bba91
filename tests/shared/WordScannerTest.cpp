/*
 * Scans texts with different delimiters and compares both the returned count and the kept words,
 * then joins ranges of them, and checks the free functions that split and join lists.
 */
#include "shared/text/WordScanner.h"
#include <gtest/gtest.h>

TEST(WordScanner, SplitsAtDelimiters) {
    const struct {
        const wchar_t *Text, *Delimiters;
        bool EmptyWords;
        std::vector<std::wstring_view> Words;
    } cases[] = {
        {L"a,b", L",", false, {L"a", L"b"}},
        {L"a,,b", L",", true, {L"a", L"", L"b"}},
        {L",a,", L",", true, {L"", L"a", L""}},
        {L",", L",", true, {L"", L""}},
        {L"", L",", true, {}},
        {L" a\t\r\nb \"x, y\"", L" \t\r\n", false, {L"a", L"b", L"x, y"}},
        {L"\"a\",b", L",", true, {L"a", L"", L"b"}},
        {L"\"\"", L",", false, {}},
        {L"a \"b c", L" ", false, {L"a", L"b c"}},
        {L"a,\"", L",", false, {L"a", L""}},
        {L"a\"b,c", L",", false, {L"a\"b", L"c"}},
        {L"a\x12C"
         L"b",
         L",",
         false,
         {L"a\x12C"
          L"b"}},   // its lower half is a comma
    };
    for (auto& c : cases) {
        TWordScanner scanner{c.Delimiters, '"', c.EmptyWords};
        EXPECT_EQ(scanner.Scan(c.Text), int(c.Words.size())) << Utf8(c.Text);
        EXPECT_EQ(scanner.Words(), c.Words) << Utf8(c.Text);
    }
    TWordScanner scanner;
    scanner.Scan(L"a b \" c \" d");
    // Words count from zero and both ends belong to the range: 1 to 2 gives "b" and " c ", the
    // latter trimmed because of the last argument.
    EXPECT_EQ(scanner.JoinWords(1, 2, L", ", true), L"b, c");
    EXPECT_EQ(scanner.JoinWords(2, 1, L", "), L"");
}

TEST(WordScanner, HelpsLists) {
    // Unlike the scanner, this split keeps a quote as an ordinary character.
    EXPECT_EQ(SplitToStrings(L"1;;\"2", L";"), (TLines{L"1", L"", L"\"2"}));
    EXPECT_EQ(JoinWithDelimiter({L"a", L"b"}, ','), L"a,b");
    // Quotes tell a list of one empty string from an empty list.
    EXPECT_EQ(JoinWithDelimiter({L""}, ','), L"\"\"");
    EXPECT_EQ(JoinWithDelimiter({}, ','), L"");
}

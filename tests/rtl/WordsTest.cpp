#include "rtl/text/Words.h"
#include <gtest/gtest.h>

TEST(Words, FindsTheNearestIdentifier) {
    struct {
        std::wstring_view Line;
        size_t Column, Start;
        std::wstring_view Word;
    } cases[] = {
        {L"  foo  bar", 5, 2, L"foo"},
        {L"  foo  bar", 6, 2, L"foo"},
        {L"  foo", 0, 2, L"foo"},
        {L"Foo.Bar", 5, 4, L"Bar"},
        {L"Foo.Bar", 99, 4, L"Bar"},
        {L"double \xB5s;", 8, 7, L"\xB5s"},
        {L"int n\xBA_\x2160\xFF3F\x3007;", 4, 4, L"n\xBA_\x2160\xFF3F\x3007"},
        {L"  ", 1, 2, L""},
        {L"", 0, 0, L""},
    };
    for (auto& [line, column, start, word] : cases) {
        auto found = WordAt(line, column);
        EXPECT_EQ(found.Word, word) << column;
        EXPECT_EQ(found.Start, start) << column;
    }
}

TEST(Words, PutsTextsOnOneLine) {
    EXPECT_EQ(EncodeLineBreaks(L"a\r\nb\\L"), L"a\\N\\Lb\\\\L");
    EXPECT_EQ(DecodeLineBreaks(L"a\\N\\Lb\\\\L\\x\\"), L"a\r\nb\\Lx\\");
    EXPECT_EQ(EscapeCStyle(std::wstring_view(L"a\r\nb\rc\t\"'\\\0", 11)), L"a\\nb\\nc\\t\\\"\\'\\\\\\0");
}

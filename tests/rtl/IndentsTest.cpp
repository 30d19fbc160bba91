#include "rtl/text/Indents.h"
#include <gtest/gtest.h>

TEST(Indents, ConvertsTabsAndBlanks) {
    EXPECT_EQ(ExpandLeadingTabs(L"\t  \tx\t", 4), L"        x\t");
    EXPECT_EQ(ExpandLeadingTabs(L"  x", 4), L"  x");
    EXPECT_EQ(ConvertIndent(L"          x", 4, true), L"\t\t  x");
    EXPECT_EQ(ConvertIndent(L"    ", 4, true), L"\t");
    EXPECT_EQ(ConvertIndent(L"\tx", 0, true), L"\tx");   // a width of 0 is one of 1
    EXPECT_EQ(IndentColumns(L"\t x", 4), 5);
}

TEST(Indents, MovesLinesTogether) {
    TLines lines{L"\tif a then", L"", L"      b;"};
    EXPECT_EQ(MinIndent(lines, 4), 4);
    RemoveCommonIndent(lines, 4);
    EXPECT_EQ(lines, (TLines{L"if a then", L"", L"  b;"}));
    IndentLines(lines, 2);
    EXPECT_EQ(lines, (TLines{L"  if a then", L"", L"    b;"}));
    OutdentLines(std::span(lines).subspan(2), 3, 4);
    EXPECT_EQ(lines[2], L" b;");
    EXPECT_THROW(IndentLines(lines, -1), EAbort);
    EXPECT_EQ(MinIndent(TLines{L"", L"  "}, 4), 0);
}

/*
 * Checks the line streams, the filters that wrap lines or change their leading blanks, and the
 * dictionary of name and value lines. A filter is put on top of another text and passes its lines
 * on, so the tests look at the list of strings below it. Such a text keeps a current line, which
 * reading and writing both move on.
 */
#include "shared/text/TextStreams.h"
#include "shared/text/Dictionary.h"
#include <gtest/gtest.h>

static TLines Wrapped(std::wstring_view line, int indent, int width, bool plain = false) {
    TLines lines;
    TStringsText out(lines);
    TWrapFilter filter(out, indent, width);
    filter.PlainText = plain;
    filter.WriteLine(line);
    return lines;
}

TEST(WrapFilter, BreaksSourceWhereItMayEnd) {
    // The width of 5 is not taken literally, as the first part has 18 characters. The next line
    // gets the line's own two blanks plus the indent of 2.
    EXPECT_EQ(Wrapped(L"  Foo(Alpha, Beta, Gamma);", 2, 5), (TLines{L"  Foo(Alpha, Beta,", L"    Gamma);"}));
    EXPECT_EQ(Wrapped(L"\tFoo(Alpha, Beta, Gamma);", 0, 20), (TLines{L"\tFoo(Alpha, Beta,", L"\tGamma);"}));
    // A string is not broken at its commas, even if its line then exceeds the width. The escaped
    // quote in the next case does not end the string.
    EXPECT_EQ(Wrapped(L"Call(A, 'one, two, three, four', B);", 0, 20),
              (TLines{L"Call(A,", L"'one, two, three, four', B);"}));
    EXPECT_EQ(Wrapped(L"Call(A, \"one\\\", two, three, four\", B);", 0, 20),
              (TLines{L"Call(A,", L"\"one\\\", two, three, four\", B);"}));
    EXPECT_EQ(Wrapped(L"Call(A); // and what it does", 0, 20), (TLines{L"Call(A);", L"// and what it does"}));
    EXPECT_EQ(Wrapped(L"// one two three four five", 0, 20, true), (TLines{L"// one two three", L"four five"}));
    EXPECT_EQ(Wrapped(L"NoPlaceToBreakThisLineAnywhere", 4, 20), (TLines{L"NoPlaceToBreakThisLineAnywhere"}));
    // An indent of 15 is cut to 10, half the width. Five, no longer fits behind Four, as that
    // would make 21 characters.
    EXPECT_EQ(Wrapped(L"One, Two, Three, Four, Five, Six, Seven", 15, 20),
              (TLines{L"One, Two, Three,", L"          Four,", L"          Five, Six,", L"          Seven"}));
}

TEST(OptimalFillFilter, ChangesLinesBothWays) {
    TLines lines{L"\t  a", L"         b"};
    TStringsText strings(lines);
    // Both filters share one text and its position: reading the first line takes them to the
    // second, which is then overwritten. Its nine blanks become two tabs of 4 and one blank.
    TOptimalFillFilter blanks(strings, 4, false), tabs(strings, 4, true);
    EXPECT_EQ(blanks.ReadLine(), L"      a");
    tabs.WriteLine(lines[1]);
    EXPECT_EQ(lines[1], L"\t\t b");
}

TEST(TextStreams, ReadAndOverwriteLines) {
    // CR, LF and CRLF each end a line, and the last one does not begin a fifth.
    TTextString text(L"a\rb\n\r\nc\r\n");
    TLines lines;
    while (!text.Eof())
        lines.push_back(text.ReadLine());
    EXPECT_EQ(lines, (TLines{L"a", L"b", L"", L"c"}));
    EXPECT_EQ(text.LineNr(), 4);
    EXPECT_THROW(text.ReadLine(), EError);

    TStringsText strings(lines);
    strings.SetLineNr(2);
    strings.WriteLine(L"B");
    // The ! does not survive, because the next WriteLineFmt replaces that line. The 5 comes after
    // the last line and is appended.
    strings.Write(L"!");
    strings.WriteLineFmt(L"%d", 4);
    strings.WriteLine(L"5");
    EXPECT_EQ(lines, (TLines{L"a", L"b", L"B", L"4", L"5"}));
    EXPECT_EQ(strings.Text(), L"a\r\nb\r\nB\r\n4\r\n5\r\n");

    const TLines fixed{L"x"};
    EXPECT_THROW(TStringsText(fixed).WriteLine(L""), EError);
}

TEST(TextStreams, SplitTextWithAndWithoutItsLastEmptyLine) {
    struct {
        const wchar_t* Text;
        // SetText splits at CRLF alone and drops the empty rest, so an empty text gives no lines.
        // WriteTextLines also splits at LF and keeps the rest.
        TLines Set, Written;
    } cases[] = {{L"", {}, {L""}}, {L"a\r\n", {L"a"}, {L"a", L""}}, {L"a\nb", {L"a\nb"}, {L"a", L"b"}}};
    for (auto& c : cases) {
        TLines set, written;
        TStringsText(set).SetText(c.Text);
        TStringsText(written).WriteTextLines(c.Text);
        EXPECT_EQ(set, c.Set);
        EXPECT_EQ(written, c.Written);
    }
}

TEST(Dictionary, KeepsOrderAndFindsTheFirst) {
    TDictionary d;
    d.SetText(L"Name=a=b\r\nno pair\r\nname=second\r\nOn=Ja\r\nSize=12px\r\n");
    EXPECT_EQ(d.Value(L"NAME"), L"a=b");
    // Changes the first of the two entries in place and keeps its spelling, Name.
    d.SetValue(L"name", L"c");
    d.AddIfNotEmpty(L"None", L"");
    d.AddBool(L"Off", false);
    EXPECT_EQ(d.Text(), L"Name=c\r\nname=second\r\nOn=Ja\r\nSize=12px\r\nOff=False\r\n");
    EXPECT_TRUE(d.ValueAsBoolDef(L"On", false));
    EXPECT_FALSE(d.ValueAsBoolDef(L"Off", true));
    EXPECT_TRUE(d.ValueAsBoolDef(L"Missing", true));
    // 12px is not a number as a whole, so the default is returned.
    EXPECT_EQ(d.ValueAsIntDef(L"Size", 7), 7);
    EXPECT_THROW(d.ValueAsInt(L"Missing"), EError);
    d.Remove(L"name");
    EXPECT_EQ(d.Value(L"name"), L"second");
}

/*
 * Runs tables of short source texts through OneLine, CompressText, NormalizeCode and SameCode, in
 * both languages where they differ. Most results are compared as UTF-8.
 */
#include "sourcemodel/tokens/CodeText.h"
#include <gtest/gtest.h>

struct TCase {
    TSourceLanguageKind Language;
    std::wstring Text, Result;
};

TEST(CodeText, JoinsLinesWithoutChangingWhatTheySay) {
    // A line comment would swallow the code joined to it, so it becomes a block comment, and
    // closing marks inside it are split by a blank. Pascal switches to the other bracket style
    // when the text contains a brace. Strings stay untouched, and C# directives and an unclosed
    // quote keep their line breaks.
    const TCase cases[] = {
        {lanPascal, L" a :=\r\n\r\n   b;  c ", L"a := b;  c"},
        {lanPascal, L"a: Integer; // count\n b: T", L"a: Integer; { count } b: T"},
        {lanPascal, L"a // }*) x\nb //$X", L"a (* }* ) x *) b { $X }"},
        {lanPascal, L"a = 'x  // y'\n+ 'z'", L"a = 'x  // y' + 'z'"},
        {lanCSharp, L"int a, // the */ first\nint b", L"int a, /* the * / first */ int b"},
        {lanCSharp, L"a =\n @\"x  \n\n  y\", b", L"a = @\"x  \n\n  y\", b"},
        {lanCSharp, L"int a\n#if X\n, int b\n#endif", L"int a\r\n#if X\r\n, int b\r\n#endif"},
        {lanCSharp, L"'a\nb", L"'a\r\nb"},
    };
    for (auto& c : cases)
        EXPECT_EQ(Utf8(OneLine(c.Text, c.Language)), Utf8(c.Result));
    EXPECT_EQ(CompressText(L"a  \t b c  = 'x  y'", lanPascal), L"a b c = 'x  y'");
}

TEST(CodeText, Normalizes) {
    // Blanks go unless tokens would merge: 'a' 'b' without one would be a single string with a
    // quote in it. Comments and an unclosed string are dropped.
    const TCase cases[] = {
        {lanPascal, L"a  :=  b ;", L"a:=b;"},
        {lanPascal, L"procedure   Foo ( x : Integer )", L"procedure Foo(x:Integer)"},
        {lanPascal, L"x := 'a'  'b'", L"x:='a' 'b'"},
        {lanPascal, L"f(a) 'open", L"f(a)"},
        {lanCSharp, L"a // b\n+ c", L"a+c"},
    };
    for (auto& c : cases)
        EXPECT_EQ(Utf8(NormalizeCode(c.Text, c.Language)), Utf8(c.Result));
}

TEST(CodeText, ComparesTokens) {
    // Pascal ignores case, but not inside strings. Blanks between tokens don't matter, while a
    // comment makes a difference.
    const struct {
        std::wstring A, B;
        bool Pascal, CSharp;
    } cases[] = {
        {L"Integer", L"integer", true, false}, {L"a+b", L"a\n + b", true, true}, {L"a(*x*)", L"a", false, false},
        {L"'x'", L"'X'", false, false},        {L"a b", L"ab", false, false},    {L"a", L"a;", false, false},
    };
    for (auto& c : cases) {
        EXPECT_EQ(SameCode(c.A, c.B, lanPascal), c.Pascal) << Utf8(c.A);
        EXPECT_EQ(SameCode(c.A, c.B, lanCSharp), c.CSharp) << Utf8(c.A);
    }
}

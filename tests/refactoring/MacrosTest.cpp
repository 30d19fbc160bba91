#include "refactoring/templates/Macros.h"
#include <gtest/gtest.h>

static const TDictionary Macros{{L"x", L"1\r\n2\r\n3"},    {L"Empty", L""},
                                {L"Name", L"Foo"},         {L"Nested", L"<!name!>Bar"},
                                {L"Self", L"a\n<!Self!>"}, {L"clipboard", L"<!clipboard!> <!Name!>"}};

TEST(Macros, AreReplacedLineByLine) {
    static const struct {
        std::wstring_view Text, Expanded;
    } cases[] = {
        {L"", L""},
        {L"abc", L"abc\r\n"},
        {L"a <!x!> b", L"a 1\r\n  2\r\n  3 b\r\n"},
        {L"\t<!x!>;", L"\t1\r\n\t2\r\n\t3;\r\n"},
        {L"a\r\r <!empty!> \rb<!Empty!>", L"a\r\n\r\nb\r\n"},
        {L"<! NAME !> <!Name( , )!> <!Name", L"Foo Foo <!Name\r\n"},
        {L"<!<!Name!> <!no such!>", L"<!Foo <!no such!>\r\n"},
        {L"<!nosuch!> <!nosuch(<!Name!>)!>", L"<!nosuch!> <!nosuch(Foo)!>\r\n"},
        {L"<!Nested!>", L"FooBar\r\n"},
        {L"<!clipboard!>", L"<!clipboard!> <!Name!>\r\n"},
    };
    for (auto& c : cases)
        EXPECT_EQ(ExpandMacros(c.Text, Macros), c.Expanded);
    EXPECT_EQ(ExpandMacros(L"<!nosuch('),(', [1, 2])!>a\r<!nosuch!>", Macros, TUnknownMacros::Vanish), L"a\r\n");
}

static std::wstring MacroError(const std::wstring& text, const TDictionary& macros = Macros) {
    try {
        return ExpandMacros(text, macros);
    } catch (const EMacroExpansionError& error) {
        return error.Message();
    }
}

TEST(Macros, TellWhichLineIsWrong) {
    EXPECT_EQ(MacroError(L"<!Name(a, (b, c))!>"),
              L"Error expanding line\r<!Name(a, (b, c))!>\rToo many parameters (2) for macro Name");
    EXPECT_EQ(MacroError(L"<!Name([a)!>"),
              L"Error expanding line\r<!Name([a)!>\rSyntax error in parameter list for macro Name");
    EXPECT_EQ(MacroError(L"<!Self!>"), L"Error expanding line\r<!Self!>\rCyclic references in macro Self");
    EXPECT_EQ(MacroError(L"<!Name(!>" + std::wstring(60, '-')),
              L"Error expanding line\r<!Name(!>" + std::wstring(50, '-') +
                  L"...\rSyntax error in parameter list for macro Name");

    TDictionary chain{{L"m17", L"end"}};
    for (int i = 1; i < 17; i++)
        chain.Add(L"m" + std::to_wstring(i), L"<!m" + std::to_wstring(i + 1) + L"!>");
    EXPECT_EQ(MacroError(L"<!m2!>", chain), L"end\r\n");
    EXPECT_EQ(MacroError(L"<!m1!>", chain), L"Error expanding line\r<!m17!>\rToo many levels (16) in macro m17");
}

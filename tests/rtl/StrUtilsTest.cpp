#include "rtl/text/StrUtils.h"
#include <gtest/gtest.h>

TEST(StrUtils, ReadsPascalConstants) {
    const struct {
        const wchar_t *Text, *Value;
        bool Valid;
    } cases[] = {
        {L"'It''s'#13#10'x' + rest", L"It's\r\nx", true},
        {L"plain 'x'", L"plain 'x'", true},
        {L"'open", L"open", false},
        {L"'a\r\n'", L"a", false},
        {L"#$41#65601'b'", L"AAb", true},
        {L"''", L"", true},
    };
    for (auto& c : cases) {
        std::wstring value;
        EXPECT_EQ(TryUnquotePascalString(c.Text, value), c.Valid) << Utf8(c.Text);
        EXPECT_EQ(value, c.Value);
    }
    EXPECT_THROW(UnquotePascalString(L"'open"), EError);
}

TEST(StrUtils, TakesNamesApart) {
    std::wstring name, value;
    EXPECT_TRUE(SplitNameValue(L"a=b=c", name, value));
    EXPECT_EQ(name + L"|" + value, L"a|b=c");
    EXPECT_FALSE(SplitNameValue(L"a", name, value));
    EXPECT_EQ(name + value, L"");

    const struct {
        const wchar_t *Text, *Base;
        int Number;
    } numbered[] = {{L"Edit12", L"Edit", 12},
                    {L"12", L"", 12},
                    {L"Edit", L"Edit", -1},
                    {L"a99999999999", L"a99999999999", -1}};
    for (auto& c : numbered) {
        auto split = SplitTrailingNumber(c.Text);
        EXPECT_EQ(split.Base, c.Base);
        EXPECT_EQ(split.Number, c.Number);
    }
    EXPECT_TRUE(HasCasedPrefix(L"btn", L"btnOk") && HasCasedPrefix(L"F", L"F1"));
    EXPECT_FALSE(HasCasedPrefix(L"btn", L"btnok") || HasCasedPrefix(L"btn", L"btn") || HasCasedPrefix(L"", L"Ok"));
    EXPECT_EQ(StripLowerCasePrefix(L"btnOk"), L"Ok");
    EXPECT_EQ(ProperCase(L"\xC9T\xC9 ONE"), L"\xE9t\xE9 one");   // the first letter is raised only from a-z
    EXPECT_EQ(ProperCase(L"READONLY"), L"Readonly");
}

TEST(StrUtils, KnowsWordsForYesAndNo) {
    EXPECT_TRUE(TextToBoolDef(L"ja", false) && TextToBoolDef(L"maybe", true) && TextToBool(L"-1"));
    EXPECT_FALSE(TextToBoolDef(L"", false) || TextToBool(L"NEE"));
    try {
        TextToBool(L"maybe");
        FAIL();
    } catch (const EConvertError& e) {
        EXPECT_EQ(e.Message(), L"maybe is not a valid Boolean value");
    }
}

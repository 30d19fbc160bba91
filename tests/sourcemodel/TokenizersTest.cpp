#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "sourcemodel/tokens/PascalTokenizer.h"
#include <gtest/gtest.h>

// "a|+=|'x wS!": the tokens, then their kinds: word, comment, directive, string, Symbol, number, ! for invalid
static std::wstring Tokens(TLWBaseTokenizer&& tokenizer) {
    std::wstring tokens, kinds;
    tokenizer.AllowInvalid = true;
    while (tokenizer.NextToken()) {
        tokens.append(tokens.empty() ? L"" : L"|").append(tokenizer.TokenText());
        kinds += L" wcdsSn !"[tokenizer.TokenKind];
    }
    return tokens + L" " + kinds;
}

template <class T> static void Check(std::initializer_list<std::pair<std::wstring, std::wstring>> cases, bool numbers) {
    for (auto& [text, tokens] : cases) {
        T tokenizer(text);
        tokenizer.SeparateNumbers = numbers;
        EXPECT_EQ(Utf8(Tokens(std::move(tokenizer))), Utf8(tokens));
    }
}

TEST(CSharpTokenizer, SplitsText) {
    Check<TCSharpTokenizer>(
        {
            {L"", L" "},
            {L"a+=b=>c", L"a|+=|b|=|>|c wSwSSw"},
            {L"x<<=2 p->q A<B<C>>", L"x|<<=|2|p|->|q|A|<|B|<|C|>> wSnwSwwSwSwS"},
            {L"A::B", L"A|::|B wSw"},
            {L"@class @ Z\xFCrich a\xD7\x62 \x20AC", L"@class|@|Z\xFCrich|a|\xD7|b|\x20AC wSwwSwS"},
            {L"0x1F 10UL 1.5f 1e10 .5 a.b", L"0x1F|10UL|1.5f|1e10|.5|a|.|b nnnnnwSw"},
            {L"5.ToString()", L"5|.|ToString|(|) nSwSS"},
            {L"1. 1e 1e+ 0xG 1.5L", L"1.|1e|1e+|0x|G|1.5|L !!!!w!w"},
            {LR"("a\"b" '\'' "a\)", LR"("a\"b"|'\''|"a\ ss!)"},
            {L"@\"a\"\"\r\n\r\nb\" c", L"@\"a\"\"\r\n\r\nb\"|c sw"},
            {L"#region Foo\nx // y\n/* a\nb */ z /* c", L"#region Foo|x|// y|/* a\nb */|z|/* c dwccw!"},
        },
        true);
    Check<TCSharpTokenizer>({{L"42 .5", L"4|2|.|5 SSSS"}}, false);
    SetCSharpLanguageMode(clmCSharp1);
    Check<TCSharpTokenizer>({{L"A::B", L"A|:|:|B wSSw"}}, true);
    SetCSharpLanguageMode(clmCSharp4);
}

TEST(CSharpTokenizer, KnowsTheTypeOfNumbers) {
    const std::pair<std::wstring, TCSharpNumberType> cases[] = {
        {L"1", ntInt},
        {L"0x1F", ntInt},
        {L"0xFFL", ntLong},
        {L"1u", ntUInt},
        {L"10UL", ntULong},
        {L"1lu", ntULong},
        {L"1.5", ntDouble},
        {L"1e3", ntDouble},
        {L"1d", ntDouble},
        {L"2.5f", ntFloat},
        {L"2m", ntDecimal},
        {L"", ntNone},
        {L"2147483647", ntInt},
        {L"0x80000000", ntUInt},
        {L"4294967296", ntLong},
        {L"4294967296u", ntULong},
        {L"0x8000000000000000", ntULong},
    };
    for (auto& [number, type] : cases)
        EXPECT_EQ(CSharpNumberType(number), type) << Utf8(number);
}

TEST(PascalTokenizer, SplitsText) {
    Check<TPascalTokenizer>(
        {
            {L"x:=y a<>b p^.q \"", L"x|:=|y|a|<>|b|p|^|.|q|\" wSwwSwwSSwS"},
            {L"1..10 1.5e-3 $FF 1E+5", L"1|..|10|1.5e-3|$FF|1E|+|5 wSwwwwSw"},
            {L"'it''s'#13#$A'b' 'abc", L"'it''s'#13#$A'b'|'abc s!"},
            {L"{$IFDEF X}{ a } }(* a { b } *)(*$X*)", L"{$IFDEF X}|{ a }|}|(* a { b } *)|(*$X*) dcScd"},
            {L"&end & x // y\n{", L"&end|&|x|// y|{ wSwc!"},
        },
        false);
}

TEST(PlainTextTokenizer, KnowsOnlyWords) {
    Check<TPlainTextTokenizer>({{L"don't 2nd {x.y", L"don|'|t|2nd|{|x|.|y wSwwSwSw"}}, false);
    Check<TPlainTextTokenizer>({{L"1.5 .5 2nd 3.", L"1.5|.5|2|nd|3. nnnw!"}}, true);
}

TEST(Tokenizer, KnowsWhereItIs) {
    std::wstring text = L"a {\r\n} b\r\n\t\r  c";
    const struct {
        std::wstring Text;
        int Line, Column;
        bool FirstOnLine;
    } cases[] = {
        {L"a", 1, 1, true},
        {L"{\r\n}", 1, 3, false},
        {L"b", 2, 3, false},
        {L"c", 4, 3, true},
    };
    TPascalTokenizer tokenizer(text);
    for (auto& c : cases) {
        tokenizer.NextToken();
        EXPECT_EQ(tokenizer.TokenText(), c.Text);
        EXPECT_EQ(tokenizer.GetLineNr(), c.Line);
        EXPECT_EQ(tokenizer.GetTokenPos(), c.Column);
        EXPECT_EQ(tokenizer.Start.FirstOnLine(), c.FirstOnLine);
    }
    EXPECT_EQ(tokenizer.CurrentLine(), L"  c");
}

TEST(Tokenizer, GoesToLines) {
    std::wstring text = L"a b\n\n  c\n d e";
    TCSharpTokenizer tokenizer(text);
    const struct {
        int Line, Column;
        std::wstring Text;
    } cases[] = {{4, 3, L"e"}, {1, 2, L"b"}, {1, 9, L"c"}, {2, 5, L"c"}, {0, 1, L"a"}, {4, 1, L"d"}};
    for (auto& c : cases) {
        tokenizer.GotoLine(c.Line, c.Column);
        tokenizer.NextToken();
        EXPECT_EQ(tokenizer.TokenText(), c.Text);
    }
    EXPECT_THROW(tokenizer.GotoLine(5), ENoMoreTokens);
    EXPECT_THROW(tokenizer.GotoLine(-1), EError);
}

TEST(Tokenizer, SkipsKindsButNeverInvalidTokens) {
    std::wstring text = L"/* a */ // b\nc 'd";
    TCSharpTokenizer tokenizer(text);
    tokenizer.SkipKinds = {tkComment, tkInvalid, tkEnd};
    EXPECT_TRUE(tokenizer.NextIsIdent());
    EXPECT_THROW(tokenizer.NextToken(), ETokenError);
    tokenizer.RaiseAtEnd = true;
    EXPECT_THROW(tokenizer.NextToken(), ENoMoreTokens);
}

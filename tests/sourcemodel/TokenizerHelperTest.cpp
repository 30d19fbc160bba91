#include "sourcemodel/tokens/TokenizerHelper.h"
#include "sourcemodel/tokens/GenericParams.h"
#include <gtest/gtest.h>

template <class T> struct TOver {
    std::wstring Text;
    T Tokens{Text};
    TOver(std::wstring text) : Text(std::move(text)) { Tokens.NextToken(); }
};

TEST(CSharpNames, AreReadWithTheirTypeArguments) {
    const struct {
        std::wstring Text, Type, Next;
    } cases[] = {
        {L"int x", L"int", L"x"},
        {L"global::A.B<C>.D d", L"global::A.B<C>.D", L"d"},
        {L"Dictionary<string, List<int>> d", L"Dictionary<string, List<int>>", L"d"},
        {L"Map < K,\n V [ ] > [,] []m", L"Map<K, V[]>[,][]", L"m"},
        {L"List<int>=", L"List<int>", L"="},
        {L"int?[] a", L"int?[]", L"a"},
        {L"byte**p", L"byte**", L"p"},
    };
    for (auto& c : cases) {
        TOver<TCSharpTokenizerHelper> names(c.Text);
        EXPECT_EQ(Utf8(names.Tokens.ReadType()), Utf8(c.Type));
        EXPECT_EQ(Utf8(names.Tokens.TokenText()), Utf8(c.Next));
    }
    for (auto text : {L"A.", L"A.<", L"A<B;", L"A<B", L"A[{"}) {
        TOver<TCSharpTokenizerHelper> names(text);
        EXPECT_THROW(names.Tokens.ReadType(), EAbort) << Utf8(text);
    }
}

TEST(CSharpNames, MembersHaveQualifiers) {
    std::wstring text = L"IList<T>.Add<U>( Run(", qualifier;
    TCSharpTokenizerHelper names(text);
    EXPECT_EQ(names.ReadMemberName(qualifier), L"Add<U>");
    EXPECT_EQ(qualifier, L"IList<T>");
    EXPECT_EQ(names.ReadMemberName(qualifier), L"Run");
    EXPECT_EQ(qualifier, L"");
}

TEST(CSharpNames, TypeParametersAreCounted) {
    TOver<TCSharpTokenizerHelper> names(L"<[A(1)] T, in U>=");
    auto params = names.Tokens.ReadGenericParams();
    EXPECT_EQ(params.Text, L"<T,in U>");
    EXPECT_EQ(params.Count, 2);
    EXPECT_TRUE(params.HasAttributes);
    EXPECT_TRUE(names.Tokens.Is('>'));
}

template <class T> static std::pair<int, std::wstring> Inside(std::wstring text, wchar_t open, wchar_t close) {
    TOver<T> list(std::move(text));
    int count = list.Tokens.SkipBalanced(open, close);
    EXPECT_TRUE(list.Tokens.Is(close));
    return {count, list.Tokens.TextInside()};
}

TEST(Lists, AreReadToTheirClosingBracket) {
    EXPECT_EQ((Inside<TCSharpTokenizerHelper>(L"(a, b(c, d), e)", '(', ')')),
              std::pair(3, std::wstring(L"a, b(c, d), e")));
    EXPECT_EQ((Inside<TCSharpTokenizerHelper>(L"<A, B<C>>", '<', '>')), std::pair(2, std::wstring(L"A, B<C>")));
    EXPECT_EQ((Inside<TPascalTokenizerHelper>(L"(a, [x, y] b;\n c)", '(', ')')),
              std::pair(2, std::wstring(L"a, [x, y] b; c")));
    EXPECT_EQ((Inside<TPascalTokenizerHelper>(L"()", '(', ')')), std::pair(1, std::wstring()));
}

TEST(GenericParams, AreReadFromTheirText) {
    TGenericParamList list;
    list.Parse(L"<[Attr] T, V; U: class, IComparable<U>>");
    ASSERT_EQ(list.size(), 3u);
    EXPECT_EQ(list[0].Attributes, L"[Attr]");
    EXPECT_EQ(list[1].Attributes, L"");
    EXPECT_EQ(list[0].Constraints, L"");
    EXPECT_EQ(list[2].Constraints, L"class, IComparable<U>");
    EXPECT_EQ(list.GetText(), L"<T, V, U>");
    list.Parse(L" ");
    EXPECT_EQ(list.GetText(), L"");
    for (auto text : {L"T", L"<T", L"<T:>", L"<T'x>"})
        EXPECT_THROW(list.Parse(text), EGenericParamListError) << Utf8(text);
}

TEST(GenericParams, QualifiersHaveTwoForms) {
    std::vector<TQualifierPart> parts{{L"TA"}, {L"TB", L"<X, Y, Z>", 3}};
    EXPECT_EQ(JoinQualifier(parts), L"TA.TB<X, Y, Z>");
    EXPECT_EQ(JoinArityQualifier(parts), L"TA.TB<,,>");
}

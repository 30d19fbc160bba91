#include "sourcemodel/services/ParamLists.h"
#include "rtl/system/Services.h"
#include "sourcemodel/tokens/LanguageMode.h"
#include <gtest/gtest.h>

TEST(ParamLists, ReadAndWriteDeclarations) {
    const struct {
        TSourceLanguageKind Language;
        const wchar_t *Text, *Declaration, *Arguments, *Types, *Signature;
    } cases[] = {
        {lanPascal, L"", L"", L"", L"", L"+"},
        {lanPascal, L"var a, b: Integer; const s: String := 'x'; c", L"var a, b: Integer; const s: String := 'x'; c",
         L"a, b, s, c", L"Integer, Integer, String, ", L"+I+I+S+U&"},
        {lanPascal, L"a:Integer=5;b:Integer", L"a: Integer = 5; b: Integer", L"a, b", L"Integer, Integer", L"+I+I"},
        {lanPascal, L"params args: array of Object; out: TFoo", L"params args: array of Object; out: TFoo",
         L"args, out", L"array of Object, TFoo", L"+Uarray of Object+UTFoo"},
        {lanPascal, L"a: integer; b: Integer; c: array[0..(2)] of set of (x, y)",
         L"a, b: integer; c: array[0..(2)] of set of (x, y)", L"a, b, c",
         L"integer, Integer, array[0..(2)] of set of (x, y)", L"+I+I+Uarray[0..(2)]of set of(x,y)"},
        {lanCSharp, L"ref int x, out List<string> y, params string[] rest",
         L"ref int x, out List<string> y, params string[] rest", L"ref x, out y, rest", L"int, List<string>, string[]",
         L"+ref:I+out:UList<string>+Ustring[]"},
        {lanCSharp, L"this Map<K,V> m, object o=default(Dictionary<int,string>), int? n = null",
         L"this Map<K,V> m, object o = default(Dictionary<int,string>), int? n = null", L"m, o, n",
         L"Map<K,V>, object, int?", L"+this:UMap<K,V>+Uobject+Uint?"},
    };
    for (auto& c : cases) {
        TParamList list(c.Text, c.Language);
        EXPECT_EQ(list.GetDeclaration(), c.Declaration);
        EXPECT_EQ(list.GetArgumentList(), c.Arguments);
        EXPECT_EQ(list.GetTypeList(), c.Types);
        EXPECT_EQ(list.Signature(), c.Signature);
        EXPECT_FALSE(list.HasAttributes || list.HasComments);
    }
}

TEST(ParamLists, RefuseWhatTheyWouldLose) {
    for (auto [text, language] : {std::pair(L"[Attr(1)] a: Integer", lanPascal),
                                  {L"const [A] a: Integer", lanPascal},
                                  {L"[In, Out] int a", lanCSharp},
                                  {L"a {first}: Integer", lanPascal},
                                  {L"int a /* first */", lanCSharp}}) {
        TParamList list(text, language);
        EXPECT_EQ(list.Items.at(0).Name, L"a");
        EXPECT_THROW(list.CheckNoAttributes(), EParamListError);
    }
    for (auto [text, language] : {std::pair(L"a b: Integer", lanPascal),
                                  {L"a: Integer;;)", lanPascal},
                                  {L": Integer", lanPascal},
                                  {L"int", lanCSharp},
                                  {L"int a int b", lanCSharp},
                                  {L"int a,", lanCSharp},
                                  {L"ref ref int a", lanCSharp}})
        EXPECT_THROW(TParamList(text, language), EParamListError) << Utf8(text);
    EXPECT_EQ(ArgumentListOf(L"a b", lanPascal), L"a b");
    EXPECT_EQ(ParamSignature(L"a b", lanPascal), L"+a b");
}

TEST(ParamLists, HaveDefaultsFromCSharp4On) {
    SetCSharpLanguageMode(clmCSharp3);
    EXPECT_EQ(TParamList(L"int a = 5", lanCSharp).GetDeclaration(), L"int a");
    SetCSharpLanguageMode(clmCSharp4);
    EXPECT_EQ(TParamList(L"int a = 5", lanCSharp).GetDeclaration(), L"int a = 5");
    EXPECT_EQ(ParamSignatureWithDefaults(L"int a = 5, int b", lanCSharp), L"+I=5+I");
    EXPECT_EQ(TParamList(L"int a, int b = 5", lanCSharp).FirstDefaultIndex(), 1);
    TParam param;
    EXPECT_THROW(TParamList(lanPascal).SetDefaultValue(param, L"'x"), EParamListError);
}

TEST(ParamLists, TellTheUserWhatIsWrong) {
    struct : TPrompts {
        TAnswer Answer = TAnswer::Yes;
        TAnswer Ask(const TQuestion&) override { return Answer; }
    } user;
    std::wstring text = L"a: Integer; ";
    CheckParamListText(text, lanPascal);
    EXPECT_EQ(text, L"a: Integer");
    text = L"a b";
    EXPECT_THROW(CheckParamListText(text, lanPascal), EZERavuvException);
    EXPECT_THROW(CheckParamListText(text = L"int", lanCSharp), EZERavuvException);
    user.Answer = TAnswer::Cancel;
    EXPECT_THROW(CheckParamListText(text = L"a;", lanPascal), EAbort);
    EXPECT_TRUE(SameParamLists(L"a,b:Integer", L"a, b: integer", lanPascal));
    EXPECT_FALSE(SameParamLists(L"", L"a", lanPascal));
}

/*
 * Explores a short C# text, takes one item from the tree and asks for the ranges of its parts:
 * declaration, modifiers, name, head and initializer. The ranges are then cut out of the same text
 * and compared as strings. Extraction needs the very text that was explored, since the item holds
 * positions in it, and it answers false where the parts cannot be told apart.
 */
#include "sourcemodel/parsers/CSharpEditInfo.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <gtest/gtest.h>

static std::wstring Part(const std::wstring& text, const std::optional<TTextRange>& range) {
    if (!range) return L"-";
    EXPECT_EQ(range->Start.Line, 0);
    return text.substr(range->Start.Column, range->End.Column - range->Start.Column);
}

TEST(CSharpEditInfo, FindsThePartsOfADeclaration) {
    // The declaration leaves out bodies and accessors, and for "A = 1 , B" it stops before the
    // blank and the comma. The head of a method ends before its parameters, that of a delegate
    // behind them. The word "partial" does not count among the modifiers. Only the constructor has
    // an initializer, as ": base(x)" is one and "= 1" of a field is not.
    const struct {
        std::wstring Before, Text, Declaration, Modifiers, Name, Head, Initializer;
    } cases[] = {
        {L"", L"using A = B.C<D>; ", L"using A = B.C<D>;", L"-", L"-", L"-", L"-"},
        {L"", L"namespace A.B { }", L"namespace A.B", L"-", L"A.B", L"-", L"-"},
        {L"", L"public static partial class C<T> : B, I where T : new() { }",
         L"public static partial class C<T> : B, I", L"public static", L"C<T>", L"-", L"-"},
        {L"", L"internal delegate int D<T>(int i) where T : new();",
         L"internal delegate int D<T>(int i) where T : new();", L"internal", L"D<T>",
         L"internal delegate int D<T>(int i)", L"-"},
        {L"", L"enum E : byte { A }", L"enum E : byte", L"-", L"E", L"-", L"-"},
        {L"enum E { ", L"A = 1 , B }", L"A = 1", L"-", L"A", L"-", L"-"},
        {L"class C { ", L"const int a = 1; }", L"const int a = 1;", L"-", L"a", L"-", L"-"},
        {L"class C { ", L"static readonly int[] /* x */ a = { 1 }; }", L"static readonly int[] /* x */ a = { 1 };",
         L"static readonly", L"a", L"-", L"-"},
        {L"class C { ", L"public event E A = delegate { }; }", L"public event E A = delegate { };", L"public", L"A",
         L"-", L"-"},
        {L"class C { ", L"event E A { add { } remove { } } }", L"event E A", L"-", L"A", L"-", L"-"},
        {L"class C { ", L"T I<T>.this[int i] { get { } } }", L"T I<T>.this[int i]", L"-", L"I<T>.this", L"-", L"-"},
        {L"class C { ", L"public static int Max<T>(T a, T b) where T: I { } }", L"public static int Max<T>(T a, T b)",
         L"public static", L"Max<T>", L"public static int Max<T>", L"-"},
        {L"class C { ", L"public C(int x) : base(x) { } }", L"public C(int x)", L"public", L"C", L"public C",
         L": base(x)"},
        {L"class C { ", L"~C() { } }", L"~C()", L"-", L"C", L"~C", L"-"},
        {L"class C { ", L"static implicit operator int(C c) { } }", L"static implicit operator int(C c)", L"static",
         L"int", L"static implicit operator int", L"-"},
        {L"class C { ", L"partial void M(); }", L"partial void M()", L"-", L"M", L"partial void M", L"-"},
    };
    for (auto& c : cases) {
        // Ranges refer to the joined text, so Part gets this one and not c.Text.
        std::wstring text = c.Before + c.Text;
        auto explorer = NewExplorer(lanCSharp);
        explorer->Explore(text);
        TCodeItem* item = explorer->ModuleItem->GetFirstChild();
        // Before opens a type, which makes that type the first child and the item under test the
        // first one within it.
        if (!c.Before.empty()) item = item->GetFirstChild();
        TCSharpEditInfo info;
        ASSERT_TRUE(ExtractCSharpEditInfo(info, *item, text)) << Utf8(text);
        EXPECT_EQ(Utf8(Part(text, info.Declaration)), Utf8(c.Declaration));
        EXPECT_EQ(Utf8(Part(text, info.Modifiers)), Utf8(c.Modifiers));
        EXPECT_EQ(Utf8(Part(text, info.Name)), Utf8(c.Name));
        EXPECT_EQ(Utf8(Part(text, info.Head)), Utf8(c.Head));
        EXPECT_EQ(Utf8(Part(text, info.Initializer)), Utf8(c.Initializer));
    }
}

TEST(CSharpEditInfo, RefusesWhatItCannotBeSureOf) {
    // Two fields share one declaration, an extern alias has no parts to offer, and a list of
    // ancestors depends on a condition.
    for (std::wstring text : {L"int a, b;", L"extern alias X;", L"class C :\n#if X\nB\n#endif\n{ }"}) {
        auto explorer = NewExplorer(lanCSharp);
        explorer->Explore(text);
        std::vector<TCodeItem*> items;
        explorer->ModuleItem->CollectItems(items, {ckField, ckUses, ckClass}, true);
        TCSharpEditInfo info;
        // The last item is b in the first text and the class in the third; back() relies on at
        // least one item being found.
        EXPECT_FALSE(ExtractCSharpEditInfo(info, *items.back(), text)) << Utf8(text);
    }
    auto explorer = NewExplorer(lanCSharp);
    explorer->Explore(L"class C { }");
    TCSharpEditInfo info;
    // The blank in front shifts everything by one column, so the item's positions no longer fit
    // the text, and that has to be noticed.
    EXPECT_FALSE(ExtractCSharpEditInfo(info, *explorer->ModuleItem->GetFirstChild(), L" class C { }"));
}

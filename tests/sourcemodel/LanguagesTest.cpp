/*
 * Checks the rules of the two languages: which names are valid and how they are split, which
 * visibility replaces one that is not allowed, how type kinds are found, and how modifiers are
 * ordered, cleaned up and limited by the member that gets them. Chrome() and CSharp() are shared
 * objects, so a test that needs another C# mode holds a TMode, which puts the former mode back at
 * the end of its scope. The order of modifiers is not restored that way.
 */
#include "sourcemodel/model/CodeItems.h"
#include <gtest/gtest.h>

// Sets the language mode for a while.
struct TMode {
    // Initialized before the constructor's body runs, so it holds the mode from before the change.
    TCSharpLanguageMode Before = CSharpLanguageMode();
    TMode(TCSharpLanguageMode mode) { CSharp().SetLanguageMode(mode); }
    ~TMode() { CSharp().SetLanguageMode(Before); }
};

TEST(Languages, KnowIdentifiers) {
    // An ampersand makes a reserved word usable in Pascal, an at sign does so in C#. Pascal
    // ignores case, so Begin is refused there, whereas C# refuses class but accepts Class.
    const struct {
        const wchar_t* Text;
        bool Pascal, CSharp;
    } cases[] = {{L"&begin", true, false}, {L"begin", false, true},  {L"Begin", false, true},
                 {L"@class", false, true}, {L"class", false, false}, {L"Class", false, true},
                 {L"1abc", false, false},  {L"_x1", true, true},     {L"", false, false},
                 {L"a b", false, false},   {L"var", false, true},    {L"\u0416\u00e9", true, true}};
    for (auto& c : cases) {
        EXPECT_EQ(Chrome().Validator().IsValidIdentifier(c.Text), c.Pascal) << Utf8(c.Text);
        EXPECT_EQ(CSharp().Validator().IsValidIdentifier(c.Text), c.CSharp) << Utf8(c.Text);
    }
    EXPECT_TRUE(Chrome().IsReservedWord(L"LOCKING"));
    EXPECT_FALSE(Chrome().Validator().IsValidDottedName(L"A..B"));
}

TEST(Languages, SplitNames) {
    for (const TSourceLanguage* language :
         {static_cast<TSourceLanguage*>(&Chrome()), static_cast<TSourceLanguage*>(&CSharp())}) {
        auto& names = language->Validator();
        // Only commas at the outer level separate parameters: K and List<V> make two.
        auto generic = names.SplitGenericName(L"NS.Map<K, List<V>>");
        EXPECT_EQ(generic.Name, L"NS.Map");
        EXPECT_EQ(generic.GenericPart, L"<K, List<V>>");
        EXPECT_EQ(generic.ParamCount, 2);

        // Dots inside the angle brackets don't split the name; the last one outside them does. A
        // name without a dot yields no split at all.
        auto qualified = names.SplitQualifiedName(L"System.IList<A.B>.Add");
        EXPECT_EQ(qualified.Name, L"Add");
        EXPECT_EQ(qualified.Qualifier, L"System.IList<A.B>");
        EXPECT_FALSE(names.SplitQualifiedName(L"List"));
        EXPECT_EQ(names.UnqualifiedName(L"List"), L"List");

        TLines list;
        EXPECT_TRUE(names.SplitNameList(L"IFoo, IMap<K, V>", list));
        EXPECT_EQ(list, (TLines{L"IFoo", L"IMap<K, V>"}));
    }
    TLines list;
    // The semicolon makes the whole list invalid, and then not even the good names before it are
    // returned.
    EXPECT_FALSE(CSharp().Validator().SplitNameList(L"A, B;", list));
    EXPECT_TRUE(list.empty());
    EXPECT_EQ(CSharp().Validator().UnqualifiedArityName(L"NS.Dictionary<K, V>"), L"Dictionary<,>");
}

TEST(Languages, CSharpNamesDependOnTheMode) {
    auto& names = CSharp().Validator();
    // A method may be named after the interface it implements, type arguments included. A property
    // takes no type parameters of its own, and a declared type takes no namespace.
    EXPECT_TRUE(names.IsValidName(ckMethod, L"IComparer<T>.Compare"));
    EXPECT_FALSE(names.IsValidName(ckProperty, L"Item<T>"));
    EXPECT_TRUE(names.IsValidTypeName(ckClass, L"Dictionary<TKey, TValue>"));
    EXPECT_FALSE(names.IsValidTypeName(ckClass, L"NS.Foo"));
    EXPECT_TRUE(names.IsValidQualifiedName(L"List<int>"));
    // Void is no type argument, and an unclosed quote must give false rather than fail.
    EXPECT_FALSE(names.IsValidQualifiedName(L"List<void>"));
    EXPECT_FALSE(names.IsValidQualifiedName(L"List<'"));

    int told = 0;
    // Declared before the mode, so it is still listening when the mode is put back, and told,
    // declared earlier still, is alive for that last call.
    TSourceLanguage::TObserver observer(CSharp(), [&] { told++; });
    TMode mode(clmCSharp1);
    // Setting the same mode again must not notify, so the count stays 1. This relies on another
    // mode having been active before the test.
    CSharp().SetLanguageMode(clmCSharp1);
    EXPECT_EQ(told, 1);
    // Generics came with C# 2, so the type name accepted above is refused in this mode.
    EXPECT_FALSE(CSharp().Validator().IsValidTypeName(ckClass, L"Dictionary<TKey, TValue>"));
    EXPECT_TRUE(CSharp().Validator().IsValidName(ckMethod, L"IFoo.Bar"));
}

TEST(Languages, FindTheNearestVisibility) {
    // If the wanted visibility is not allowed, another one is chosen, and the languages can
    // differ: with only strict private and private allowed, public becomes private in Pascal but
    // the default in C#.
    const struct {
        TVisibility Wanted;
        TVisibilities Allowed;
        TVisibility Pascal, CSharp;
    } cases[] = {
        {scProtected, {scStrictPrivate, scPublic}, scStrictPrivate, scStrictPrivate},
        {scProtected, {scStrictProtected, scPrivate}, scStrictProtected, scPrivate},
        {scPublished, scPublic, scPublic, scPublic},
        {scPublic, scDefault, scDefault, scDefault},
        {scPublic, {scStrictPrivate, scPrivate}, scPrivate, scDefault},
    };
    for (auto& c : cases) {
        EXPECT_EQ(Chrome().ValidVisibility(c.Wanted, c.Allowed), c.Pascal);
        EXPECT_EQ(CSharp().ValidVisibility(c.Wanted, c.Allowed), c.CSharp);
    }
}

TEST(Languages, ClassifyTypes) {
    EXPECT_EQ(CSharp().ClassifierOfText(L"struct").ClassKind, clRecord);
    EXPECT_EQ(CSharp().ClassifierOfText(L"Enum").ClassKind, clUndefined);
    EXPECT_EQ(Chrome().ClassifierOfText(L"Enum").ItemKind, ckEnum);
    EXPECT_EQ(Chrome().ClassifierOfItemKind(ckRecordHelper).KindText, L"record helper");
    EXPECT_FALSE(CSharpClassifier(clRecord).Visibilities.Has(scStrictProtected));
    EXPECT_TRUE(CSharpClassifier(clInterface).IsDefaultAncestor(L"System.Object"));
    // The name of the default ancestor is compared with case, even for Pascal.
    EXPECT_FALSE(ChromeClassifier(clClass).IsDefaultAncestor(L"System.object"));
}

TEST(Languages, OrderModifiers) {
    auto order = CSharp().GetModifiersOrder();
    // Async belongs to C# 5, so this holds only while an earlier mode is active.
    EXPECT_EQ(order.find(L"async"), order.npos);
    TMode mode(clmCSharp5);
    // Commas, semicolons and blanks all separate. The unknown word and the second public are
    // dropped, and modifiers that were not named are added, async in front and the others behind.
    CSharp().SetModifiersOrder(L"public, static;private nonsense public");
    EXPECT_EQ(CSharp().GetModifiersOrder(),
              L"async public static private internal protected virtual abstract override sealed new "
              L"extern readonly volatile unsafe");
    CSharp().SetModifiersOrder(L"internal protected private public async");
    // The text ends with a blank, so that a type or name can follow directly.
    EXPECT_EQ(CSharp().ModifiersToText({mdStatic, mdPublic, mdAsync}), L"public async static ");
}

TEST(Modifiers, MakeSense) {
    using M = TModifiers;
    // Where modifiers exclude each other, one of them gives way: private drops virtual, abstract
    // drops extern, override drops new.
    const struct {
        M From, To;
    } cases[] = {{{mdPrivate, mdVirtual}, mdPrivate},
                 {{mdPublic, mdAbstract, mdExtern}, {mdPublic, mdAbstract}},
                 {{mdNew, mdOverride}, mdOverride},
                 {{mdPrivate, mdStatic, mdReadOnly}, {mdPrivate, mdStatic}}};
    for (auto c : cases) {
        NormalizeModifiers(c.From);
        EXPECT_TRUE(c.From == c.To);
    }
    // Going from a visibility to modifiers and back must lose nothing.
    for (int v = scDefault; v <= scPublic; v++)
        EXPECT_EQ(ModifiersToVisibility(VisibilityToModifiers(TVisibility(v))), v);
    EXPECT_EQ(ModifiersToVisibility({mdPublic, mdPrivate}), scPublic);
}

TEST(Modifiers, AreLimitedByTheMember) {
    TMode mode(clmCSharp5);
    // The modifiers are passed by value because the filter changes them in place.
    auto filtered = [](const TCodeItem& item, TModifiers modifiers) {
        item.FilterModifiers(modifiers);
        return Utf8(CSharp().ModifiersToText(modifiers));
    };
    // The expected texts depend on the order, which another test may have changed.
    CSharp().SetModifiersOrder(L"internal protected private public async");
    TMethodItem method;
    method.MethodKind = mkConstructor;
    // A static constructor has no access modifier in C#. An operator must be public and static, so
    // it becomes both whatever was asked for.
    EXPECT_EQ(filtered(method, {mdStatic, mdPublic, mdPrivate}), "static ");
    method.MethodKind = mkOperator;
    EXPECT_EQ(filtered(method, mdPrivate), "public static ");
    method.MethodKind = mkMethod;
    method.SetDirective(pdPartial, true);
    EXPECT_EQ(filtered(method, {mdPublic, mdAsync}), "async ");

    TPropertyItem property;
    property.SetLanguage(&CSharp());
    property.SetDataName(L"int");
    property.Name = L"Size";
    EXPECT_EQ(filtered(property, {mdPublic, mdAbstract, mdVirtual}), "public abstract ");
    property.SetModifiers({mdPublic, mdAbstract, mdVirtual});
    EXPECT_EQ(property.GetDeclaration(), L"public abstract int Size");

    TClassItem type;
    // Sealed wins over abstract here.
    type.SetModifiers({mdAbstract, mdSealed});
    EXPECT_TRUE(type.Directives == TClassDirectives(cldSealed));
    TEnumItem flags;
    flags.Directives = {eoFlags};
    // The modifiers replace the directives from before: new becomes eoReintroduce and eoFlags is
    // gone.
    flags.SetModifiers(mdNew);
    EXPECT_TRUE(flags.Directives == TEnumDirectives(eoReintroduce));
}

/*
 * Parses C# texts and compares the resulting tree, mostly in the short form that Outline gives,
 * together with the messages. Legal sources come first, then broken ones, where the parser has to
 * go on and lose as few members as possible, and then the exact lines and columns of items. All
 * tests share a fixture that owns the latest explorer and with it the tree: each Parse replaces
 * both. Items count lines from zero, messages from one.
 */
#include "rtl/text/TextFile.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <gtest/gtest.h>

// "A(b c(get set))": every item's name, its children between parentheses; "!" behind what is malformed
static std::wstring Outline(const TCodeItem& item) {
    std::wstring names;
    for (auto& child : item.Children) {
        names += (names.empty() ? L"" : L" ") + child->Name + (child->BadFormat ? L"!" : L"");
        // Children follow their parent directly, so a malformed method with children reads
        // "X!(add)".
        if (!child->Children.empty()) names += L"(" + Outline(*child) + L")";
    }
    return names;
}

class CSharpParser : public testing::Test {
protected:
    // The language mode is global and outlives the explorer. The destructor sets C# 4 for the
    // tests that follow, whatever mode was set before.
    CSharpParser() { SetCSharpLanguageMode(clmCSharp5); }
    ~CSharpParser() override { SetCSharpLanguageMode(clmCSharp4); }

    // The reference, and each item below it, belongs to Explorer and dangles after the next call.
    // The result of Explore is not checked here; tests look at the tree and the messages.
    TModuleItem& Parse(const std::wstring& text) {
        Explorer = NewExplorer(lanCSharp);
        Explorer->Explore(text);
        return *Explorer->ModuleItem;
    }
    // Kinds are ordered by weight with errors lowest, so the default takes errors and warnings but
    // leaves out plain information.
    std::wstring Messages(TMessageKind upTo = msgWarning) const {   // a line each
        std::wstring all;
        for (auto& message : Explorer->Messages.Messages)
            if (message.Kind <= upTo) all += message.Text + L"\n";
        return all;
    }
    // Names include type parameters: "Box<T>" finds the class while "Box" finds its destructor. Of
    // several matches the first is returned, of none null.
    TCodeItem* Find(std::wstring_view name) const {
        std::vector<TCodeItem*> items;
        Explorer->ModuleItem->CollectItemsNamed(name, items, EntityKinds + TCodeItems{ckNameSpace, ckUses, ckEnumValue},
                                                true);
        return items.empty() ? nullptr : items[0];
    }
    std::unique_ptr<TModuleExplorer> Explorer;
};

TEST_F(CSharpParser, FindsEveryDeclaration) {
    // Constructors, static constructors and destructors all carry the name of the class, indexers
    // are called "this", and conversions "implicit" or "explicit". The comma in Dictionary<int,
    // string> must not split a field, nor may "1 < 2; bool y = 1 > 0" be taken for type arguments.
    // Combined fields are complete but marked with "!".
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"using X = A.B<C>; extern alias Y; namespace N.M { class C { } }", L"X Y N.M(C)"},
        {L"[assembly: A] class C<T, [A] U> : B<T>, I where T : class, new() where U : struct { }", L"C<T,U>!"},
        {L"class C<T> { C() : base(delegate { F(); }) { } static C() { } ~C() { } }", L"C<T>(C C C)"},
        {L"enum E : byte { A, [X] B = 2, }; struct S { fixed byte b[16]; }", L"E(A B) S(b)"},
        {L"class C { int a = 1, b; Dictionary<int, string> m = new Dictionary<int, string>(), n; }", L"C(a! b! m! n!)"},
        {L"class C { const bool x = 1 < 2; bool y = 1 > 0; int[] z = {1, 2}; }", L"C(x y z)"},
        {L"class C { event E A = delegate { }; bool b = x < 3; int c = 1 << 4; int d; }", L"C(A b c d)"},
        {L"class C { Func<int, int> f = (a, b) => { return a; }; int[,] g = new int[1, 2]; }", L"C(f g)"},
        {L"class C { public int P { get; private set; } int this[int i] { get { return 1; } } }",
         L"C(P(get set) this(get))"},
        {L"class C { T IList<T>.this[int i] { set { } } event E D { add { } remove { } } }",
         L"C(IList<T>.this(set) D(add remove))"},
        {L"class C { delegate R F<R>(int i); [X] void I.M<T>(T t) where T : struct { if (a) { } } }",
         L"C(F<R> I.M<T>)"},
        {L"class C { async Task<int> N() { } partial void P(); unsafe byte** q; int? r; }", L"C(N P q r)"},
        {L"partial class C { static C operator >>(C a, int b) { } static explicit operator int(C c) { } }",
         L"C(>> explicit)"},
        {L"interface I { event E A; int P { get; } void M(); int this[int i] { get; set; } }",
         L"I(A P(get) M this(get set))"},
    };
    for (auto& [text, outline] : cases) {
        auto& module = Parse(text);
        EXPECT_EQ(Utf8(Outline(module)), Utf8(outline));
        // Combined fields give warnings, which are fine here; errors are not.
        for (auto& message : Explorer->Messages.Messages)
            EXPECT_NE(message.Kind, msgError) << Utf8(text + L": " + message.Text);
    }
}

TEST_F(CSharpParser, ReadsEveryBranchThatHoldsWholeDeclarations) {
    // Members of all branches are collected, but a head that is repeated in each branch makes one
    // item. In "if (a) {" against "if (b) {" two braces open and one closes, so only one branch
    // may count for the nesting, or M would swallow the field behind it.
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"class C {\n#if A\nint a;\n#elif B\nint b;\n#else\nint c;\n#endif\n}", L"C(a b c)"},
        {L"#if A\npublic class C\n#else\nclass C\n#endif\n{ void M() { } }", L"C(M)"},
        {L"#if A\nclass C : B {\n#else\nclass C {\n#endif\nvoid M() { } }", L"C(M)"},
        {L"class C { int P {\n#if A\nget { return 1; }\n#else\n#if B\n#region\n#endif\nget { }\n#endif // A\n} }",
         L"C(P(get))"},
        {L"class C { void M() {\n#if A\nif (a) {\n#else\nif (b) {\n#endif\n} } int a; }", L"C(M a)"},
        {L"class C { int a =\n#if A\n1\n#else\n2\n#endif\n; enum E {\n#if A\nX,\n#else\nY,\n#endif\n} }",
         L"C(a E(X Y))"},
    };
    for (auto& [text, outline] : cases) {
        EXPECT_EQ(Utf8(Outline(Parse(text))), Utf8(outline));
        EXPECT_EQ(Messages(), L"");
    }
}

TEST_F(CSharpParser, ReadsWhatDeclarationsSay) {
    Parse(LR"(
public sealed class Box<T> : Base, IList<T>, IBox where T : class, new()
{
    private int a = 1, b;
    public int P { get; private set; }
    public static implicit operator int(Box<T> x) { return 1; }
    ~Box() { }
    public event EventHandler Changed = delegate { };
    bool c = 1 < 2; int m = 1 << 4;
    public static int Max<K>(K x, // first
                             K y) { return 0; }
    internal protected fixed byte Buffer[16];
    enum E : byte { One = 1 }
    protected delegate void D(int i);
    delegate void F<V>(V v) where V : class,
                                      new();
})");
    EXPECT_EQ(Messages(), L"Combined field declaration cannot be edited in line 4 col 5\n"
                          L"// style comment in parameter list can cause import problems in line 10 col 34\n");
    const std::pair<std::wstring, std::wstring> declarations[] = {
        {L"Box<T>", L"public sealed class Box<T>: Base, IList<T>, IBox"},
        {L"a", L"private int a = 1;"},
        {L"b", L"private int b;"},
        {L"P", L"public int P"},
        {L"implicit", L"public static implicit operator int(Box<T> x)"},
        {L"Box", L"~Box()"},
        {L"Changed", L"public event EventHandler Changed = delegate { };"},
        {L"c", L"bool c = 1 < 2;"},
        {L"m", L"int m = 1 << 4;"},
        {L"Max<K>", L"public static int Max<K>(K x, /* first */ K y)"},
        {L"E", L"enum E: byte"},
        {L"One", L"One = 1"},
        {L"D", L"protected delegate void D(int i);"},
        {L"F<V>", L"delegate void F<V>(V v) where V: class, new();"},
        {L"Buffer", L"internal protected fixed byte Buffer[16];"},
    };
    for (auto& [name, declaration] : declarations) {
        // Stops the test before a null item is used below.
        ASSERT_TRUE(Find(name)) << Utf8(name);
        EXPECT_EQ(Utf8(Find(name)->GetDeclaration()), Utf8(declaration));
    }
    // A class keeps its constraints apart from the declaration, whereas the delegate F<V> above
    // has them within.
    EXPECT_EQ(Find(L"Box<T>")->TypeConstraints, L"where T: class, new()");
    EXPECT_EQ(Find(L"Box<T>")->GetArityName(), L"Box<>");
    auto& property = static_cast<TPropertyItem&>(*Find(L"P"));
    // Neither accessor has a body, which makes the property auto-implemented.
    EXPECT_TRUE(property.HasDirective(prAutoImplemented));
    // The second child is the setter, whose own "private" overrides the "public" of the property.
    EXPECT_EQ(property.Children[1]->Visibility, scStrictPrivate);
}

TEST_F(CSharpParser, AcceptsTheWholeLanguage) {
    // The path is relative to the directory the tests are started from.
    Parse(TTextFile::Load("tests/sourcemodel/Legal.cs").Text);
    EXPECT_EQ(Messages(msgError), L"");
    std::vector<TCodeItem*> members, malformed;
    Explorer->ModuleItem->CollectItems(members, EntityKinds, true);
    std::copy_if(members.begin(), members.end(), std::back_inserter(malformed),
                 [](auto* item) { return item->BadFormat; });
    // Both counts belong to Legal.cs and have to change along with it.
    EXPECT_EQ(members.size(), 80u);
    EXPECT_EQ(malformed.size(), 27u);   // combined fields and events, and a type parameter with an attribute
}

TEST_F(CSharpParser, TellsInterfacesFromAncestors) {
    const struct {
        std::wstring Text, Ancestor, Interfaces, More;
    } cases[] = {
        {L"class C : Bar, IBaz { }", L"Bar", L"IBaz", L""},
        {L"class C : N.IList<Foo> { }", L"", L"N.IList<Foo>", L""},
        {L"class C : Item, IBaz { }", L"Item", L"IBaz", L""},
        {L"interface IA : IB, IC { }", L"IB", L"", L"IC"},
        {L"struct S : IB, IC { }", L"", L"IB, IC", L""},
    };
    for (auto& c : cases) {
        auto& item = static_cast<TClassItem&>(*Parse(c.Text).Children[0]);
        EXPECT_EQ(item.Ancestor, c.Ancestor) << Utf8(c.Text);
        EXPECT_EQ(item.Interfaces, c.Interfaces) << Utf8(c.Text);
        EXPECT_EQ(item.AdditionalAncestors, c.More) << Utf8(c.Text);
    }
    auto& item = static_cast<TClassItem&>(*Parse(L"interface IA : IB, IC { }").Children[0]);
    // IC is already in the list, so it moves to the front instead of appearing twice. ID, being
    // new, then takes the place of IC.
    item.ChangeAncestor(L"IC");
    EXPECT_EQ(item.AncestorText(), L"IC, IB");
    item.ChangeAncestor(L"ID");
    EXPECT_EQ(item.AncestorText(), L"ID, IB");
    // A declaration in the same text outweighs the name: Shape is an interface and IBase a class.
    // This call also ends the life of item above.
    Parse(L"interface Shape { } class IBase { } class A : Shape { } class B : IBase { }");
    EXPECT_EQ(static_cast<TClassItem*>(Find(L"A"))->Interfaces, L"Shape");
    EXPECT_EQ(static_cast<TClassItem*>(Find(L"B"))->Ancestor, L"IBase");
}

TEST_F(CSharpParser, ReadsOnAfterAnError) {
    // A method that lacks a brace ends where the next member begins, and is marked. A method
    // inside another is left alone if the braces add up, as with Local. Members without a type are
    // put below one named "::recovered::", and a class within an interface moves out of it. What
    // cannot be read, such as "int ) a;", is dropped up to the next member with one message.
    const struct {
        std::wstring Text, Outline, Messages;
    } cases[] = {
        {L"class C {\n void M1() { if (a) { }\n public void M2() { } }", L"C(M1! M2)",
         L"Unexpected token \"public\" in line 3 col 2\nRecovered member parent\n"},
        {L"class C {\n void M1() { if (a) { }\n void M2() { } }", L"C(M1! M2)",
         L"Unexpected token \"void\" in line 3 col 2\nRecovered member parent\n"},
        {L"class C {\n void M1() {\n  void Local() { }\n }\n void M2() { } }", L"C(M1 M2)", L""},
        {L"class C { void M() { } } } void N() { } } class D { }", L"C(M N) D",
         L"Recovered member parent in line 1 col 1\n"},
        {L"namespace X { void F() { } }", L"X(::recovered::!(F))", L"Recovered member parent in line 1 col 1\n"},
        {L"interface I { class C { } }", L"I! C", L"Recovered type parent in line 1 col 1\n"},
        {L"class C { void M() {\n s = \"x\n F(1); int i; }\n int a; }", L"C(M a)", L"Invalid token in line 2 col 6\n"},
        {L"class C { int ) a; int b; }", L"C(b)", L"Unexpected token \")\" in line 1 col 15\n"},
        {L"class C { operator a; int b; }", L"C(b)", L"Unexpected token \"operator\" in line 1 col 11\n"},
        {L"class C {\n void M() {\n /* s = @\"x\n}\n int a; }", L"C(M a)", L"Invalid token in line 3 col 2\n"},
        {L"class C {\n private List<int>\n void M() { }\n int a\n int b; }", L"C(M a! b)",
         L"Unexpected token \"M\" in line 3 col 7\nUnexpected token \"int\" in line 5 col 2\n"},
        {L"enum E {\n A B, C = , D\n E,\n F }", L"E(A! C D! E F)",
         L"Unexpected token \"B\" in line 2 col 4\nUnexpected token \"E\" in line 3 col 2\n"},
        {L"class C { event E X { add { } } int b; }", L"C(X!(add) b)", L"Unexpected token \"}\" in line 1 col 31\n"},
        {L"class C { void M(", L"C!(M!)", L"Unexpected token \"\" in line 1 col 18\n"},
        {L"#endregion\n#region A\nclass C { }", L"C",
         L"Unmatched #endregion in line 1 col 1\nUnmatched #region in line 2 col 0\n"},
        {L"class C {\n[A\n#region R\nvoid M() {\n}\n#endregion\n}", L"C(M)",
         L"Unexpected token \"{\" in line 4 col 10\n"},
        {L"class C {\nint this[int 'i] {\nget { }\n}\nint b; }", L"C(this! b)",
         L"Invalid token in line 2 col 14\nUnexpected token \"'i] {\" in line 2 col 14\n"
         L"Unexpected token \"{\" in line 3 col 5\nRecovered member parent in line 5 col 1\n"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(Utf8(Outline(Parse(c.Text))), Utf8(c.Outline));
        // The messages are compared as a whole, so a follow-up error that is merely noise fails
        // the test too.
        EXPECT_EQ(Utf8(Messages()), Utf8(c.Messages));
    }
}

// One "}" too many, and statements stand among the members.
TEST_F(CSharpParser, TakesNoStatementForAMember) {
    // Each of these resembles a member: "return a;" a field of type "return", "F(a, G());" a
    // method without a result, and "new C(1);" begins with a word that is also a modifier.
    for (std::wstring statement :
         {L"a.b = new C.D(1, 2);", L"F(a, G());", L"new C(1);", L"if (a) { int b; F(); } else { c = 1; }", L"return a;",
          L"foreach (A a in b)\n { F(a); }", L"a[1] = b;", L"a = b ?\n c :\n d;"}) {
        // The brace behind M closes the class too early. The class has to be taken up again for
        // "last", with nothing from the statement in between.
        Parse(L"class C {\n void M() { }\n }\n " + statement + L"\n }\n int last; }");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "C(M last)") << Utf8(statement);
    }
}

TEST_F(CSharpParser, KeepsBodiesWholeWhileSomebodyTypes) {
    const struct {
        std::wstring Typed, Outline;
        int LastLine;   // of the method A
    } cases[] = {
        {L"  void A(int a\n  {\n    if (a) { b(); }\n  }\n", L"N(C(A! B D))", 5},
        {L"  void A() {\n    if (a) {\n    b();\n  }\n", L"N(C(A! B D))", 5},
        {L"  void A() {\n    if (a)\n      b();\n    }\n    c();\n  }\n", L"N(C(A! B D))", 7},
        {L"  void A() {\n    /*\n    b();\n  }\n", L"N(C(A B D))", 5},
        {L"  [Foo\n  int A {\n    get { return 1; }\n  }\n", L"N(C(A(get) B D))", 5},
        {L"  int A {\n    get { return 1; }\n    [Foo(\n    set { b(); }\n  }\n", L"N(C(A(get set) B D))", 6},
        {L"  void A() {\n    /*\n    b();\n  }\n  int E;\n  /* of F */\n  public int F;\n", L"N(C(A E F B D))", 5},
        {L"  void A() {\n    s = @\"\n    b();\n  }\n", L"N(C(A B D))", 5},
        {L"  void A() {\n    if (a) {\n      if (b) {\n        c();\n}\n    d();\n  }\n", L"N(C(A! B D))", 8},
    };
    for (auto& c : cases) {
        Parse(L"namespace N {\nclass C {\n" + c.Typed +
              L"  int B() { return s(\"b\"); }\n  /* about D */\n  int D;\n}\n}\n");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), Utf8(c.Outline)) << Utf8(c.Typed);
        ASSERT_TRUE(Find(L"A"));
        EXPECT_EQ(Find(L"A")->GetEndLine(), c.LastLine) << Utf8(c.Typed);
    }
    // Sources mix tabs and blanks
    Parse(L"class C {\n\tvoid A() {\n        if (a)\n\t\t{\n\t\t}\n    }\n\tvoid B() {\n\t}\n\t}\n\tint D;\n}\n");
    // A starts behind a tab and ends with a brace behind four blanks, yet it is well formed. The
    // brace too many below B marks B alone, and D still belongs to C.
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "C(A B! D)");
}

TEST_F(CSharpParser, LeavesSwitchedOffCodeAlone) {
    const std::wstring comment = L"/*\nvoid Old() { }\n\n/**/\n";
    Parse(L"class C {\n" + comment + L"void A() { }\n}");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "C(A)");
    // The comment counts as part of A, from its first line on.
    EXPECT_EQ(Find(L"A")->GetFirstLine(), 1);
    // The missing brace in B sets off the repair, which must not bring back Old from the comment.
    Parse(L"class C {\n" + comment + L"void A() { }\nvoid B() { if (a) {\n}\nvoid D() { }\n}");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "C(A B! D)");
}

// That of web pages, and of a Japanese keyboard
TEST_F(CSharpParser, KnowsTheBlanksOfUnicode) {
    for (std::wstring blank : {L"\xA0", L"\x3000"}) {
        // Each line is indented by two such blanks, so they have to count as indentation as well
        // as separate words.
        const std::wstring line = L"\n" + blank + blank;
        Parse(L"class C {" + line + L"/* of A */" + line + L"int" + blank + L"A" + line + L"{" + line + L"get { }" +
              line + L"}" + line + L"void B(" + blank + L"int a) { }\n}");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "C(A(get) B)");
        EXPECT_EQ(Utf8(Messages()), "");
        EXPECT_EQ(Find(L"A")->GetFirstLine(), 1);
        // The declaration has an ordinary blank, whichever one the source used.
        EXPECT_EQ(Utf8(Find(L"B")->GetDeclaration()), "void B(int a)");
    }
}

TEST_F(CSharpParser, SeesWhereATypeLacksItsEnd) {
    // D is not closed, but b and M are indented like D itself and not like its content. They
    // therefore become members of C, and only D is marked.
    auto& module = Parse(L"namespace N {\n  class C {\n    int a;\n    class D {\n\n    /// about b\n    int b;\n"
                         L"    void M() { }\n  }\n  class E { }\n}\n");
    EXPECT_EQ(Utf8(Outline(module)), "N(C(a D! b M) E)");
    // The comment goes with b although the parser was still within D when it came by.
    EXPECT_EQ(Find(L"b")->PrologLine, 5);
    // The stray word marks the class, but its body is read all the same.
    EXPECT_EQ(Utf8(Outline(Parse(L"class C D { int a; }"))), "C!(a)");
}

TEST_F(CSharpParser, EndsAMethodWithTheLastBrace) {
    Parse(L"class C {\n void A() {\n  if (x) {\n }\n\n // about B\n public void B() { } }");
    EXPECT_EQ(Find(L"A")->EndLineValue, 3);
    EXPECT_EQ(Find(L"A")->EndPos, 2);
    EXPECT_EQ(Find(L"B")->PrologLine, 5);
}

TEST_F(CSharpParser, LeavesMembersAloneBelowLooseModifiers) {
    Parse(L"class C {\n protected\n\n // about a\n public int a;\n protected\n internal int b; }");
    EXPECT_EQ(Find(L"a")->LineNr, 4);
    EXPECT_EQ(Find(L"a")->PrologLine, 3);
    EXPECT_EQ(Find(L"b")->LineNr, 5);
}

// The condition of its attributes belongs to a member as they do, and so does what stands above.
TEST_F(CSharpParser, KnowsTheCommentAboveAConditionalAttribute) {
    const std::pair<const wchar_t*, int> cases[] = {
        {L"/// M\n#if A\n[X]\n#endif\nvoid M() { }", 1},
        {L"\n#if A\n[X]\n#endif\nvoid M() { }", 2},
        {L"/// M\n#if A\n#if B\n[X]\n#endif\n#else\n[Y]\n#endif\n[Z]\nvoid M() { }", 1},
        {L"/// M\n[Z]\n#if A\n[X]\n#endif\nvoid M() { }", 1},
        {L"/// no\n#if A\nint a;\n#endif\nvoid M() { }", -1},
        {L"/// no\n#if A\n#endif\nvoid M() { }", -1},
        {L"/// no\n#if A\n[X]\nvoid M() { }\n#endif", 3},
    };
    for (auto& [members, prolog] : cases) {
        Parse(L"class C {\n" + std::wstring(members) + L"\n}");
        EXPECT_EQ(Find(L"M")->PrologLine, prolog) << Utf8(members);
    }
}

TEST_F(CSharpParser, KnowsWhereItemsStand) {
    auto& module = Parse(L"// about C\n[A]\nclass C\n{\n  /// about M\n  void M()\n  { } // end\n#region R\n  int a; "
                         L"// x\n#endregion\n}\n");
    auto& type = *module.Children[0];
    auto &method = *type.Children[0], &field = *type.Children[1];
    EXPECT_EQ(type.PrologLine, 0);
    EXPECT_EQ(type.LineNr, 2);
    EXPECT_EQ(type.GetEndLine(), 10);
    EXPECT_EQ(method.PrologLine, 4);
    // End positions are exclusive: "  void M()" has 10 characters, and the field below ends at 8,
    // without its trailing comment.
    EXPECT_EQ(method.HeaderEndPos, 10);
    ASSERT_TRUE(method.BlockPos);
    EXPECT_EQ(method.BlockPos->OpenColumn, 3);
    EXPECT_EQ(method.BlockPos->CloseColumn, 6);
    // The "// end" behind M stands on the line of M and must not become the prolog of the field.
    EXPECT_EQ(field.PrologLine, -1);
    EXPECT_EQ(field.EndPos, 8);
    EXPECT_EQ(module.FindRegionAtLine(field.LineNr)->Name, L"R");
    EXPECT_EQ(module.GetEndLine(), 10);
    EXPECT_EQ(Messages(msgInformation), L"Irregular Comment or Attribute in C in line 9\n");
}

TEST_F(CSharpParser, StopsWhenAsked) {
    // Long enough for the parser to ask at least twice, all within a single method.
    std::wstring text = L"class C { void M() { ";
    for (int i = 0; i < 20'000; i++)
        text += L"a;\n";
    Explorer = NewExplorer(lanCSharp);
    int asked = 0;
    // Says no at first and yes the second time. It refers to a local variable while the explorer
    // lives on in the fixture, so nothing may be explored after this test body.
    Explorer->OnQueryAbort = [&](int) {
        asked++;
        return asked == 2;
    };
    EXPECT_FALSE(Explorer->Explore(text));
    // After the yes the parser does not ask again.
    EXPECT_EQ(asked, 2);
}

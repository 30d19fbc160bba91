#include "engine/csharp/CSharpEditor.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TemplateCommands.h"
#include "ScriptedUser.h"
#include "support/KeptOptions.h"

class CSharpEditor : public testing::Test {
protected:
    // Accepts the dialog of a local variable and keeps what it was given.
    struct TUser : TEngineDialogs {
        TLocalVarData Given;
        std::function<void(TLocalVarData&)> Types;
        bool Accepts = true;
        bool EditLocalVarData(TLocalVarData& data) override {
            Given = data;
            if (Types) Types(data);
            return Accepts;
        }
    } User;

    static std::wstring InMethod(const std::wstring& code) {
        return L"class A\r\n{\r\n    void M()\r\n    {\r\n" + code + L"    }\r\n}\r\n";
    }

    TParsedModule<TCustomCSModuleEditor> M{lanCSharp, L""};
    TCustomCSModuleEditor& Editor = M.Editor;
};

TEST_F(CSharpEditor, AddsALocalVariable) {
    struct {
        const wchar_t *Code, *Name, *Type;
    } cases[] = {
        {L"        cou¦nt = list.Count;\r\n", L"count", L"int"},
        {L"        var x¦ = new Foo.Bar();\r\n", L"x", L"Foo.Bar"},
        {L"        flag = true;¦\r\n", L"flag", L"bool"},
        {L"        names = ne¦w Map<int, List<string>>();\r\n", L"names", L"Map<int, List<string>>"},
        {L"        sizes = new int[4];¦\r\n", L"sizes", L"int[]"},
        {L"        ra¦te = 1.19m;\r\n", L"rate", L"decimal"},
        {L"        ret¦urn;\r\n", L"", L"int"},
        {L"        Call(nam¦e);\r\n", L"name", L"int"},
    };
    for (auto& [code, name, type] : cases) {
        M.Open(InMethod(code));
        User.Accepts = false;
        auto text = M.Host.Text();
        Editor.AddLocalVariable();
        EXPECT_EQ(User.Given.Name, name);
        EXPECT_EQ(User.Given.TypeName, type) << Utf8(code);
        EXPECT_EQ(M.Host.Text(), text);
    }
    User.Accepts = true;
    User.Types = [](TLocalVarData& data) {
        data.Name = L"count";
        data.TypeName = L"int";
        data.InitText = L"count = 0;";
    };
    Editor.AddLocalVariable();
    EXPECT_EQ(M.Host.Text(), InMethod(L"      int count;\r\n      count = 0;\r\n        Call(name);\r\n"));
    M.Open(L"class A\r\n{\r\n    void M() { if (flag)\r\n        Ca¦ll();\r\n    }\r\n}\r\n");
    Editor.AddLocalVariable();
    EXPECT_EQ(M.Host.Text(), L"class A\r\n{\r\n    void M() { int count; count = 0; if (flag)\r\n        Call();\r\n"
                             L"    }\r\n}\r\n");
    M.Host.SetCursorPos({0, 0});
    EXPECT_EQ(ErrorOf([&] { Editor.AddLocalVariable(); }), L"Operation only allowed on method implementations");
    TScriptedUser user;
    user.Answers = {TAnswer::Ok};
    M.Open(L"class A\r\n{\r\n    int count;\r\n    void M()\r\n    {\r\n        count¦ = 1;\r\n    }\r\n}\r\n");
    Editor.AddLocalVariable();
    EXPECT_EQ(user.Seen, TLines{L"M uses the name count already, and it would mean something else there.\r\n"
                                L"Use it anyway?"});
}

TEST_F(CSharpEditor, GivesAOneLineBlockLinesOfItsOwn) {
    User.Types = [](TLocalVarData& data) {
        data.Name = L"count";
        data.TypeName = L"int";
    };
    const TKeptOptions kept(Editor.Options);
    Editor.Options.UseTabs = true;
    M.Open(L"class A\r\n{\r\n\tvoid M() { ¦}   // x\r\n\tint F() { return 1; }\r\n}\r\n");
    Editor.Options.BlockIndention = 4;
    Editor.AddLocalVariable();
    EXPECT_EQ(M.Host.Text(),
              L"class A\r\n{\r\n\tvoid M() {\r\n\t\tint count;\r\n\t}   // x\r\n\tint F() { return 1; }\r\n}\r\n");
    M.Host.SetCursorPos({5, 12});
    Editor.AddLocalVariable();
    EXPECT_EQ(M.Host.Text(),
              L"class A\r\n{\r\n\tvoid M() {\r\n\t\tint count;\r\n\t}   // x\r\n\tint F() {\r\n\t\tint count;\r\n"
              L"\t\treturn 1;\r\n\t}\r\n}\r\n");

    M.Open(L"class A { int x; }\r\n");
    EXPECT_EQ(ErrorOf([&] { Editor.EnsureExpandedBlock(static_cast<TClassItem&>(M.Item(L"A"))); }),
              L"Cannot perform operation on bad formatted item A");
}

TEST_F(CSharpEditor, ExplainsAnExpression) {
    User.Types = [](TLocalVarData& data) { data.Name = L"sum"; };
    M.Open(InMethod(L"        Start();\r\n\r\n        Call(1,\r\n            «(a + b)»);   // c\r\n"));
    Editor.AddExplainingVariable();
    EXPECT_EQ(M.Host.Text(), InMethod(L"        Start();\r\n\r\n        int sum = (a + b);\r\n        Call(1,\r\n  "
                                      L"          sum);   // c\r\n"));
    M.Open(InMethod(L"x = «a * 2;   // c»\r\n"));
    Editor.AddExplainingVariable();
    EXPECT_EQ(M.Host.Text(), InMethod(L"int sum = a * 2;\r\nx = sum;   // c\r\n"));
    M.Open(L"class A { void M() { Call(«a»); } }\r\n");
    EXPECT_EQ(ErrorOf([&] { Editor.AddExplainingVariable(); }), L"Selection must be inside normalized method block");
    M.Open(InMethod(L"        Call(¦a);\r\n"));
    EXPECT_EQ(ErrorOf([&] { Editor.AddExplainingVariable(); }), L"No text selected to extract");
}

TEST_F(CSharpEditor, ExplainsBeforeTheWholeStatement) {
    User.Types = [](TLocalVarData& data) { data.Name = L"v"; };
    // "!" is where the declaration goes
    for (auto* code : {
             L"if (x) {\r\n  A();\r\n}\r\n!B(«1»);\r\n",
             L"!try {\r\n  A();\r\n} catch (E e) when («1») {\r\n}\r\n",
             L"!for (int i = «1»; i < 3; i++) A();\r\n",
             L"!foreach (int? i in «1») A();\r\n",
             L"!switch (x) {\r\n  case «1»: A(); break;\r\n}\r\n",
             L"switch (x) {\r\n  case 2:\r\n    A();\r\n    !B(«1»);\r\n    break;\r\n}\r\n",
             L"A();\r\n!x = new P(2) {\r\n  A = 1,\r\n  B = «1»\r\n};\r\n",
             L"!int[] x = {\r\n  2,\r\n  «1» };\r\n",
             L"Do(x => {\r\n  A();\r\n  !B(«1»);\r\n});\r\n",
             L"!Do(delegate (int x) {\r\n  A();\r\n}, «1»);\r\n",
             L"if (x) { !B(«1»); }\r\n",
         }) {
        std::wstring text = code, expected = code;
        text.erase(text.find(L'!'), 1);
        M.Open(InMethod(text));
        Editor.AddExplainingVariable();

        const size_t place = expected.find(L'!'), lineStart = expected.rfind(L'\n', place) + 1;
        const auto indent = expected.substr(lineStart, place - lineStart);
        expected.replace(place, 1, L"int v = 1;" + (IsBlank(indent) ? L"\r\n" + indent : L" "));
        expected.replace(expected.find(L"«1»"), 3, L"v");
        EXPECT_EQ(M.Host.Text(), InMethod(expected));
    }
}

TEST_F(CSharpEditor, GivesABranchBracesForAVariable) {
    User.Types = [](TLocalVarData& data) { data.Name = L"v"; };
    auto run = [&](const wchar_t* code) {
        M.Open(InMethod(code));
        Editor.AddExplainingVariable();
        return M.Host.Text();
    };
    EXPECT_EQ(run(L"if (x) // why\r\n  B(«1»); // c\r\nelse\r\n  A();\r\n"),
              InMethod(L"if (x) { // why\r\n  int v = 1;\r\n  B(v); // c\r\n}\r\nelse\r\n  A();\r\n"));
    EXPECT_EQ(run(L"x = a + «b.c * 2» + d;\r\n"), InMethod(L"int v = b.c * 2;\r\nx = a + v + d;\r\n"));
    EXPECT_EQ(run(L"if (x) A(); else B(«1»);\r\n"), InMethod(L"if (x) A(); else { int v = 1; B(v); }\r\n"));
    EXPECT_EQ(run(L"while (x)\r\n  if («1»)\r\n    A();\r\n  else\r\n    B();\r\nC();\r\n"),
              InMethod(L"while (x) {\r\n  int v = 1;\r\n  if (v)\r\n    A();\r\n  else\r\n    B();\r\n}\r\nC();\r\n"));
}

TEST_F(CSharpEditor, ExplainsNothingThatWouldHaveAnotherValue) {
    for (auto* code : {
             L"if (x)\r\n  A();\r\nelse if («1»)\r\n  A();\r\n",
             L"do {\r\n  A();\r\n} while («1»);\r\n",
             L"while («1») A();\r\n",
             L"for (int i = 0; i < «1»; i++) A();\r\n",
             L"Do(x => x + «1»);\r\n",
             L"var y = from x in list where x > «1» select x;\r\n",
             L"A(); /* «1» */\r\n",
             L"x = «a + b» * c;\r\n",
             L"x = a - «b + c»;\r\n",
             L"x = (int)«b + c»;\r\n",
             L"A(\"a «1»\");\r\n",
             L"x = t«his.levels[x]»;\r\n",
             L"x = «levels[1»];\r\n",
             L"«levels[1]» += 2;\r\n",
             L"«x»++;\r\n",
             L"A(1, ref «x»);\r\n",
             L"«A();»\r\n",
             L"«A()»;\r\n",
         }) {
        M.Open(InMethod(code));
        const auto text = M.Host.Text();
        EXPECT_NE(ErrorOf([&] { Editor.AddExplainingVariable(); }), L"") << Utf8(code);
        EXPECT_EQ(M.Host.Text(), text);
    }
}

TEST_F(CSharpEditor, AsksBeforeItChangesTheOrderOfEvaluation) {
    TScriptedUser user;
    auto asks = [&](const std::wstring& code) {
        user.Seen.clear();
        user.Answers = {TAnswer::Cancel};
        M.Open(L"class A {\r\n  Reader reader; string text;\r\n  int Next() { return 1; }\r\n  void M(int i, Reader r) "
               L"{\r\n" +
               code + L"\r\n  }\r\n}\r\n");
        try {
            Editor.AddExplainingVariable();
        } catch (const EAbort&) {}
        return !user.Seen.empty();
    };
    for (auto* code : {L"x = Math.Max(reader.ReadByte(), «r.Peek() + reader.ReadInt16()»);", L"x = i++ * 10 + «i * 2»;",
                       L"x = i * 10 + «i++»;", L"x = this.Next() * 256 + «Next()»;", L"r.Skip(1).Add(«r.Peek()»);"})
        EXPECT_TRUE(asks(code)) << Utf8(code);
    for (auto* code : {L"x = Math.Max(Math.Min(i, 1), «Math.Min(i, 2)»);", L"x = text.IndexOf(1) + «text.IndexOf(2)»;",
                       L"r.Add(«r.Peek()»);", L"i = «i + 1»;", L"x = reader.Count + «reader.Length»;"})
        EXPECT_FALSE(asks(code)) << Utf8(code);
}

TEST_F(CSharpEditor, KeepsUsingAndEnumerationValuesWhereTheyAre) {
    M.Open(L"using A;\r\nusing B;\r\nclass C {}\r\nenum E { \r\nx,\r\ny }\r\n");
    for (auto* name : {L"C", L"y"})
        EXPECT_EQ(ErrorOf([&] { MoveItemUp(Editor, &M.Item(name)); }), L"Cannot move this type of entity");
}

TEST_F(CSharpEditor, RenamesInsideAnItemAndNowhereElse) {
    TDictionary names{{L"a", L"b"}, {L"b", L"a"}};
    M.Open(L"class A {\r\n  // a\r\n  int M(int a) { return a - b; } int a;\r\n  int N() {\r\n    return a;}\r\n}");
    Editor.RenameInItem(M.Item(L"M"), names);
    EXPECT_EQ(M.Host.Text(),
              L"class A {\r\n  // b\r\n  int M(int a) { return b - a; } int a;\r\n  int N() {\r\n    return a;}\r\n}");
    Editor.Options.GetRippleRenameOptions().PlainText = false;
    Editor.RenameInItem(M.Item(L"N"), names);
    EXPECT_EQ(M.Host.Text(),
              L"class A {\r\n  // b\r\n  int M(int a) { return b - a; } int a;\r\n  int N() {\r\n    return b;}\r\n}");
    M.Open(L"class a { }");
    Editor.RenameInItem(*M.Module, names);
    EXPECT_EQ(M.Host.Text(), L"class b { }");
    Editor.Options.GetRippleRenameOptions().PlainText = true;
}

TEST_F(CSharpEditor, RewritesDeclarationsInPlace) {
    M.Open(L"class A {\r\n  /* x */ public int  M(int a) /* y */ { return a; }\r\n}\r\n");
    auto& method = static_cast<TMethodItem&>(M.Item(L"M"));
    method.Name = L"N";
    Editor.RewriteNameOrDeclaration(method);
    EXPECT_EQ(M.Host.Text(), L"class A {\r\n  /* x */ public int  N(int a) /* y */ { return a; }\r\n}\r\n");
    auto& again = static_cast<TMethodItem&>(M.Item(L"N"));
    again.Parameters = L"int a, int b";
    Editor.RewriteDeclaration(again);
    EXPECT_EQ(M.Host.Text(), L"class A {\r\n  /* x */ public int  N(int a, int b) /* y */ { return a; }\r\n}\r\n");
    M.Item(L"A").Name = L"B";
    Editor.RewriteDeclaration(M.Item(L"B"));
    EXPECT_TRUE(M.Host.Text().starts_with(L"class B {\r\n"));

    M.Open(L"class C {\r\n  public static implicit operator C(int a) { }\r\n}\r\n");
    M.Item(L"implicit").Name = L"explicit";
    Editor.RewriteNameOrDeclaration(M.Item(L"explicit"));
    EXPECT_EQ(M.Host.Text(), L"class C {\r\n  public static explicit operator C(int a) { }\r\n}\r\n");

    M.Open(L"namespace  N\r\n{\r\n  class A : X /* x */ { }\r\n}\r\n");
    M.Item(L"N").Name = L"M.O";
    Editor.RewriteDeclaration(M.Item(L"M.O"));
    M.Item(L"A").Name = L"B";
    Editor.RewriteDeclaration(M.Item(L"B"));
    EXPECT_EQ(M.Host.Text(), L"namespace  M.O\r\n{\r\n  class B : X /* x */ { }\r\n}\r\n");
}

TEST_F(CSharpEditor, PutsBlocksAroundLines) {
    auto block = [&] { SurroundWithTemplate(Editor, L"BlockWizard"); };
    M.Open(InMethod(L"        if (x)\r\n        «    Call();\r\n»"));
    block();
    EXPECT_EQ(M.Host.Text(), InMethod(L"        if (x)\r\n          {\r\n            Call();\r\n          }\r\n"));
    M.Open(InMethod(L"        a();\r\n        ¦b();\r\n"));
    block();
    EXPECT_EQ(M.Host.Text(), InMethod(L"        a();\r\n        {\r\n          b();\r\n        }\r\n"));
}

TEST_F(CSharpEditor, ParametersAreAddedWhereTheyCanBe) {
    M.Open(L"class A {\r\n  int X { get { re¦turn 1; } }\r\n}\r\n");
    EXPECT_EQ(ErrorOf([&] { RunParamWizard(Editor, pwAdd, ckMethod); }),
              L"Operation only allowed on method implementations");
    M.Host.SetCursorPos({1, 80});   // behind the end of its line
    TParamWizardData data(L"", lanCSharp);
    Editor.GuessNewParamType(data);
    EXPECT_EQ(data.ParamType, L"");
}

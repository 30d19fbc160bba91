#include "wizards/blocks/FinallyCode.h"
#include "wizards/templates/MultiLineSurroundForm.h"
#include "wizards/WizardFixture.h"

// Blocks and parentheses around code. "¦" is the caret, "«…»" the selection.
class Blocks : public TWizardFixture {
protected:
    static std::wstring InPascal(const std::wstring& code) {
        return L"unit A;\r\ninterface\r\nimplementation\r\nprocedure P;\r\nbegin\r\n" + code + L"\r\nend;\r\nend.\r\n";
    }
    static std::wstring InCSharp(const std::wstring& code) {
        return L"class A\r\n{\r\n  void P()\r\n  {\r\n" + code + L"\r\n  }\r\n}\r\n";
    }
    struct TCase {
        const wchar_t *Before, *After;
    };
    void CheckParentheses(auto& module, std::wstring (*in)(const std::wstring&), std::initializer_list<TCase> cases) {
        for (auto& [before, after] : cases)
            EXPECT_EQ(
                After(module, in(before), [](auto& editor) { SurroundWithTemplate(editor, L"ParenthesesWizard"); }),
                in(after));
    }
};

TEST_F(Blocks, ParenthesesHoldTheWholeExpression) {
    CheckParentheses(Pascal, InPascal,
                     {{L"  x := a + ¦b;", L"  x := (a + b)¦;"},
                      {L"  x := ¦a + F(b) * c;", L"  x := (a + F(b) * c)¦;"},
                      {L"  x := a + F¦(b) * c;", L"  x := (a + F(b) * c)¦;"},
                      {L"  Foo(a + ¦b, c);", L"  Foo((a + b)¦, c);"},
                      {L"  Foo(a, b) + ¦c;", L"  (Foo(a, b) + c)¦;"},
                      {L"  Foo(a, ¦b);", L"  Foo(a, (b)¦);"},
                      {L"  x := Result + ¦b;", L"  x := (Result + b)¦;"},
                      {L"  if a = ¦b then c;", L"  if (a = b)¦ then c;"},
                      {L"  x := TMap<string, Integer>.¦Create;", L"  x := (TMap<string, Integer>.Create)¦;"},
                      {L"  x := a { b, c } +\r\n    'd;' + ¦e;", L"  x := (a { b, c } +\r\n    'd;' + e)¦;"},
                      {L"  Port.Flags := ¦Port.Flags or 1;", L"  Port.Flags := (Port.Flags or 1)¦;"},
                      {L"  x := {$IFDEF A}¦F{$ELSE}G{$ENDIF}(1);", L"  x := {$IFDEF A}()¦F{$ELSE}G{$ENDIF}(1);"},
                      {L"  x := F(a + ¦b;", L"  x := F((a + b)¦;"},
                      {L"  x := ¦F(a;", L"  x := ()¦F(a;"},
                      {L"  Foo;¦\r\n  b := c;", L"  Foo;()¦\r\n  b := c;"},
                      {L"  x := a«1»;", L"  x := a(1)¦;"}});
    CheckParentheses(CSharp, InCSharp,
                     {{L"    x = y ? ¦a : b;", L"    x = y ? (a)¦ : b;"},
                      {L"    s = int.Parse(¦s);", L"    s = int.Parse((s)¦);"},
                      {L"    if (a) b = ¦c * d;", L"    if (a) b = (c * d)¦;"},
                      {L"    int[] ¦x = y;", L"    int[] ()¦x = y;"},
                      {L"    int[] na¦me = y;", L"    int[] (name)¦ = y;"},
                      {L"    if (a) ¦b.Run();", L"    if (a) (b.Run())¦;"},
                      {L"    x = new ¦Map<string, int> { { \"a\", 1 } }.Count;",
                       L"    x = (new Map<string, int> { { \"a\", 1 } }.Count)¦;"},
                      {L"    Run(x => x + ¦1);", L"    Run(x => (x + 1)¦);"},
                      {L"    for (int i = 0; i < ¦n; i++) { }", L"    for (int i = 0; (i < n)¦; i++) { }"}});
    EXPECT_EQ(After(CSharp, L"class A\r\n{\r\n  int P { get { return a + ¦b; } }\r\n}\r\n",
                    [](auto& editor) { SurroundWithTemplate(editor, L"ParenthesesWizard"); }),
              L"class A\r\n{\r\n  int P { get { return (a + b)¦; } }\r\n}\r\n");
}

TEST_F(Blocks, FinallyEndsWhatTheStatementAboveHasBegun) {
    const struct {
        TSourceLanguageKind Language;
        const wchar_t *Statement, *Code;
    } cases[] = {
        {lanPascal, L"  FList := TStringList.Create;", L"FList.Free;"},
        {lanPascal, L"  var L := TFoo.Create(Self);", L"L.Free;"},
        {lanPascal, L"  var L: TFoo := TFoo.Create;", L"L.Free;"},
        {lanPascal, L"  FItems[i div 2] := TFoo.Create;", L"FItems[i div 2].Free;"},
        {lanPascal, L"  Screen.Cursor := crHourGlass;", L"Screen.Cursor := crDefault;"},
        {lanPascal, L"  list.beginupdate;", L"list.EndUpdate;"},
        {lanPascal, L"  Count := 5;", L"Count.Free;"},
        {lanPascal, L"  for i := 0 to 3 do", L""},
        {lanPascal, L"  IsTrueStory;", L""},
        {lanCSharp, L"  list.BeginUpdate();", L"list.EndUpdate();"},
        {lanCSharp, L"  list.beginupdate();", L""},
        {lanCSharp, L"  i++", L"i--"},
        {lanCSharp, L"  i++;", L""},
    };
    for (auto& [language, statement, code] : cases)
        EXPECT_EQ(FinallyCode(statement, language), code) << Utf8(statement);
}

TEST_F(Blocks, TryFinallyTakesTheSelectedLines) {
    auto run = [](auto& editor) { SurroundWithTemplate(editor, L"TryFinallyWizard"); };
    EXPECT_EQ(
        After(Pascal, InPascal(L"  List := TList.Create;\r\n\r\n«  Fill(List);\r\n  Show(List);\r\n»  Done;"), run),
        InPascal(L"  List := TList.Create;\r\n\r\n  try\r\n    ¦Fill(List);\r\n    Show(List);\r\n"
                 L"  finally\r\n    List.Free;\r\n  end;\r\n  Done;"));
    // A comment between them is no statement, and would swallow what follows
    EXPECT_EQ(After(Pascal, InPascal(L"  List := TList.Create; {\r\n  Old := 1; }\r\n«  Fill(List);»"), run),
              InPascal(L"  List := TList.Create; {\r\n  Old := 1; }\r\n  try\r\n    ¦Fill(List);\r\n"
                       L"  finally\r\n    List.Free;\r\n  end;"));
    SetPropertyText(CSharp.Editor.Options, L"CompactBlocks", L"False");
    // A string over several lines stays what it is
    EXPECT_EQ(After(CSharp, InCSharp(L"    «s = @\"a\r\n  b\r\n\tc\";\r\n\tRun(s);»"), run),
              InCSharp(L"    try\r\n    {\r\n      s = @\"a\r\n  b\r\n\tc\";\r\n    Run(s);\r\n"
                       L"    }\r\n    finally\r\n    {\r\n      ¦\r\n    }"));
}

TEST_F(Blocks, TextGoesAroundEachLine) {
    Menus.User = [](TForm& form) {
        auto& asked = dynamic_cast<TLWMultiLineSurroundTemplateForm&>(form);
        if (asked.Before.Text->empty()) {   // next time it is there already
            asked.Before.Text = L"Add('";
            asked.Behind.Text = L"');";
        }
        form.Close(mrOk);
    };
    for (int i = 0; i < 2; i++)
        EXPECT_EQ(After(Pascal, InPascal(L"  «Say('no')\r\n  b»"),
                        [](auto& editor) { SurroundWithTemplate(editor, L"MultiLineWizard"); }),
                  InPascal(L"  Add('Say(''no'')');\r\n  Add('b');¦"));
}

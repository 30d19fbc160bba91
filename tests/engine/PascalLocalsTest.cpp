#include "engine/pascal/code/ParamDetection.h"
#include "ScriptedUser.h"
#include "sourcemodel/services/TypeHistories.h"

// Local variables, and the guesses behind them.
class PascalLocals : public testing::Test {
protected:
    struct TDialog : TEngineDialogs {
        TLocalVarData Given;
        std::function<void(TLocalVarData&)> Types;
        int Shown = 0;
        bool Accepts = true;
        bool EditLocalVarData(TLocalVarData& data) override {
            Given = data;
            Shown++;
            if (Types) Types(data);
            return Accepts;
        }
    } Dialog;
    TScriptedUser User;
    TParsedModule<TPascalModuleEditor> M{lanPascal, L""};
    TPascalModuleEditor& Editor = M.Editor;

    template <class F> std::wstring After(const std::wstring& routine, F command) {
        M.Open(Unit(routine));
        command();
        return M.Host.Text();
    }
    static std::wstring Unit(const std::wstring& routine) {
        return L"unit A;\r\ninterface\r\ntype\r\n  TItems = class\r\n    Count, Size: Word;\r\n    property Items[i: "
               L"Integer]: "
               L"TItems; default;\r\n"
               L"    property Names[i: Integer]: string;\r\n    function Find(n: string): Boolean;\r\n  "
               L"end;\r\nimplementation\r\n" +
               routine + L"end.\r\n";
    }
    static std::wstring Method(const std::wstring& code) {
        return L"function TItems.Find(n: string): Boolean;\r\nvar\r\n  List: TItems;\r\n  Lines: "
               L"TStringList;\r\n  Start: PChar;\r\n  Amount: TAmount;\r\nbegin\r\n" +
               code + L"end;\r\n";
    }
};

TEST_F(PascalLocals, FindsTheArgumentsOfACall) {
    struct {
        const wchar_t* Code;
        TLines Arguments;
    } cases[] = {
        {L"Foo(1, 'a,b' , 2.5,  X[1, 2])", {L"1", L"'a,b'", L"2.5", L"X[1, 2]"}},
        {L"Foo {x} (A,\r\n   Bar(B,  C)\r\n  + 1);", {L"A", L"Bar(B,  C) + 1"}},
        {L"Foo(A; B)", {L"A"}},
        {L"Foo(1,2,3,4,5,6,7,8,9)", {L"1", L"2", L"3", L"4", L"5", L"6", L"7", L"8", L"9"}},
        {L"Foo(1,2,3,4,5,6,7,8,9,0)", {}},
        {L"Foo := (1)", {}},
        {L"Foo(A, B", {L"A"}},
        {L"", {}},
    };
    for (auto& [code, arguments] : cases)
        EXPECT_EQ(CallArguments(SplitLines(code), {}), arguments) << Utf8(code);
    for (int column : {0, 1, 2})   // no reserved word is called
        EXPECT_EQ(CallArguments({L"if Foo(A) then"}, {0, column}), TLines());
    EXPECT_EQ(CallArguments({L"if Foo(A) then"}, {0, 4}), TLines{L"A"});
    EXPECT_EQ(CallArguments({L"inherited Foo(A)"}, {}), TLines{L"A"});
}

TEST_F(PascalLocals, TellsTypesOfExpressions) {
    M.Open(Unit(Method(L"")));
    TEditBracket edit(Editor, emReadOnly);
    auto& method = static_cast<TProcItem&>(M.Item(L"Find"));
    auto detector = Editor.CreateParamDetector(&M.Item(L"TItems"), *method.ImplRef);
    std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"'a' + b", L"string"},
        {L"12", L"Integer"},
        {L"1.5", L"Extended"},
        {L"-1.5", L"Extended"},
        {L"True", L"Boolean"},
        {L"'a' <> N", L"Boolean"},
        {L"(Size < 3) and Flag", L"Boolean"},
        {L"Unknown(Size = 1)", L"Integer"},
        {L"Lines[Ord(Size > 1)]", L"string"},
        {L"Self is TItems", L"Boolean"},
        {L"N", L"string"},
        {L"List", L"TItems"},
        {L"List.Size", L"Word"},
        {L"List[1].Count", L"Word"},
        {L"List.Names[2]", L"string"},
        {L"Lines[0]", L"string"},
        {L"Size", L"Word"},
        {L"inherited Find(x)", L"Boolean"},
        {L"Self", L"TItems"},
        {L"TFoo.Create(1)", L"TFoo"},
        {L"Obj as TBar.TInner", L"TBar.TInner"},
        {L"(x as TBar)", L"Integer"},
        {L"Text + List.Names[2]", L"string"},
        {L"Text + Start", L"string"},
        {L"Stop - Start", L"Integer"},
        {L"Found or not List.Find(x)", L"Boolean"},
        {L"Sum + 2 * List.Size * 1.5", L"Extended"},
        {L"Sum + List.Size", L"Integer"},
        {L"Sum + List^.Size", L"Integer"},
        {L"Sum + Amount", L"TAmount"},
        {L"Size + Amount", L"Integer"},
        {L"Size shl 8 or List.Size", L"Integer"},
        {L"Size / 2", L"Extended"},
        {L"Int64(Size) * Size", L"Int64"},
        {L"string(Size)", L"string"},
        {L"Char(Size) + N", L"string"},
        {L"Result", L"Boolean"},
        {L"Result^.Size", L"Integer"},
        {L"Size * 1.5", L"Extended"},
        {L"Unknown[", L"Integer"},
        {L"", L"Integer"},
    };
    for (auto [code, type] : cases)
        EXPECT_EQ(detector->GetExpressionType(code), type) << Utf8(code);
    for (auto* code : {L"Unknown.Next", L"Lines.Next[1].Size", L"Unknown(Size + 1)"})
        EXPECT_EQ(detector->GetKnownType(code), L"") << Utf8(code);
    EXPECT_EQ(detector->GetKnownType(L"-1"), L"Integer");
    EXPECT_EQ(detector->BuildParams({L"1", L"'a'", L"N", L"N", L"Self", L"Result"}).GetDeclaration(),
              L"Value: Integer; const Value1: string; N, Value2: string; Items: TItems; Value3: Boolean");
}

TEST_F(PascalLocals, FindsTheAssignmentOfAStatement) {
    struct {
        const wchar_t *Code, *Target, *Value;
        bool HasFor, HasAssignment, HasValue;
    } cases[] = {
        {L"  X.Y[1] :=\r\n    Z + 1; a := b;", L"X.Y[1]", L"Z + 1", false, true, true},
        {L"X := Y end", L"X", L"Y", false, true, true},
        {L"X := Y + Z", L"X", L"", false, true, false},
        {L"if A then B := C;", L"", L"", false, false, false},
        {L"for I := 0 to 9 do", L"I", L"", true, true, false},
        {L"Foo; X := 1;", L"", L"", false, false, false},
        {L"", L"", L"", false, false, false},
    };
    for (auto& test : cases) {
        const auto source = SplitLines(test.Code);
        TPascalAssignmentAnalyzer statement(source);
        statement.Analyze(0);
        EXPECT_EQ(statement.Target, test.Target) << Utf8(test.Code);
        EXPECT_EQ(statement.Value, test.Value) << Utf8(test.Code);
        EXPECT_EQ(std::tuple(statement.HasFor, statement.HasAssignment, statement.HasValue),
                  std::tuple(test.HasFor, test.HasAssignment, test.HasValue))
            << Utf8(test.Code);
    }
}

TEST_F(PascalLocals, ProposesALocalVariable) {
    Dialog.Accepts = false;
    struct {
        const wchar_t *Code, *Name, *Type;
    } cases[] = {
        {L"  Cou¦nter := List.Size;\r\n", L"Counter", L"Word"},
        {L"  List.Size := Cou¦nter;\r\n", L"Counter", L"Word"},
        {L"  Foo(Cou¦nter);\r\n", L"Counter", L"Integer"},
        {L"  Result := ¦;\r\n", L"I", L"Integer"},
        {L"¦\r\n", L"I", L"Integer"},
    };
    for (auto& [code, name, type] : cases) {
        After(Method(code), [&] { Editor.AddLocalVariable(); });
        EXPECT_EQ(Dialog.Given.Name, name) << Utf8(code);
        EXPECT_EQ(Dialog.Given.TypeName, type) << Utf8(code);
    }
    M.Host.SetCursorPos({0, 0});
    EXPECT_EQ(ErrorOf([&] { Editor.AddLocalVariable(); }),
              L"Operation only allowed on procedure and method implementations");
}

TEST_F(PascalLocals, DeclaresVariablesInTheirRoutine) {
    Dialog.Types = [](auto& data) { data.Name = L"X", data.TypeName = L"Word", data.InitText = L"X := 1;"; };
    std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"procedure P;\r\nbegin\r\n  ¦Foo;\r\nend;\r\n",
         L"procedure P;\r\nvar\r\n  X: Word;\r\nbegin\r\n  X := 1;\r\n  Foo;\r\nend;\r\n"},
        {L"procedure P;\r\nvar\r\n  A: Integer; // a\r\n  procedure N; begin end;\r\nbegin ¦ end;\r\n",
         L"procedure P;\r\nvar\r\n  A: Integer; // a\r\n  X: Word;\r\n  procedure N; begin end;\r\nbegin\r\n  X := "
         L"1;\r\nend;\r\n"},
        {L"procedure P;\r\nvar\r\n  A: Integer; { a,\r\n    and more }\r\nbegin\r\n  ¦Foo;\r\nend;\r\n",
         L"procedure P;\r\nvar\r\n  A: Integer; { a,\r\n    and more }\r\n  X: Word;\r\nbegin\r\n  X := 1;\r\n  "
         L"Foo;\r\n"
         L"end;\r\n"},
        {L"procedure P; var A: Integer; begin ¦Foo; end; // p\r\n",
         L"procedure P; var A: Integer;\r\n  X: Word;\r\nbegin\r\n  X := 1;\r\n  Foo;\r\nend; // p\r\n"},
        {L"procedure P;\r\ntype T = Word;\r\nbegin\r\n¦end;\r\n",
         L"procedure P;\r\ntype T = Word;\r\nvar\r\n  X: Word;\r\nbegin\r\n  X := 1;\r\nend;\r\n"},
        {L"procedure P;\r\nvar A: Integer; const B = 1;\r\nbegin\r\n¦end;\r\n",
         L"procedure P;\r\nvar A: Integer; const B = 1;\r\nvar\r\n  X: Word;\r\nbegin\r\n  X := 1;\r\nend;\r\n"},
    };
    for (auto [code, result] : cases)
        EXPECT_EQ(After(code, [&] { Editor.AddLocalVariable(); }), Unit(result));

    // Assembler has no place for a first value.
    EXPECT_EQ(After(L"procedure P;\r\nasm\r\n  ¦NOP\r\nend;\r\n", [&] { Editor.AddLocalVariable(); }),
              Unit(L"procedure P;\r\nvar\r\n  X: Word;\r\nasm\r\n  NOP\r\nend;\r\n"));
    EXPECT_FALSE(Dialog.Given.CanInitialize);

    M.Open(Unit(L"procedure P;\r\nvar\r\n  A: Integer;\r\nbegin\r\nend;\r\n"));
    Editor.InsertLocalDeclaration(static_cast<TProcItem&>(M.Item(L"P")), cskConst, {L"C = 1;"});
    EXPECT_EQ(M.Host.Text(), Unit(L"procedure P;\r\nconst\r\n  C = 1;\r\nvar\r\n  A: Integer;\r\nbegin\r\nend;\r\n"));
    Editor.InsertLocalDeclaration(static_cast<TProcItem&>(M.Item(L"P")), cskResourceString, {L"S = 's';"});
    Editor.InsertLocalDeclaration(static_cast<TProcItem&>(M.Item(L"P")), cskResourceString, {L"T = 't';"});
    EXPECT_EQ(M.Host.Text(),
              Unit(L"procedure P;\r\nconst\r\n  C = 1;\r\nvar\r\n  A: Integer;\r\nresourcestring\r\n  S = 's';\r\n"
                   L"  T = 't';\r\nbegin\r\nend;\r\n"));
}

TEST_F(PascalLocals, AsksBeforeANameIsDeclaredTwice) {
    const std::wstring code = L"procedure P(a: Integer);\r\nvar\r\n  B, C: Word;\r\nbegin\r\n  ¦\r\nend;\r\n";
    TLines names{L"A", L"c", L"D"};
    Dialog.Types = [&](auto& data) { data.Name = names.at(size_t(Dialog.Shown) - 1); };
    User.Answers = {TAnswer::No, TAnswer::No};
    EXPECT_NE(After(code, [&] { Editor.AddLocalVariable(); }).find(L"  D: Integer;"), std::wstring::npos);
    EXPECT_EQ(User.Seen.at(1), L"A variable or parameter named c already exists.\r\nAdd new var c anyway?");
    Dialog.Shown = 0;
    User.Answers = {TAnswer::Cancel};
    After(code, [&] { Editor.AddLocalVariable(); });
    EXPECT_EQ(M.Host.Text().find(L"  A: Integer;"), std::wstring::npos);
}

TEST_F(PascalLocals, AsksBeforeAVariableHidesAMember) {
    Dialog.Types = [](auto& data) { data.Name = L"size"; };
    struct {
        const wchar_t* Code;
        bool IsAsked;
    } cases[] = {
        {L"function TItems.Find(n: string): Boolean;\r\nbegin\r\n  ¦Size := 1;\r\nend;\r\n", true},
        {L"function TItems.Find(n: string): Boolean;\r\n  procedure P;\r\n  begin\r\n    ¦Size := 1;\r\n  end;\r\n"
         L"begin\r\nend;\r\n",
         true},
        {L"function TItems.Find(n: string): Boolean;\r\nbegin\r\n  ¦Self.Size := 1;\r\nend;\r\n", false},
        {L"procedure P;\r\nbegin\r\n  ¦Size := 1;\r\nend;\r\n", false},
    };
    for (auto& [code, isAsked] : cases) {
        User.Answers = isAsked ? std::vector{TAnswer::Ok} : std::vector<TAnswer>();
        EXPECT_NE(After(code, [&] { Editor.AddLocalVariable(); }).find(L"size: Integer;"), std::wstring::npos);
        EXPECT_TRUE(User.Answers.empty()) << Utf8(code);
    }
}

TEST_F(PascalLocals, ExplainsAnExpression) {
    const std::wstring head = L"procedure P;\r\n", var = L"var\r\n  Value: Integer;\r\n";
    struct {
        const wchar_t *Code, *Result;
    } cases[] = {
        {L"begin\r\n  Foo«(A + B) »;\r\nend;\r\n", L"begin\r\n  Value := A + B;\r\n  Foo(Value) ;\r\nend;\r\n"},
        {L"begin\r\n  Bar;\r\n\r\n  Foo(1,\r\n    «(A) + (B)»);\r\nend;\r\n",
         L"begin\r\n  Bar;\r\n\r\n  Value := (A) + (B);\r\n  Foo(1,\r\n    Value);\r\nend;\r\n"},
        {L"begin Foo(«A + B»); end; // p\r\n", L"begin\r\n  Value := A + B;\r\n  Foo(Value);\r\nend; // p\r\n"},
        {L"begin\r\n  X := 1; Foo(«X + 1»);\r\nend;\r\n",
         L"begin\r\n  X := 1;\r\n  Value := X + 1;\r\n  Foo(Value);\r\nend;\r\n"},
        {L"begin\r\n  for I := «A» to B do Foo;\r\nend;\r\n",
         L"begin\r\n  Value := A;\r\n  for I := Value to B do Foo;\r\nend;\r\n"},
        {L"begin\r\n  repeat\r\n    Foo\r\n  until Bar(«B»);\r\nend;\r\n",
         L"begin\r\n  repeat\r\n    Foo;\r\n    Value := B;\r\n  until Bar(Value);\r\nend;\r\n"},
        {L"begin\r\n  X := «A + B; // c»\r\nend;\r\n", L"begin\r\n  Value := A + B;\r\n  X := Value; // c\r\nend;\r\n"},
        {L"begin\r\n  Foo(«A + // a\r\n    B // b\r\n»  );\r\nend;\r\n",
         L"begin\r\n  Value := A + // a\r\n    B; // b\r\n  Foo(Value\r\n  );\r\nend;\r\n"},
        // What guards the statement guards the variable.
        {L"begin\r\n  if A then begin\r\n    X;\r\n  end else\r\n    Foo(«B»);\r\nend;\r\n",
         L"begin\r\n  if A then begin\r\n    X;\r\n  end else\r\n  begin\r\n    Value := B;\r\n    Foo(Value);\r\n"
         L"  end;\r\nend;\r\n"},
        {L"begin\r\n  {$IFDEF X}\r\n  if A then begin\r\n  {$ELSE}\r\n  if B then begin\r\n  {$ENDIF}\r\n    Foo;\r\n"
         L"  end;\r\n  while A do Foo(«B»);\r\nend;\r\n",
         L"begin\r\n  {$IFDEF X}\r\n  if A then begin\r\n  {$ELSE}\r\n  if B then begin\r\n  {$ENDIF}\r\n    Foo;\r\n"
         L"  end;\r\n  while A do\r\n  begin\r\n    Value := B;\r\n    Foo(Value);\r\n  end;\r\nend;\r\n"},
        {L"begin\r\n  if A then X := «B» else X := 1;\r\nend;\r\n",
         L"begin\r\n  if A then\r\n  begin\r\n    Value := B;\r\n    X := Value;\r\n  end\r\n  else X := "
         L"1;\r\nend;\r\n"},
        {L"begin\r\n  case A of\r\n    1: Foo;\r\n    2: Bar(«B»);\r\n  end;\r\nend;\r\n",
         L"begin\r\n  case A of\r\n    1: Foo;\r\n    2:\r\n    begin\r\n      Value := B;\r\n      Bar(Value);\r\n    "
         L"end;\r\n"
         L"  end;\r\nend;\r\n"},
        {L"begin\r\n  for I := 0 to 3 do\r\n    if I < 2 then\r\n      Foo(«I * 2»,\r\n        I);\r\nend;\r\n",
         L"begin\r\n  for I := 0 to 3 do\r\n    if I < 2 then\r\n    begin\r\n      Value := I * 2;\r\n      "
         L"Foo(Value,\r\n"
         L"        I);\r\n    end;\r\nend;\r\n"},
    };
    for (auto& [code, result] : cases)
        EXPECT_EQ(After(head + code, [&] { Editor.AddExplainingVariable(); }), Unit(head + var + result)) << Utf8(code);
    EXPECT_EQ(Dialog.Given.Mode, lvExplaining);
    After(head + L"begin\r\n  Foo(«A»);\r\nend;\r\n", [&] { Editor.AddExplainingVariable(); });
    EXPECT_EQ(M.Host.MarkedText(), Unit(head + var + L"begin\r\n  ¦Value := A;\r\n  Foo(Value);\r\nend;\r\n"));
    RememberVarType(L"LocalValue", L"Boolean", lanPascal);
    After(head + L"begin\r\n  with A do Foo(«1 + 2»);\r\nend;\r\n", [&] { Editor.AddExplainingVariable(); });
    EXPECT_EQ(Dialog.Given.Name, L"LocalValue");   // A may have a Value
    EXPECT_EQ(Dialog.Given.TypeName, L"Integer");
    VarLookupHistory(lanPascal).clear();
    EXPECT_EQ(ErrorOf([&] { After(L"«procedure» P;\r\nbegin\r\nend;\r\n", [&] { Editor.AddExplainingVariable(); }); }),
              L"Operation only allowed on procedure and method implementations");
    EXPECT_EQ(
        ErrorOf([&] { After(head + L"begin\r\n  Foo(¦A);\r\nend;\r\n", [&] { Editor.AddExplainingVariable(); }); }),
        L"No text selected to extract");
}

TEST_F(PascalLocals, ExplainsOnlyWhatKeepsItsValue) {
    auto explain = [&](const std::wstring& code) {
        return ErrorOf([&] {
            After(L"procedure P;\r\nbegin\r\n  " + code + L"\r\nend;\r\n", [&] { Editor.AddExplainingVariable(); });
        });
    };
    EXPECT_EQ(explain(L"while «I < Count» do Inc(I);"),
              L"\"while\" evaluates its condition in each round, and a variable would keep its value");
    EXPECT_EQ(explain(L"case A of «1»: Foo; end;"), L"A label needs a constant, and no variable");
    for (auto* code : {L"«A := B»;", L"«A» := B;", L"«Foo;»", L"«Foo(B)»;"})
        EXPECT_EQ(explain(code), L"The selection is no value") << Utf8(code);
    EXPECT_EQ(explain(L"A := «B +» C;"), L"The selection has only a part of a statement");
    for (auto* code : {L"A := «B + C» * 2;", L"A := B - «C + 2»;", L"A := not «B = C»;", L"A := -«B + C»;",
                       L"A := B.«C»;", L"A := @«B»;"})
        EXPECT_EQ(explain(code), L"The selection has only a part of an expression") << Utf8(code);
    for (auto* code :
         {L"A := «B * C» + 2;", L"A := B + «C - 2»;", L"A := 2 * «-B»;", L"A := B * «(C + 2)»;",
          L"A := «B.C[1 + 2]» * 2;", L"«Find(B)».Free;", L"A := «B - C» - 2;", L"A := «B^.C».D;", L"A := «B^»;"})
        EXPECT_EQ(explain(code), L"") << Utf8(code);

    User.Answers = {TAnswer::Cancel, TAnswer::Ok};
    EXPECT_THROW(explain(L"if (A <> nil) and «(A.B > 3)» then Foo;"), EAbort);
    explain(L"X := A or (C = «B»);");
    EXPECT_EQ(User.Seen.size(), 2u);
    EXPECT_NE(M.Host.Text().find(L"X := A or (C = Value);"), std::wstring::npos);
    for (auto* code : {L"if «A» and B then Foo;", L"if (A and B) = «C» then Foo;", L"Foo(A or B, «C»);"})
        explain(code);
    for (auto* code : {L"X := IntToStr(A) + «IntToStr(B)»;", L"X := A.Count * «A.Count»;", L"P(«P(1)»);"})
        explain(code);
    EXPECT_EQ(User.Seen.size(), 2u);
    User.Answers = {TAnswer::Cancel};
    EXPECT_THROW(explain(L"X := P * 256 + «P»;"), EAbort);   // two calls, in their order
}

TEST_F(PascalLocals, GuessesSignaturesFromACall) {
    M.Open(Unit(Method(L"  Result := ¦Check(List, 5);\r\n")));
    TEditBracket edit(Editor);
    TProcData routine;
    routine.DetachedOwner = M.Module.get();
    Editor.GuessRoutineSignature(routine);
    EXPECT_EQ(routine.Parameters, L"List: TItems; Value: Integer");
    EXPECT_EQ(routine.MethodKind, mkFunction);
    TParamWizardData data(L"", lanPascal);
    data.ParamName = L"Check";
    Editor.GuessNewParamType(data);
    EXPECT_EQ(data.ParamType, L"Boolean");
}

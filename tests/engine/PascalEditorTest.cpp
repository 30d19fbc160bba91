#include "engine/editor/EntityCommands.h"
#include "engine/editor/TemplateCommands.h"
#include "PascalFixture.h"

class PascalEditor : public TPascalFixture {};

static const wchar_t Demo[] = L"unit Demo;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\nend.\r\n";

TEST_F(PascalEditor, AnswersForPascalOnly) {
    TModuleEditor other(nullptr, nullptr, lanCSharp);
    EXPECT_EQ(&PascalEditorOf(&Editor), &Editor);
    EXPECT_FALSE(PascalEditorOf(&Editor).IsNull());
    EXPECT_TRUE(PascalEditorOf(&other).IsNull());
    EXPECT_EQ(ErrorOf([] { PascalEditorOf(nullptr).AddProcedure(nullptr); }), L"This function is not implemented");
}

TEST_F(PascalEditor, AddsAProcedureAndDeletesItWithoutATrace) {
    M.Open(Demo);
    EXPECT_FALSE(Editor.AddProcedureAtCursor());
    EXPECT_EQ(M.Host.Text(), Demo);
    Dialog = [](auto& item) {
        EXPECT_TRUE(item.ShowPublic);
        item.Name = L"Foo";
        item.MethodKind = mkFunction;
        item.Parameters = L"A: Integer";
        item.SetDataName(L"Boolean");
    };
    EXPECT_TRUE(Editor.AddProcedureAtCursor());
    EXPECT_EQ(M.Host.Text(),
              L"unit Demo;\r\n\r\ninterface\r\n\r\nfunction Foo(A: Integer): Boolean;\r\n\r\nimplementation\r\n\r\n"
              L"function Foo(A: Integer): Boolean;\r\nbegin\r\n  Result := ;\r\nend;\r\n\r\nend.\r\n");
    EXPECT_EQ(Editor.EditResult.EntityLines, std::vector{4});
    EXPECT_EQ(Editor.EditResult.TopLine, 8);
    EXPECT_EQ(Editor.EditResult.Cursor, (TTextPos{10, 12}));
    Editor.DeleteItem(M.Item(L"Foo"));
    EXPECT_EQ(M.Host.Text(), Demo);
}

TEST_F(PascalEditor, AddsProceduresWhereTheyCanStand) {
    Dialog = [](auto& item) { item.Name = L"P"; };
    struct {
        const wchar_t *Text, *Result;
    } cases[] = {
        {L"program A;\r\nbegin\r\nend.\r\n",
         L"program A;\r\n\r\nprocedure P;\r\nbegin\r\n\r\nend;\r\n\r\nbegin\r\nend.\r\n"},
        {L"program A;\r\n\r\n[assembly: B]\r\n{$ENDREGION}\r\n\r\n// c\r\n[STAThread]\r\nbegin\r\nend.\r\n",
         L"program A;\r\n\r\n[assembly: B]\r\n{$ENDREGION}\r\n\r\nprocedure P;\r\nbegin\r\n\r\nend;\r\n\r\n// c\r\n"
         L"[STAThread]\r\nbegin\r\nend.\r\n"},
        {L"program A;\r\nconst C = 1;\r\n\r\n[B]\r\nprocedure TA.Run;\r\nbegin\r\nend;\r\nend.\r\n",
         L"program A;\r\nconst C = 1;\r\n\r\nprocedure P;\r\nbegin\r\n\r\nend;\r\n\r\n[B]\r\nprocedure "
         L"TA.Run;\r\nbegin\r\n"
         L"end;\r\nend.\r\n"},
        {L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n  end;\r\n  TB = set of (b1, b2);\r\n  TC = type "
         L"Integer;\r\nconst C "
         L"= 1;\r\n"
         L"implementation\r\nuses B;\r\ntype\r\n  TD = class\r\n  end;\r\nend.\r\n",
         L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n  end;\r\n  TB = set of (b1, b2);\r\n  TC = type "
         L"Integer;\r\n\r\n"
         L"procedure P;\r\n\r\nconst C = 1;\r\nimplementation\r\nuses B;\r\ntype\r\n  TD = class\r\n  end;\r\n\r\n"
         L"procedure P;\r\nbegin\r\n\r\nend;\r\n\r\nend.\r\n"},
        {L"unit A;\r\ninterface\r\nimplementation\r\ntype\r\n  TD = class\r\n  end;\r\n  TE = Integer;\r\nend.\r\n",
         L"unit A;\r\ninterface\r\n\r\nprocedure P;\r\n\r\nimplementation\r\ntype\r\n  TD = class\r\n  end;\r\n  TE = "
         L"Integer;\r\n\r\n"
         L"procedure P;\r\nbegin\r\n\r\nend;\r\n\r\nend.\r\n"},
    };
    for (auto& [text, result] : cases)
        EXPECT_EQ(After(text, L"A", [&](auto&) { Editor.AddProcedure(nullptr); }), result);

    TDelegateItem delegate;
    delegate.Name = L"TClickEvent";
    delegate.Parameters = L"Sender: TObject";
    Dialog = [](auto& item) { EXPECT_EQ(item.Name, L"Click"); };
    EXPECT_EQ(After(L"unit A;\r\nimplementation\r\nprocedure Q; begin end; // q\r\nend.\r\n", L"Q",
                    [&](auto& item) { Editor.AddProcedure(&item, &delegate); }),
              L"unit A;\r\nimplementation\r\nprocedure Q;\r\n\r\n  procedure Click(Sender: TObject);\r\n  "
              L"begin\r\n\r\n  end;\r\n\r\n"
              L"begin end; // q\r\nend.\r\n");
}

TEST_F(PascalEditor, AddsALocalProcedureAndDeletesItWithoutATrace) {
    Dialog = [](auto& item) { item.Name = L"Q"; };
    const wchar_t text[] =
        L"unit A;\r\nimplementation\r\nprocedure P;\r\nvar\r\n  B: Byte;\r\nbegin\r\nend;\r\nend.\r\n";
    M.Open(text);
    Editor.AddProcedure(&M.Item(L"P"));
    EXPECT_NE(M.Host.Text(), text);
    M.Host.SetCursorPos({6, 4});
    Editor.DeleteItem(*Editor.EntityAtCursor(false));
    EXPECT_EQ(M.Host.Text(), text);
}

TEST_F(PascalEditor, LeavesWhatTheUserLeaves) {
    Dialog = [](auto&) {};
    const std::wstring declaration = L"PROCEDURE P(A: Integer; B: Integer = 1); stdcall; overload;\r\n",
                       implementation = L"implementation\r\nprocedure P(A, B: Integer);\r\nbegin\r\nend;\r\nend.\r\n";
    const auto text = L"unit A;\r\ninterface\r\n" + declaration + implementation;
    EXPECT_EQ(After(text.c_str(), L"P", [&](auto& item) { Editor.EditEntity(item); }), text);
    Dialog = [](auto& item) { item.Name = L"Q"; };
    auto renamed = text;
    for (size_t at; (at = renamed.find(L"P(A")) != renamed.npos;)
        renamed[at] = L'Q';
    EXPECT_EQ(After(text.c_str(), L"P", [&](auto& item) { Editor.EditEntity(item); }), renamed);

    M.Open(L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    constructor;\r\n  end;\r\nimplementation\r\n"
           L"constructor TA¦(x: Byte);\r\nbegin\r\nend;\r\nend.\r\n");
    Editor.SyncDeclarationImplementation();   // neither gets a name
    EXPECT_EQ(SplitLines(M.Host.Text())[4], L"    constructor(x: Byte);");
}

TEST_F(PascalEditor, EditsBothHalvesOfAProcedure) {
    static const wchar_t text[] =
        L"unit A;\r\ninterface\r\n// p\r\nprocedure P( a :Integer ); stdcall; // x\r\nimplementation\r\n"
        L"procedure P( a :Integer ); begin a; end; // y\r\nend.\r\n";
    auto edit = [&](auto& item) { Editor.EditEntity(item); };
    EXPECT_EQ(After(text, L"P", edit), text);
    Dialog = [](auto&) {};
    EXPECT_EQ(After(text, L"P", edit), text);
    Dialog = [](auto& item) {
        item.Name = L"Q";
        item.Parameters = L"b: Integer; c: string";
        static_cast<TProcedureInfoItem&>(item).ParamRenames = {{L"a", L"b"}};
    };
    User.Answers = {TAnswer::Yes};
    EXPECT_EQ(
        After(text, L"P", edit),
        L"unit A;\r\ninterface\r\n// p\r\nprocedure Q( b :Integer; c: string ); stdcall; // x\r\nimplementation\r\n"
        L"procedure Q( b :Integer; c: string ); begin b; end; // y\r\nend.\r\n");
    User.Seen.clear();
    Dialog = [](auto& item) { item.SetIsPublic(false); };
    const wchar_t hidden[] = L"unit A;\r\ninterface\r\n// p\r\nimplementation\r\n"
                             L"procedure P( a :Integer ); stdcall; begin a; end; // y\r\nend.\r\n";
    EXPECT_EQ(After(text, L"P", edit), hidden);
    EXPECT_EQ(User.Seen, TLines{L"Declaration(s) removed. Left Comments or Attributes in interface"});
    Dialog = [](auto& item) { item.SetIsPublic(true); };
    edit(M.Item(L"P"));
    EXPECT_EQ(M.Host.Text(),
              L"unit A;\r\ninterface\r\n// p\r\n\r\nprocedure P(a :Integer); stdcall;\r\n\r\nimplementation\r\n"
              L"procedure P( a :Integer ); stdcall; begin a; end; // y\r\nend.\r\n");
}

TEST_F(PascalEditor, TakesAndGivesBodiesOfExternalProcedures) {
    auto edit = [&](auto& item) { Editor.EditEntity(item); };
    auto external = [](auto& item) {
        item.SetDirective(pdExternal, true);
        item.ExternalSpec = L"'a.dll'";
    };
    Dialog = external;
    EXPECT_EQ(After(L"unit A;\r\nimplementation\r\nprocedure P;\r\nbegin\r\nend;\r\n\r\nend.\r\n", L"P", edit),
              L"unit A;\r\nimplementation\r\nprocedure P; external 'a.dll';\r\n\r\nend.\r\n");
    EXPECT_TRUE(User.Seen.empty());
    Dialog = [](auto& item) { item.SetDirective(pdExternal, false); };
    edit(M.Item(L"P"));
    EXPECT_EQ(M.Host.Text(), L"unit A;\r\nimplementation\r\nprocedure P;\r\nbegin\r\n\r\nend;\r\n\r\nend.\r\n");
    Dialog = external;
    EXPECT_EQ(After(L"unit A;\r\nimplementation\r\nprocedure P;\r\nbegin\r\n  x;\r\nend;\r\n\r\nend.\r\n", L"P", edit),
              L"unit A;\r\nimplementation\r\nprocedure P; external 'a.dll';\r\nbegin\r\n  x;\r\nend;\r\n\r\nend.\r\n");
    EXPECT_EQ(User.Seen, TLines{L"Left code in external declared procedure P"});
}

TEST_F(PascalEditor, DeletesOnlyWhatItWasAskedTo) {
    auto remove = [&](auto& item) { Editor.DeleteItem(item); };
    EXPECT_EQ(After(L"unit A;\r\nimplementation\r\nprocedure P;\r\n  procedure N;\r\n  begin\r\n  "
                    L"end;\r\nbegin\r\nend;\r\nend.\r\n",
                    L"N", remove),
              L"unit A;\r\nimplementation\r\nprocedure P;\r\nbegin\r\nend;\r\nend.\r\n");
    M.Open(L"unit A;\r\nimplementation\r\nprocedure P; begin end; procedure Q; begin end;\r\nend.\r\n");
    auto text = M.Host.Text();
    EXPECT_FALSE(ErrorOf([&] { remove(M.Item(L"P")); }).empty());
    EXPECT_EQ(M.Host.Text(), text);
}

TEST_F(PascalEditor, MovesRoutinesBetweenTheParts) {
    static const wchar_t text[] =
        L"unit A;\r\ninterface\r\n\r\nprocedure P(a: Integer); overload;\r\nprocedure E; external 'e';\r\n\r\n"
        L"implementation\r\n\r\nprocedure P(a: Integer);\r\nbegin\r\nend;\r\n\r\nprocedure H;\r\nbegin\r\n"
        L"end;\r\n\r\nend.\r\n";
    M.Open(text);
    Editor.ChangeMemberVisibility(M.Module.get(), {&M.Item(L"P"), &M.Item(L"E")}, scStrictPrivate);
    EXPECT_EQ(
        M.Host.Text(),
        L"unit A;\r\ninterface\r\n\r\nimplementation\r\n\r\nprocedure P(a: Integer); overload;\r\nbegin\r\nend;\r\n\r\n"
        L"procedure H;\r\nbegin\r\nend;\r\n\r\nprocedure E; external 'e';\r\n\r\nend.\r\n");
    Editor.ChangeMemberVisibility(M.Module.get(), {&M.Item(L"P"), &M.Item(L"H")}, scPublic);
    EXPECT_EQ(M.Host.Text(), L"unit A;\r\ninterface\r\n\r\nprocedure P(a: Integer); overload;\r\n\r\nprocedure "
                             L"H;\r\n\r\nimplementation\r\n\r\n"
                             L"procedure P(a: Integer); overload;\r\nbegin\r\nend;\r\n\r\n"
                             L"procedure H;\r\nbegin\r\nend;\r\n\r\nprocedure E; external 'e';\r\n\r\nend.\r\n");
    EXPECT_EQ(ErrorOf([&] { Editor.ChangeMemberVisibility(nullptr, {}, scPublic); }),
              L"This function is not implemented");
}

TEST_F(PascalEditor, MakesBothHalvesSayTheSame) {
    M.Open(L"unit A;\r\ninterface\r\nprocedure P(a: Integer); // p\r\nimplementation\r\nfunction P¦: "
           L"Integer;\r\nbegin\r\nend;\r\nend.\r\n");
    Editor.SyncDeclarationImplementation();
    EXPECT_EQ(
        M.Host.Text(),
        L"unit A;\r\ninterface\r\nfunction P: Integer; // p\r\nimplementation\r\nfunction P: Integer;\r\nbegin\r\n"
        L"end;\r\nend.\r\n");
    M.Open(L"unit A;\r\ninterface\r\nprocedure P(a: Byte; b: Byte = 1);\r\nimplementation\r\nprocedure P¦(a, b: "
           L"Integer);\r\n"
           L"begin\r\nend;\r\nend.\r\n");
    Editor.SyncDeclarationImplementation();
    EXPECT_EQ(SplitLines(M.Host.Text())[2], L"procedure P(a: Integer; b: Integer = 1);");
    M.Open(L"unit A;\r\nimplementation\r\nprocedure P¦;\r\nbegin\r\nend;\r\nend.\r\n");
    EXPECT_EQ(ErrorOf([&] { Editor.SyncDeclarationImplementation(); }),
              L"No declaration/implementation associated with P (line 3)");
    M.Host.SetCursorPos({0, 0});
    EXPECT_EQ(ErrorOf([&] { Editor.SyncDeclarationImplementation(); }), L"No entity found to synchronize at line 1");
}

TEST_F(PascalEditor, AHalfTypedHeadingTakesNothingFromTheOtherHalf) {
    const std::wstring function = L"function F(A: Byte): Byte;\r\n", body = L"begin\r\nend;\r\n";
    const std::wstring halves[][2] = {
        {L"function F¦(A: Byte) Byte;\r\n", function},
        {L"function F¦(A: Byte): ;\r\n", function},
        {function, L"function F¦(A: Byte; B: \r\n"},
        {function, L"function F¦;\r\n"},   // compiles, too
        {L"procedure F(A: Byte);\r\n", L"procedure F¦(A: Byte; B: \r\n"},
    };
    for (auto& [declaration, heading] : halves) {
        M.Open(L"unit A;\r\ninterface\r\n" + declaration + L"implementation\r\n" + heading + body + L"end.\r\n");
        const auto text = M.Host.Text();
        EXPECT_NE(ErrorOf([&] { Editor.SyncDeclarationImplementation(); }), L"") << Utf8(text);
        EXPECT_EQ(M.Host.Text(), text);
    }
}

// A body may leave them out. Nobody is asked who has removed them there, as no statement needs one.
TEST_F(PascalEditor, AsksBeforeADeclarationLosesParametersThatItsBodyMayNeed) {
    auto text = [](const std::wstring& statements) {
        return L"unit A;\r\ninterface\r\nprocedure F(A: Byte);\r\nimplementation\r\nprocedure F¦;\r\nbegin\r\n" +
               statements + L"end;\r\nend.\r\n";
    };
    for (const std::wstring statements : {L"", L"  Inc(a);\r\n"}) {
        M.Open(text(statements));
        User.Answers = {TAnswer::Cancel};
        EXPECT_THROW(Editor.SyncDeclarationImplementation(), EAbort);
        EXPECT_EQ(User.Seen, TLines{L"Remove the parameters of F from its declaration?"});
        User.Seen.clear();
    }
    M.Open(text(L"  Run;\r\n"));
    Editor.SyncDeclarationImplementation();
    EXPECT_EQ(SplitLines(M.Host.Text())[2], L"procedure F;");
}

TEST_F(PascalEditor, RewritesOnlyTheTokensThatChange) {
    struct {
        const wchar_t *Code, *Parameters, *Result;
    } cases[] = {
        {L"PROCEDURE  P ( a :Integer {old} ) {x}; // y\r\n", L"a: Integer {old}; b: string",
         L"PROCEDURE  P ( a :Integer {old}; b: string ) {x}; // y\r\n"},
        {L"procedure P(a: Integer; // first\r\n            b: string);\r\n", L"a: Integer; { first } b: TText",
         L"procedure P(a: Integer; // first\r\n            b: TText);\r\n"},
        {L"procedure P(a: Integer;\r\n  b: string);\r\n", L"a: Integer", L"procedure P(a: Integer);\r\n"},
        {L"procedure P(a:Integer;b:string);\r\n", L"const a: Integer; c, b: string",
         L"procedure P(const a:Integer; c, b:string);\r\n"},
        {L"procedure P(const a: Integer; // a\r\n  b: string);\r\n", L"a: Integer",
         L"procedure P(a: Integer // a\r\n  );\r\n"},
        {L"procedure P;   // y\r\n", L"aLongParameter: Integer; anotherLongParameter: string; aThird: Boolean",
         L"procedure P(aLongParameter: Integer; anotherLongParameter: string;\r\n    aThird: Boolean);   // y\r\n"},
    };
    for (auto& [code, parameters, result] : cases) {
        M.Open(L"unit A;\r\nimplementation\r\n" + std::wstring(code) + L"begin\r\nend;\r\nend.\r\n");
        auto& routine = static_cast<TProcItem&>(M.Item(L"P"));
        routine.Parameters = parameters;
        Editor.RewriteDeclaration(routine);
        EXPECT_EQ(M.Host.Text(),
                  L"unit A;\r\nimplementation\r\n" + std::wstring(result) + L"begin\r\nend;\r\nend.\r\n");
    }
}

TEST_F(PascalEditor, LeavesAHeadingAloneThatIsBeingTyped) {
    const std::wstring text = L"unit A;\r\ninterface\r\nprocedure P(f(X: Byte);\r\n{ 1) about Q }\r\nprocedure Q;\r\n"
                              L"implementation\r\nend.\r\n";
    M.Open(text);
    auto& routine = M.Item(L"P");
    routine.Name = L"R";
    EXPECT_THROW(Editor.RewriteDeclaration(routine), EZERavuvException);
    EXPECT_EQ(M.Host.Text(), text);
}

TEST_F(PascalEditor, PutsBlocksAroundLines) {
    auto block = [&] { SurroundWithTemplate(Editor, L"BlockWizard"); };
    M.Open(L"begin\r\n  if x then\r\n«    a;\r\n»  { no } else\r\n    b;\r\nend.\r\n");
    block();
    EXPECT_EQ(M.Host.Text(),
              L"begin\r\n  if x then\r\n  begin\r\n    a;\r\n  end\r\n  { no } else\r\n    b;\r\nend.\r\n");
    M.Open(L"begin\r\n«  a;\r\n»  b;\r\nend.\r\n");
    block();
    EXPECT_EQ(M.Host.Text(), L"begin\r\n  begin\r\n    a;\r\n  end;\r\n  b;\r\nend.\r\n");
}

TEST_F(PascalEditor, ChangesParametersInBothHalvesAndInTheBody) {
    EditorFactory().RegisterEditor(ekParameterWizard, [](TEditable& item) {
        auto& data = static_cast<TParamWizardData&>(item);
        EXPECT_EQ(data.ParamText, L"A, B: Integer");
        data.ParamText = L"B, A: Integer; const C: string";
        data.Renames = {{L"A", L"B"}, {L"B", L"A"}};
        return true;
    });
    M.Open(L"unit U;\r\ninterface\r\nfunction F(A, B: Integer): Integer; // f\r\nimplementation\r\n"
           L"function ¦F(A, B: Integer): Integer; begin if A = B then raise E.Create('A') else Log('B'); "
           L"end;\r\nend.\r\n");
    User.Answers = {TAnswer::Ok};
    Editor.AddParameter();
    EXPECT_EQ(User.Seen, TLines{L"Strings that hold B change, too, as the options for renaming want it. Go on?"});
    EditorFactory().UnregisterEditor(ekParameterWizard);
    EXPECT_EQ(M.Host.Text(),
              L"unit U;\r\ninterface\r\nfunction F(B, A: Integer; const C: string): Integer; // f\r\nimplementation\r\n"
              L"function F(B, A: Integer; const C: string): Integer; begin if B = A then raise E.Create('B') else "
              L"Log('A'); end;\r\nend.\r\n");
}

TEST_F(PascalEditor, AsksBeforeAParameterHidesAnInheritedField) {
    EditorFactory().RegisterEditor(ekParameterWizard, [](TEditable& item) {
        auto& data = static_cast<TParamWizardData&>(item);
        data.ParamName = L"FSize";
        data.ParamText = L"FSize: Integer";
        return true;
    });
    M.Open(L"unit U;\r\ninterface\r\ntype\r\n  TBox<T> = class\r\n    FSize: Integer;\r\n  end;\r\n"
           L"  TA = class(TBox<Byte>)\r\n    procedure Go;\r\n  end;\r\nimplementation\r\n"
           L"procedure TA.G¦o; begin FSize := 1; end;\r\nend.\r\n");
    User.Answers = {TAnswer::Cancel};
    EXPECT_THROW(Editor.AddParameter(), EAbort);
    EXPECT_EQ(User.Seen,
              TLines{L"Go uses the name FSize already, and it would mean something else there.\r\nUse it anyway?"});
    EditorFactory().UnregisterEditor(ekParameterWizard);
}

TEST_F(PascalEditor, WritesTypesWhereOthersStand) {
    auto add = [&](const wchar_t* text, TCodeItem& item, bool isPublic) {
        M.Open(text);
        item.DetachedOwner = M.Module.get();
        item.Name = L"TNew";
        item.SetIsPublic(isPublic);
        {
            TEditBracket edit(Editor);
            Editor.InsertItemDeclaration(item, Editor.FindRoutineInsertLine(item));
        }
        return M.Host.Text();
    };
    TDelegateItem delegate;
    TClassItem type;
    EXPECT_EQ(add(Demo, delegate, true),
              L"unit Demo;\r\n\r\ninterface\r\n\r\ntype\r\nTNew = procedure of object;\r\n\r\n"
              L"implementation\r\n\r\nend.\r\n");
    EXPECT_EQ(add(L"unit U;\r\ninterface\r\ntype\r\n  // a\r\n  TA = class\r\n  end;\r\n\r\n  TB = procedure of "
                  L"object;\r\nimplementation\r\nend.\r\n",
                  delegate, true),
              L"unit U;\r\ninterface\r\ntype\r\n  // a\r\n  TA = class\r\n  end;\r\n\r\n  TB = procedure of object;\r\n"
              L"TNew = procedure of object;\r\n\r\nimplementation\r\nend.\r\n");
    EXPECT_EQ(add(L"unit U;\r\ninterface\r\ntype\r\n  // a\r\n  TA = class\r\n  end;\r\nimplementation\r\nend.\r\n",
                  type, true),
              L"unit U;\r\ninterface\r\ntype\r\nTNew = class\r\n  // a\r\n  TA = class\r\n  "
              L"end;\r\nimplementation\r\nend.\r\n");
    EXPECT_EQ(add(L"unit U;\r\ninterface\r\nimplementation\r\nuses B;\r\nend.\r\n", type, false),
              L"unit U;\r\ninterface\r\nimplementation\r\nuses B;\r\n\r\nTNew = class\r\nend.\r\n");
}

TEST_F(PascalEditor, MovesEntitiesWithinTheirSectionOnly) {
    const wchar_t text[] = L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n  end;\r\n  TB = record\r\n  end;\r\n"
                           L"implementation\r\ntype\r\n  TC = class\r\n  end;\r\nprocedure TA.P; begin end;\r\n"
                           L"procedure TB.Q; begin end;\r\nend.\r\n";
    M.Open(text);
    EXPECT_EQ(ErrorOf([&] { MoveItemDown(Editor, &M.Item(L"TB")); }), L"Cannot move beyond type, visibility or parent");
    EXPECT_EQ(ErrorOf([&] { MoveEntities(Editor, {&M.Item(L"TB")}, &M.Item(L"TC")); }),
              L"Cannot move beyond type, visibility or parent");
    EXPECT_EQ(M.Host.Text(), text);
    MoveItemUp(Editor, &M.Item(L"TB"));
    EXPECT_LT(M.Host.Text().find(L"TB = record"), M.Host.Text().find(L"TA = class"));

    M.Open(text);
    User.Answers = {TAnswer::Cancel};
    EXPECT_THROW(MoveItemDown(Editor, static_cast<TProcItem&>(M.Item(L"P")).ImplRef), EAbort);
    EXPECT_EQ(User.Seen.back(), L"This will move method TA.P into the implementation\r\nof class TB. Continue?");
}

TEST_F(PascalEditor, SelectsTheBodyOfARoutine) {
    M.Open(L"unit U;\r\nimplementation\r\nprocedure P¦;\r\nvar a: Integer;\r\nbegin\r\n  a;\r\n  "
           L"b;\r\nend;\r\nprocedure Q; "
           L"begin end;\r\nend.\r\n");
    EXPECT_EQ(Editor.GetMethodBodyRange(), (TTextRange{{5, 0}, {7, 0}}));
    M.Host.SetCursorPos({8, 12});
    EXPECT_FALSE(Editor.GetMethodBodyRange());
    M.Host.SetCursorPos({0, 0});
    EXPECT_FALSE(Editor.GetMethodBodyRange());
}

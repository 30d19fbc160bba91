#include "OrvelFixture.h"

class AddMembers : public TOrvelFixture {};

static const std::wstring Shape = L"  TShape = class(TObject)\r\n"
                                  L"  private\r\n"
                                  L"    FName: string;   // shown\r\n"
                                  L"    procedure Beta;\r\n"
                                  L"  public\r\n"
                                  L"    constructor Create(AOwner: TObject);\r\n"
                                  L"    procedure Draw;\r\n"
                                  L"    property Name: string read FName;\r\n"
                                  L"  end;\r\n";

// What a command adds to the unit, each line with where it went: "8+    FCount: Integer;"
static std::wstring Added(const std::wstring& before, const std::wstring& after) {
    const auto old = SplitLines(before), now = SplitLines(after);
    std::wstring added;
    size_t at = 0;
    for (size_t i = 0; i < now.size(); i++) {
        if (at < old.size() && now[i] == old[at])
            at++;
        else if (!now[i].empty())
            added += std::to_wstring(i) + L"+" + now[i] + L"\n";
    }
    EXPECT_EQ(at, old.size()) << Utf8(after);
    return added;
}

TEST_F(AddMembers, GoWhereTheirKindStands) {
    struct TCase {
        TCodeItemKind Kind;
        const wchar_t* Name;
        TVisibility Visibility;
        const wchar_t* Added;
    };
    static const TCase cases[] = {
        {ckField, L"FCount", scStrictPrivate, L"7+    FCount: Integer;\n"},
        {ckField, L"FZ", scStrictPrivate, L"8+    FZ: Integer;\n"},
        {ckField, L"FX", scStrictProtected, L"9+  protected\n10+    FX: Integer;\n"},
        {ckField, L"X", scPublic, L"10+    X: Integer;\n"},
        {ckMethod, L"Alpha", scStrictPrivate,
         L"8+    procedure Alpha;\n18+procedure TShape.Alpha;\n19+begin\n21+end;\n"},
        {ckMethod, L"Gamma", scPublic, L"12+    procedure Gamma;\n18+procedure TShape.Gamma;\n19+begin\n21+end;\n"},
        {ckProperty, L"Count", scPublic,
         L"7+    FCount: Integer;\n10+    procedure SetCount(const Value: Integer);\n"
         L"14+    property Count: Integer read FCount write SetCount;\n"
         L"20+procedure TShape.SetCount(const Value: Integer);\n21+begin\n22+  FCount := Value;\n23+end;\n"},
        {ckEvent, L"OnDraw", scPublic,
         L"8+    FOnDraw: TNotifyEvent;\n14+    property OnDraw: TNotifyEvent read FOnDraw write FOnDraw;\n"},
    };
    Editor.GetPreferences().SetHostMode(true);
    const auto text = Unit(Shape);
    for (auto& c : cases) {
        SCOPED_TRACE(Utf8(c.Name));
        Dialog = [&](TEditable& item) { static_cast<TCodeItem&>(item).Visibility = c.Visibility; };
        EXPECT_EQ(Added(text, After(text, [&] { Editor.AddMemberToClass(Class(L"TShape"), c.Kind, c.Name); })),
                  c.Added);
    }
}

TEST_F(AddMembers, LinesThatAreSharedAreSplit) {
    Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Visibility = scPublic; };
    static const std::pair<std::wstring, std::wstring> cases[] = {
        {L"  EFoo = class(Exception) end; // e\r\n",
         L"  EFoo = class(Exception)\r\n  public\r\n    X: Integer;\r\n  end; // e\r\n"},
        {L"  EFoo = class(Exception); // e\r\n  EBar = class(Exception);\r\n",
         L"  EFoo = class(Exception) // e\r\n  public\r\n    X: Integer;\r\n  end;\r\n\r\n  EBar = "
         L"class(Exception);\r\n"},
        {L"  EFoo = record public Y: Integer; end;\r\n",
         L"  EFoo = record\r\n    public\r\n    X: Integer;\r\n    Y: Integer;\r\n  end;\r\n"},
    };
    for (auto& [before, after] : cases)
        EXPECT_EQ(After(Unit(before), [&] { Editor.AddMemberToClass(Class(L"EFoo"), ckField, L"X"); }), Unit(after));
}

TEST_F(AddMembers, StatementsJoinABody) {
    const std::wstring type = L"  TA = class\r\n    constructor Create;\r\n  end;\r\n";
    Dialog = [&](TEditable& item) {
        auto& data = static_cast<TFieldEditInfo&>(item).Creational;
        data.Constructor = data.ConstructorChoices().at(1).Method;
        data.Members[0].ConstructionCode = L"FList := TList.Create;";
    };
    static const std::pair<std::wstring, std::wstring> cases[] = {
        {L"begin X end;", L"begin\r\n  X;\r\n  FList := TList.Create;\r\nend;"},
        {L"begin\r\n  if a then { b }\r\nend;", L"begin\r\n  if a then; { b }\r\n  FList := TList.Create;\r\nend;"},
        {L"begin\r\n  X;\r\n  // early\r\n  if a then Exit;\r\n  Y;\r\nend;",
         L"begin\r\n  X;\r\n  FList := TList.Create;\r\n  // early\r\n  if a then Exit;\r\n  Y;\r\nend;"},
    };
    for (auto& [before, after] : cases) {
        const auto text = After(Unit(type, L"constructor TA.Create;\r\n" + before + L"\r\n\r\n"),
                                [&] { Editor.AddField(Class(L"TA"), L"FList"); });
        EXPECT_NE(text.find(L"constructor TA.Create;\r\n" + after), text.npos) << Utf8(text);
    }
}

TEST_F(AddMembers, AnotherConstructorIsAnOverload) {
    Dialog = [&](TEditable& item) {
        auto& data = static_cast<TFieldEditInfo&>(item).Creational;
        data.Constructor = data.ConstructorChoices().back().Method;
        data.Members[0].ParamName = L"AList";
        data.Members[0].ConstructionCode = L"FList := AList;";
    };
    const auto text = After(Unit(L"  TA = class\r\n    constructor Create;\r\n  end;\r\n",
                                 L"constructor TA.Create;\r\nbegin\r\nend;\r\n\r\n"),
                            [&] { Editor.AddField(Class(L"TA"), L"FList"); });
    EXPECT_NE(text.find(L"constructor Create; overload;"), text.npos) << Utf8(text);
    EXPECT_NE(text.find(L"constructor Create(AList: Integer); overload;"), text.npos) << Utf8(text);
}

TEST_F(AddMembers, TypesAreDeclaredWhereTheyCompile) {
    auto add = [&] { Editor.AddType(nullptr, clClass, {}, L"TObject"); };
    const std::wstring type = L"  TDefault = class(TObject)\r\n  end;\r\n";
    EXPECT_EQ(After(Unit(L"  TA = class\r\n  end;\r\n"), add), Unit(L"  TA = class\r\n  end;\r\n\r\n" + type));
    EXPECT_EQ(After(L"unit U;\r\ninterface\r\nuses A;\r\nvar X: Integer;\r\nimplementation\r\nend.\r\n", add),
              L"unit U;\r\ninterface\r\nuses A;\r\n\r\ntype\r\n" + type +
                  L"\r\nvar X: Integer;\r\nimplementation\r\nend.\r\n");
    EXPECT_EQ(
        After(L"namespace N;\r\ninterface\r\nimplementation\r\nend.\r\n", [&] { Editor.AddTypeAtCursor(clClass); }),
        L"namespace N;\r\ninterface\r\n\r\ntype\r\n  TDefault = public class(System.object)\r\n  end;\r\n"
        L"\r\nimplementation\r\nend.\r\n");
    EXPECT_EQ(After(L"program P;\r\nbegin\r\nend.\r\n", add),
              L"program P;\r\n\r\ntype\r\n" + type + L"\r\nbegin\r\nend.\r\n");
    const std::wstring record = L"  TR = record\r\n  end;\r\n", next = L"  TA = class\r\n    A: Integer;\r\n  end;\r\n";
    EXPECT_EQ(After(Unit(record + next), [&] { Editor.AddType(nullptr, clRecord); }),
              Unit(record + L"\r\n  TDefault = record\r\n  end;\r\n\r\n" + next));
    Dialog = [](TEditable& item) { static_cast<TClassItem&>(item).ForwardDecl = true; };
    EXPECT_EQ(After(Unit(L"  TA = class\r\n  end;\r\n"), add),
              Unit(L"  TDefault = class;\r\n  TA = class\r\n  end;\r\n\r\n" + type));
    EXPECT_EQ(After(Unit(L"  TA = class\r\n  end;\r\ntype\r\n  TB = class\r\n  end;\r\n"), add),
              Unit(L"  TA = class\r\n  end;\r\ntype\r\n  TDefault = class;\r\n  TB = class\r\n  end;\r\n\r\n" + type));
}

TEST_F(AddMembers, TypesFollowWhatTheyCanUse) {
    const std::wstring plain = L"  TKind = (kOne, kTwo);\r\n  TBytes = set of Byte;\r\n",
                       type = L"\r\n  TDefault = class(TObject)\r\n  end;\r\n";
    EXPECT_EQ(After(Unit(plain), [&] { Editor.AddType(nullptr, clClass, {}, L"TObject"); }), Unit(plain + type));
    const std::wstring hidden = L"type\r\n  TB = class\r\n  end;\r\n";
    EXPECT_EQ(After(Unit(L"  TA = class\r\n  end;\r\n", hidden + L"\r\n"),
                    [&] { Editor.AddType(nullptr, clClass, {}, L"TB"); }),
              Unit(L"  TA = class\r\n  end;\r\n", hidden + L"\r\n  TDefault = class(TB)\r\n  end;\r\n\r\n"));

    Dialog = [](TEditable& item) { static_cast<TClassItem&>(item).Interfaces = L"IA"; };
    auto add = [&] { Editor.AddType(nullptr, clClass, {}, L"TA"); };
    const std::wstring a = L"  TA = class\r\n  end;\r\n\r\n", both = L"  TDefault = class(TA, IA)\r\n  end;\r\n",
                       ia = L"  IA = interface\r\n  end;\r\n", event = L"  TB = procedure(A: TA);\r\n\r\n";
    EXPECT_EQ(After(Unit(a + event + ia), add), Unit(a + event + ia + L"\r\n" + both));
    for (const auto& far : {L"const\r\n  C = 1;\r\n\r\ntype\r\n" + ia, L"{$IFDEF X}\r\n" + ia + L"{$ENDIF}\r\n",
                            L"  TB = procedure(A: TDefault);\r\n\r\n" + ia})
        EXPECT_EQ(After(Unit(a + far), add), Unit(a + both + L"\r\n" + far));   // nobody looks for it there
}

TEST_F(AddMembers, FieldsAreNoTypes) {
    const std::wstring type = L"  TA = class\r\n  private\r\n  type\r\n    TB = class\r\n    end;\r\n",
                       method = L"    procedure Run;\r\n", end = L"  end;\r\n", field = L"  var\r\n    X: Integer;\r\n";
    Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Visibility = scStrictPrivate; };
    auto add = [&] { Editor.AddMemberToClass(Class(L"TA"), ckField, L"X"); };
    EXPECT_EQ(After(Unit(type + end), add), Unit(type + field + end));
    EXPECT_EQ(After(Unit(type + method + end), add), Unit(type + field + method + end));
}

TEST_F(AddMembers, NothingFollowsAVariantPart) {
    const auto text = Unit(L"  TA = record\r\n    A: Byte;\r\n    case Byte of\r\n      0: (B: Byte);\r\n  end;\r\n");
    M.Open(text);
    EXPECT_EQ(ErrorOf([&] { Editor.ChangeVisibility({&M.Item(L"A")}, scStrictPrivate); }),
              L"TA has a variant part: add the section \"private\" above it first");
    EXPECT_EQ(M.Host.Text(), text);
}

TEST_F(AddMembers, NewInterfacesDescendFromWhatTheUserPrefers) {
    auto& preferences = PreferencesOf(lanPascal);
    const TKeptOptions kept(preferences);
    for (auto& [root, heading] : {std::pair(irUnspecified, L"interface"), {irIUnknown, L"interface(IUnknown)"}}) {
        preferences.InterfaceRoot = root;
        const auto text = After(Unit(L""), [&] { Editor.AddTypeAtCursor(clInterface); });
        EXPECT_NE(text.find(L"  IDefault = " + std::wstring(heading) + L"\r\n"), text.npos) << Utf8(text);
    }
}

TEST_F(AddMembers, TypesStandBelowAnUnfinishedOne) {
    M.Open(L"unit U;\r\ninterface\r\ntype\r\n  TA = class\r\n    procedure X;\r\nif A then begin\r\nvar\r\n"
           L"  B: Integer;\r\nimplementation\r\n");
    Editor.AddTypeAtCursor(clClass);
    EXPECT_NE(M.Host.Text().find(L"    procedure X;\r\n\r\n  TDefault = class(TObject)\r\n  end;\r\n\r\nif A"),
              std::wstring::npos)
        << Utf8(M.Host.Text());
}

TEST_F(AddMembers, DelegatesAndWhatIsMadeOfThem) {
    const std::wstring text = Unit(L"  TA = class\r\n    function Notify<T>(A: T): Boolean;\r\n  end;\r\n");
    EXPECT_EQ(
        Added(text,
              After(text, [&] { Editor.DelegateFromMethod(nullptr, static_cast<TProcItem&>(M.Item(L"Notify<T>"))); })),
        L"5+  TNotifyEvent<T> = function(A: T): Boolean of object;\n");
    TDelegateItem delegate;
    delegate.Name = L"TimerEvent";
    delegate.Parameters = L"Sender: TObject";
    EXPECT_EQ(Added(text, After(text, [&] { Editor.AddEvent(Class(L"TA"), {}, &delegate); })),
              L"7+  private\n8+    FOnTimer: TimerEvent;\n9+  public\n"
              L"10+    property OnTimer: TimerEvent read FOnTimer write FOnTimer;\n");
    Dialog = [](TEditable& item) {
        auto* event = dynamic_cast<TEventInfoItem*>(&item);
        if (!event) return;
        event->CreateDispatch = true;
        event->DispatchName = L"DoTimer";
    };
    EXPECT_EQ(Added(text, After(text, [&] { Editor.AddEvent(Class(L"TA"), {}, &delegate); })),
              L"7+  private\n8+    FOnTimer: TimerEvent;\n9+  protected\n10+    procedure DoTimer;\n11+  public\n"
              L"12+    property OnTimer: TimerEvent read FOnTimer write FOnTimer;\n"
              L"17+procedure TA.DoTimer;\n18+begin\n19+  if Assigned(FOnTimer) then FOnTimer(Self);\n20+end;\n");
    // The framework's own handlers, which Chrome proposes, take arguments
    const auto chrome = After(
        L"namespace N;\r\ninterface\r\ntype\r\n  TA = class\r\n  end;\r\nimplementation\r\nend.\r\n",
        [&] { Editor.AddEvent(Class(L"TA"), L"Changed"); });
    EXPECT_NE(chrome.find(L"DoTimer(E: EventArgs);\r\nbegin\r\n  if Assigned(Changed) then Changed(Self, E);"),
              chrome.npos)
        << Utf8(chrome);
}

// Constructors begin with what is inherited, and destructors end with it.
TEST_F(AddMembers, TheUserGoesOnBesideWhatIsInherited) {
    static const struct {
        TMethodKind Kind;
        bool AddToDoItem;
        std::wstring Above, Line;
        int Column;
    } cases[] = {{mkConstructor, true, L"  inherited Create;", L"  // TODO", -1},
                 {mkConstructor, false, L"begin", L"  inherited Create;", 19},
                 {mkDestructor, true, L"begin", L"  // TODO", -1},
                 {mkDestructor, false, L"begin", L"  inherited;", -1}};
    for (auto& wanted : cases) {
        Editor.Options.AddToDoItem = wanted.AddToDoItem;
        Dialog = [&](TEditable& item) { static_cast<TMethodItem&>(item).MethodKind = wanted.Kind; };
        const auto text = After(Unit(L"  TA = class\r\n  end;\r\n"), [&] { Editor.AddMethod(Class(L"TA"), L"Go"); });
        const auto lines = SplitLines(text);
        const auto caret = Editor.EditResult.Cursor;
        EXPECT_EQ(lines[size_t(caret.Line) - 1], wanted.Above) << Utf8(text);
        EXPECT_TRUE(lines[size_t(caret.Line)].starts_with(wanted.Line)) << Utf8(text);
        EXPECT_EQ(caret.Column, wanted.Column) << Utf8(text);
    }
}

TEST_F(AddMembers, StandBehindTheWordsOfTheMethodAbove) {
    const std::wstring above = L"    procedure Add; {$IFDEF X}cdecl{$ELSE}stdcall{$ENDIF};\r\n",
                       below = L"    procedure Run;\r\n";
    const auto text = After(Unit(L"  TA = class\r\n  public\r\n" + above + below + L"  end;\r\n"),
                            [&] { Editor.AddMemberToClass(Class(L"TA"), ckMethod, L"Go"); });
    EXPECT_NE(text.find(above + L"    procedure Go;\r\n" + below), text.npos) << Utf8(text);
}

TEST_F(AddMembers, ATypeGetsItsWordOnce) {
    const auto text = Unit(L"  TA = (One, Two);\r\n{$IFDEF X}\r\nprocedure P;\r\n{$ENDIF}\r\n\r\n"
                           L"type\r\n  TB = record\r\n  end;\r\n");
    const auto delegate = [&] { Editor.DelegateFromMethod(nullptr, static_cast<TProcItem&>(M.Item(L"P"))); };
    EXPECT_EQ(Added(text, After(text, delegate)), L"11+  TPEvent = procedure;\n");
}

TEST_F(AddMembers, StandWhereTheCompilerFindsThem) {
    Editor.GetPreferences().SetHostMode(true);
    const std::wstring types =
        L"{$IFDEF X}\r\n  TA = class\r\n    A: Integer;\r\n    procedure Run;\r\n  end;\r\n{$ENDIF}\r\n";
    const auto text = Unit(types, L"{$IFDEF X}\r\nprocedure TA.Run;\r\nbegin\r\nend;\r\n{$ENDIF}\r\n\r\n");
    // The property below its field, the implementation in the branch of its class
    EXPECT_EQ(
        Added(text, After(text, [&] { Editor.AddMemberToClass(Class(L"TA"), ckProperty, L"Size"); })),
        L"9+  private\n10+    FSize: Integer;\n11+    procedure SetSize(const Value: Integer);\n12+  public\n"
        L"13+    property Size: Integer read FSize write SetSize;\n24+procedure TA.SetSize(const Value: Integer);\n"
        L"25+begin\n26+  FSize := Value;\n27+end;\n");
    const auto interface = After(
        Unit(L"  TA = interface\r\n    function GetName: string;\r\n    property Name: string read GetName;\r\n"
             L"    procedure Run;\r\n    procedure Transform;\r\n  end;\r\n"),
        [&] { Editor.AddMemberToClass(Class(L"TA"), ckProperty, L"Size"); });
    EXPECT_NE(interface.find(L"    property Size: Integer read GetSize write SetSize;\r\n  end;\r\n"), interface.npos)
        << Utf8(interface);
    EXPECT_EQ(interface.find(L"public"), interface.npos) << Utf8(interface);
}

// In a section of their own only when there is none below.
TEST_F(AddMembers, MethodsKnowTheTypesThatTheyName) {
    const std::wstring type = L"    TKind = (One, Two);\r\n", method = L"    procedure Go(Kind: TKind);\r\n",
                       field = L"    A: TKind;\r\n", other = L"    procedure A;\r\n";
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"  private\r\n" + other + L"  strict private\r\n  type\r\n" + type, L"  private\r\n" + method},
        {L"  public type\r\n" + type, L"  private\r\n" + method},
        {L"  public type\r\n" + type + L"  private\r\n" + field, method},
        {L"  type\r\n" + type, L"  private\r\n" + method},
        {L"  private type\r\n" + type, method},
    };
    Dialog = [&](TEditable& item) {
        static_cast<TProcItem&>(item).Parameters = L"Kind: TKind";
        static_cast<TCodeItem&>(item).Visibility = scStrictPrivate;
    };
    for (auto& [before, added] : cases) {
        const std::wstring heading = L"  TA = class\r\n", end = L"  public\r\n    procedure Run;\r\n  end;\r\n";
        const auto text = After(Unit(heading + before + end),
                                [&] { Editor.AddMemberToClass(Class(L"TA"), ckMethod, L"Go"); });
        EXPECT_NE(text.find(heading + before + added + end), text.npos) << Utf8(text);
    }
}

TEST_F(AddMembers, StandAsFarToTheRightAsTheirKind) {
    const std::wstring constants = L"  TA = class\r\n  public\r\n    const\r\n      Max = 3;\r\n",
                       method = L"    procedure Run; virtual; abstract;\r\n";
    Dialog = [](TEditable& item) { static_cast<TMethodItem&>(item).Directives = {pdVirtual, pdAbstract}; };
    EXPECT_EQ(After(Unit(constants + method + L"  end;\r\n"),
                    [&] { Editor.AddMemberToClass(Class(L"TA"), ckMethod, L"Sort"); }),
              Unit(constants + method + L"    procedure Sort; virtual; abstract;\r\n  end;\r\n"));
}

TEST_F(AddMembers, TheFirstBodyStandsBelowAllDeclarations) {
    const std::wstring type = L"  TA = class\r\n  end;\r\n";
    for (const std::wstring declarations :
         {L"var\r\n  Each: array[Boolean] of procedure;\r\n  Count: Integer;\r\n\r\n",
          L"type\r\n  TRun = reference to procedure(A: Byte);\r\n  TCount = Integer;\r\n\r\n"}) {
        const auto text = After(Unit(type, declarations),
                                [&] { Editor.AddMemberToClass(Class(L"TA"), ckMethod, L"Run"); });
        EXPECT_NE(text.find(declarations + L"procedure TA.Run;"), text.npos) << Utf8(text);
    }
}

TEST_F(AddMembers, TheFirstCodeOfAFormStandsBelowItsResource) {
    const std::wstring type = L"  TForm1 = class\r\n  end;\r\n", uses = L"uses Lib;\r\n\r\n";
    const std::pair<const wchar_t*, std::function<void()>> commands[] = {
        {L"procedure TForm1.Run;", [&] { Editor.AddMemberToClass(Class(L"TForm1"), ckMethod, L"Run"); }},
        {L"procedure NewProcedure;\r\nbegin", [&] { Editor.AddProcedure(nullptr); }}};
    for (const std::wstring resource :
         {L"{$R *.dfm}\r\n\r\n", L"{$IFDEF FPC}\r\n{$R *.lfm}\r\n{$ELSE}\r\n{$R *.dfm}\r\n{$ENDIF}\r\n\r\n"})
        for (auto& [added, command] : commands) {
            const auto text = After(Unit(type, uses + resource + L"{$R-}\r\n"), command);
            EXPECT_NE(text.find(uses + resource + added), text.npos) << Utf8(text);
        }
}

TEST_F(AddMembers, NewBodiesCompile) {
    M.Open(Unit(L"  TA = class\r\n    constructor Plain(A: Integer);\r\n    constructor Own(A: Integer); override;\r\n"
                L"  end;\r\n  TR = record\r\n    constructor Make(A: Integer);\r\n"
                L"    class operator Add(A, B: TR): TR;\r\n  end;\r\n"));
    TEditBracket edit(Editor, emReadOnly);
    auto body = [&](std::wstring_view name) {
        return Editor.GetNewMethodBody(dynamic_cast<TMethodItem&>(M.Item(name)));
    };
    EXPECT_EQ(body(L"Plain"), L"inherited Create;");   // no ancestor has these parameters
    EXPECT_EQ(body(L"Own"), L"inherited;");
    EXPECT_EQ(body(L"Make"), L"");   // records have no ancestor
    Editor.Options.AddToDoItem = true;
    EXPECT_EQ(body(L"Add").find(L"Result"), std::wstring::npos);
    EXPECT_NE(body(L"Add").find(L"TODO"), std::wstring::npos);
}

TEST_F(AddMembers, GoIntoAClassWhoseHeadingDependsOnAConditional) {
    const std::wstring headings[] = {
        L"  TA = class(TB {$IFDEF X}, IC {$ENDIF})\r\n",
        L"  TA = class\r\n  {$IFDEF X}(TB)\r\n  {$ELSE}(TC)\r\n  {$ENDIF}\r\n",
        L"{$IFDEF X}\r\n  TA = class(TB)\r\n{$ELSE}\r\n  TA = class(TC)\r\n{$ENDIF}\r\n",
    };
    Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Name = L"Run"; };
    for (auto& heading : headings) {
        const auto text = Unit(heading + L"  end;\r\n");
        EXPECT_EQ(After(text, [&] { Editor.AddMethod(Class(L"TA"), L"Run"); }),
                  Unit(heading + L"  public\r\n    procedure Run;\r\n  end;\r\n",
                       L"procedure TA.Run;\r\nbegin\r\n\r\nend;\r\n\r\n"));
        M.Open(text);
        EXPECT_THROW(Editor.ChangeAncestor(Class(L"TA"), L"TD"), EZERavuvException);
        const bool isWrapped = &heading != &headings[0];
        if (isWrapped) {
            EXPECT_THROW(Editor.UnwrapDeclarations({&Class(L"TA")}), EZERavuvException);
        }
        EXPECT_EQ(M.Host.Text(), text);
    }
}

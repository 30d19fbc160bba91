#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "OrvelFixture.h"
#include "refactoring/MemberSorters.h"
#include "refactoring/pascal/Operators.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/SortingOpts.h"

// Types and members that are pasted, and classes that are written in another order.
class PasteMembers : public TOrvelFixture {
protected:
    std::wstring Copied(const std::wstring& text, std::wstring_view type, std::initializer_list<const wchar_t*> names) {
        M.Open(text);
        TEntityCopy copy{copyMembers, &M.Item(type), {}};
        for (auto* name : names)
            copy.Items.push_back(&M.Item(name));
        return JoinLines(CopyToStrings(Editor, copy));
    }
    std::wstring Pasted(const std::wstring& text, std::wstring_view type, const std::wstring& copy) {
        return After(text, [&] { PasteLines(Editor, &M.Item(type), &M.Item(type), SplitLines(copy)); });
    }
    std::wstring CutAndPasted(const std::wstring& text) {   // the entity at the caret
        M.Open(text);
        Editor.CutEntity();
        M.Host.EnsureModuleCurrent();
        PasteFromClipboard(Editor, M.Module.get(), M.Module.get());
        return M.Host.Text();
    }
};

TEST_F(PasteMembers, AreNamedAnewWhereTheyClash) {
    const std::wstring a = L"  TA = class\r\n"
                           L"  private\r\n"
                           L"    FCount: Integer;\r\n"
                           L"    function GetCount: Integer;\r\n"
                           L"  public\r\n"
                           L"    property Count: Integer read GetCount;\r\n"
                           L"  end;\r\n";
    const std::wstring body = L"function TA.GetCount: Integer;\r\nbegin\r\n  Result := FCount;\r\nend;\r\n\r\n";
    const auto copy = Copied(Unit(a, body), L"TA", {L"Count"});
    EXPECT_EQ(Pasted(Unit(a, body), L"TA", copy),
              Unit(L"  TA = class\r\n"
                   L"  private\r\n"
                   L"    FCount: Integer;\r\n"
                   L"    FCount1: Integer;\r\n"
                   L"    function GetCount: Integer;\r\n"
                   L"    function GetCount1: Integer;\r\n"
                   L"  public\r\n"
                   L"    property Count: Integer read GetCount;\r\n"
                   L"    property Count1: Integer read GetCount1;\r\n"
                   L"  end;\r\n",
                   body + L"function TA.GetCount1: Integer;\r\nbegin\r\n  Result := FCount1;\r\nend;\r\n\r\n"));
}

TEST_F(PasteMembers, PropertiesCanBecomeRedeclarations) {
    auto types = [](const std::wstring& redeclared) {
        return Unit(
            L"  TA = class\r\n  protected\r\n    FSize: TSize;\r\n    FStored: Boolean;\r\n    FTop: Integer;\r\n"
            L"    function GetTop(Index: Integer): Integer;\r\n"
            L"    property Count: Integer read FSize.X stored FStored default 1;\r\n"
            L"    property Top: Integer index 1 read GetTop;\r\n  end;\r\n"
            L"  TB = class(TA)\r\n" +
            redeclared + L"  end;\r\n");
    };
    const auto copy = SplitLines(Copied(types(L""), L"TA", {L"Count", L"Top"}));
    TPastePrototypeSettings settings;
    settings.Options = paOverrideProperties;
    EXPECT_EQ(After(types(L""), [&] { PasteLines(Editor, &M.Item(L"TB"), &M.Item(L"TB"), copy, settings); }),
              types(L"  protected\r\n    property Count;\r\n    property Top;\r\n"));
}

TEST_F(PasteMembers, EachNameOfADeclarationCanClash) {
    const auto types = Unit(L"  TA = class\r\n    FC, FD: Integer;\r\n  end;\r\n");
    EXPECT_EQ(Pasted(types, L"TA", Copied(types, L"TA", {L"FC, FD"})),
              Unit(L"  TA = class\r\n    FC, FD: Integer;\r\n    FC1, FD1: Integer;\r\n  end;\r\n"));
}

TEST_F(PasteMembers, BringTheConditionsThatAreTheirsAlone) {
    const std::wstring debug = L"{$IFDEF DEBUG}\r\n", endif = L"{$ENDIF}\r\n";
    auto body = [](const std::wstring& name) { return L"procedure " + name + L";\r\nbegin\r\n  Go;\r\nend;\r\n"; };
    const std::wstring type = L"  TA = class\r\n" + debug + L"    procedure Trace;\r\n" + endif +
                              L"    procedure Run;\r\n  end;\r\n";
    const std::wstring bodies = debug + body(L"TA.Trace") + endif + L"\r\n" + body(L"TA.Run") + L"\r\n";
    const auto unit = Unit(type, bodies);
    EXPECT_EQ(After(unit,
                    [&] {
                        auto cut = CutToStrings(Editor, {copyClass, &M.Item(L"TA"), {}});
                        EXPECT_EQ(M.Host.Text().find(L"$"), std::wstring::npos) << Utf8(M.Host.Text());
                        M.Host.EnsureModuleCurrent();
                        PasteLines(Editor, M.Module.get(), M.Module.get(), cut);
                    }),
              unit);
    EXPECT_EQ(Pasted(Unit(L"  TB = class\r\n  end;\r\n"), L"TB", Copied(unit, L"TA", {L"Trace"})),
              Unit(L"  TB = class\r\n" + debug + L"    procedure Trace;\r\n" + endif + L"  end;\r\n",
                   debug + body(L"TB.Trace") + endif + L"\r\n"));
    EXPECT_EQ(After(unit, [&] { DeleteMembers(Editor, {&M.Item(L"Trace")}); }),
              Unit(L"  TA = class\r\n    procedure Run;\r\n  end;\r\n", body(L"TA.Run") + L"\r\n"));

    // With code that stays, they stay, too
    const auto shared = Unit(type,
                             debug + body(L"TA.Trace") + L"\r\n" + body(L"Log") + endif + L"\r\n" + body(L"TA.Run"));
    EXPECT_EQ(ErrorOf([&] { Copied(shared, L"TA", {L"Trace"}); }),
              L"The implementation of Trace shares {$IFDEF DEBUG} with other code, and would lose it");
    const std::wstring fields =
        L"  TA = class\r\n{$IFDEF A}\r\n    FX: Byte;\r\n{$ELSE}\r\n    FY: Word;\r\n{$ENDIF}\r\n  end;\r\n";
    const auto both = Copied(Unit(fields), L"TA", {L"FX", L"FY"});
    auto others = fields;
    others[3] = L'B';
    EXPECT_EQ(Pasted(Unit(L"  TB = class\r\n  end;\r\n"), L"TB", both), Unit(others));
    const auto more = std::wstring(fields).insert(fields.find(L"{$ELSE}"), L"    FZ: Byte;\r\n");
    EXPECT_EQ(ErrorOf([&] {
                  Copied(Unit(more), L"TA", {L"FX", L"FY"});
              }),
              L"FX and FY stand in different branches of {$IFDEF A}, which holds other code, too");
}

TEST_F(PasteMembers, TypesComeBackWithTheConditionsAroundThem) {
    auto debug = [](const std::wstring& code) { return L"{$IFDEF DEBUG}\r\n" + code + L"{$ENDIF}\r\n\r\n"; };
    auto unit = [](const std::wstring& types, const std::wstring& bodies) {
        return L"unit U;\r\n\r\ninterface\r\n\r\n" + types + L"implementation\r\n\r\n" + bodies + L"end.\r\n";
    };
    const std::wstring type = L" = class\r\n    procedure Run;\r\n  end;\r\n",
                       body = L"{ TA }\r\n\r\nprocedure TA.Run;\r\nbegin\r\nend;\r\n",
                       other = L"procedure Log;\r\nbegin\r\nend;\r\n\r\n";
    const auto pasted = debug(L"type\r\n  TA" + type);   // an empty section doesn't compile
    EXPECT_EQ(CutAndPasted(unit(L"type\r\n" + debug(L"  TA¦" + type), debug(body))), unit(pasted, debug(body)));
    EXPECT_EQ(CutAndPasted(unit(debug(L"type\r\n  TA¦" + type), debug(body))), unit(pasted, debug(body)));
    EXPECT_EQ(CutAndPasted(unit(debug(L"type\r\n  TA¦" + type), debug(other + body))),
              unit(pasted, debug(other) + debug(body)));

    const auto field = L"  TB = class\r\n" + debug(L"    FA: TA;\r\n") + L"  end;\r\n\r\n";
    const auto text = CutAndPasted(unit(
        L"type\r\n" + debug(L"  TA = class;\r\n") + field + debug(L"  TA¦ = class\r\n    FB: TB;\r\n  end;\r\n"), L""));
    EXPECT_NE(text.find(L"{$IFDEF DEBUG}\r\n  TA = class;\r\n{$ENDIF}"), text.npos) << Utf8(text);
}

TEST_F(PasteMembers, AnInterfaceMakesNoObjects) {
    const auto copy = Copied(Unit(L"  TA = class\r\n    constructor Create;\r\n    procedure Run;\r\n  end;\r\n"),
                             L"TA", {L"Create", L"Run"});
    EXPECT_EQ(Pasted(Unit(L"  IB = interface\r\n  end;\r\n"), L"IB", copy),
              Unit(L"  IB = interface\r\n    procedure Run;\r\n  end;\r\n"));
}

TEST_F(PasteMembers, OverloadsKeepTheirNames) {
    const auto copy = Copied(Unit(L"  TA = class\r\n    procedure Run(A: string);\r\n  end;\r\n"), L"TA", {L"Run"});
    const auto text = Pasted(Unit(L"  TB = class\r\n    procedure Run(A: Integer);\r\n  end;\r\n"), L"TB", copy);
    EXPECT_NE(text.find(L"    procedure Run(A: Integer); overload;\r\n    procedure Run(A: string); overload;\r\n"),
              text.npos)
        << Utf8(text);
}

TEST_F(PasteMembers, OverrideThoseOfAGenericAncestor) {
    const auto unit = Unit(L"  TBox<T> = class\r\n    procedure Clear; virtual;\r\n  end;\r\n"
                           L"  TNumbers = class(TBox<Integer>)\r\n  end;\r\n");
    const auto text = Pasted(unit, L"TNumbers", Copied(unit, L"TBox<T>", {L"Clear"}));
    EXPECT_NE(text.find(L"    procedure Clear; override;\r\n"), text.npos) << Utf8(text);
}

TEST_F(PasteMembers, OverrideAlsoWhatAnOverloadHides) {
    Editor.Options.AddToDoItem = true;
    const auto copy = Copied(
        Unit(L"  TA = class\r\n    procedure Add(Item: Integer); reintroduce; virtual;\r\n  end;\r\n"), L"TA",
        {L"Add"});
    const auto text = Pasted(
        Unit(L"  TBox<T> = class\r\n    procedure Add(Item: T); reintroduce; overload; virtual;\r\n  end;\r\n"
             L"  TBag = class(TBox<Integer>)\r\n    procedure Add; overload;\r\n  end;\r\n"
             L"  TNumbers = class(TBag)\r\n  end;\r\n"),
        L"TNumbers", copy);
    EXPECT_NE(text.find(L"    procedure Add(Item: Integer); override;\r\n"), text.npos) << Utf8(text);
    EXPECT_NE(text.find(L"begin\r\n  inherited;\r\n  // TODO"), text.npos) << Utf8(text);
}

TEST_F(PasteMembers, OverrideNoMethodThatTheyOnlyHide) {
    for (const std::wstring method : {L"    procedure Run(A: Integer);\r\n", L"    procedure Run; reintroduce;\r\n"}) {
        const auto copy = Copied(Unit(L"  TB = class\r\n" + method + L"  end;\r\n"), L"TB", {L"Run"});
        const auto text = Pasted(Unit(L"  TA = class\r\n    procedure Run; virtual;\r\n  end;\r\n"
                                      L"  TB = class(TA)\r\n  end;\r\n"),
                                 L"TB", copy);
        EXPECT_NE(text.find(L"  TB = class(TA)\r\n" + method), text.npos) << Utf8(text);
    }
}

TEST_F(PasteMembers, AnOverloadBesideItselfLeavesTheCallsOfTheOthers) {
    const std::wstring types = L"  TA = class\r\n    procedure Run(A: Integer); overload;\r\n"
                               L"    procedure Run(A: string); overload;\r\n  end;\r\n";
    const std::wstring body = L"procedure TA.Run(A: Integer);\r\nbegin\r\n  Run('x');\r\nend;\r\n\r\n";
    const auto text = Pasted(Unit(types, body), L"TA", Copied(Unit(types, body), L"TA", {L"Run"}));
    EXPECT_NE(text.find(L"    procedure Run1(A: Integer);\r\n"), text.npos) << Utf8(text);
    EXPECT_NE(text.find(L"procedure TA.Run1(A: Integer);\r\nbegin\r\n  Run('x');\r\nend;\r\n"), text.npos)
        << Utf8(text);
}

TEST_F(PasteMembers, PropertiesOfAnInterfaceWithoutAccessorsGetSome) {
    Editor.GetPreferences().SetHostMode(true);
    const auto copy = Copied(Unit(L"  IBox = interface\r\n    property Size: Integer read write;\r\n"
                                  L"    property Name: string read;\r\n  end;\r\n"),
                             L"IBox", {L"Size", L"Name"});
    EXPECT_EQ(Pasted(Unit(L"  TB = class(TObject)\r\n  end;\r\n"), L"TB", copy),
              Unit(L"  TB = class(TObject, IBox)\r\n  private\r\n    FName: string;\r\n    FSize: Integer;\r\n"
                   L"    procedure SetSize(const Value: Integer);\r\n    property Name: string read FName;\r\n"
                   L"    property Size: Integer read FSize write SetSize;\r\n  end;\r\n",
                   L"procedure TB.SetSize(const Value: Integer);\r\nbegin\r\n  FSize := Value;\r\nend;\r\n\r\n"));
}

TEST_F(PasteMembers, AnInterfaceIsImplemented) {
    const std::wstring interface = L"  IRun = interface\r\n    procedure Run(A, B: Integer);   // r\r\n"
                                   L"    procedure Stop;\r\n    procedure Draw(A: string);\r\n"
                                   L"    property State: Integer read GetState;\r\n  end;\r\n";
    const auto copy = Copied(Unit(interface), L"IRun", {L"Run", L"Stop", L"Draw", L"State"});
    const std::wstring body = L"begin\r\n  Go(X);\r\nend;\r\n";
    const auto text = Pasted(Unit(L"  TB = class(TObject)\r\n    procedure Run(X: Integer);\r\n"
                                  L"    procedure Draw; override;\r\n    procedure Stop;\r\n  end;\r\n",
                                  L"procedure TB.Run(X: Integer);\r\n" + body + L"\r\n"),
                             L"TB", copy);
    EXPECT_EQ(text, Unit(L"  TB = class(TObject, IRun)\r\n    procedure IRun.Draw = DoDraw;\r\n"
                         L"    procedure Run(A, B: Integer);\r\n    procedure Draw; override;\r\n"
                         L"    procedure Stop;\r\n  private\r\n    procedure DoDraw(A: string);\r\n  end;\r\n",
                         L"procedure TB.DoDraw(A: string);\r\nbegin\r\n\r\nend;\r\n\r\n"
                         L"procedure TB.Run(A, B: Integer);\r\nbegin\r\n  Go(A);\r\nend;\r\n\r\n"))
        << Utf8(text);
}

TEST_F(PasteMembers, AnInterfaceStandsAboveTheClassThatListsIt) {
    const std::wstring type = L"  TB = class(TObject)\r\n    procedure Run;\r\n  end;\r\n";
    auto implement = [&] { InsertItems(Editor, Class(L"TB"), M.Item(L"IRun")); };
    auto interface = [](const std::wstring& parameter) {
        return L"  IRun = interface\r\n    procedure Run" + parameter + L";\r\n  end;\r\n";
    };
    const std::wstring listed = L"  TB = class(TObject, IRun)\r\n    procedure Run",
                       between = L"  TName = type string;\r\n";
    auto text = After(Unit(type + L"\r\n" + interface(L"")), implement);
    EXPECT_TRUE(text.starts_with(L"unit U;\r\n\r\ninterface\r\n\r\ntype\r\n" + interface(L"") + L"\r\n" + listed) ||
                text.starts_with(L"unit U;\r\n\r\ninterface\r\n\r\ntype\r\n" + interface(L"") + listed))
        << Utf8(text);
    const std::wstring forward = L"  TB = class;\r\n";
    text = After(Unit(forward + type + interface(L"(A: TB)")), implement);
    EXPECT_LT(text.find(interface(L"(A: TB)")), text.find(listed)) << Utf8(text);
    for (const std::wstring parameter : {L"(A: TB)", L"(const A: TName)"}) {
        text = After(Unit(type + between + interface(parameter)), implement);
        EXPECT_GT(text.find(interface(parameter)), text.find(listed)) << Utf8(text);
    }
}

TEST_F(PasteMembers, AClassWithoutAnythingGetsAllOfAnInterface) {
    const auto copy = Copied(Unit(L"  IRun = interface\r\n    procedure Run;\r\n    procedure Stop;\r\n  end;\r\n"),
                             L"IRun", {L"Run", L"Stop"});
    const auto text = Pasted(Unit(L"  TB = class(TObject);\r\n"), L"TB", copy);
    EXPECT_EQ(text, Unit(L"  TB = class(TObject, IRun)\r\n  private\r\n    procedure Run;\r\n"
                         L"    procedure Stop;\r\n  end;\r\n",
                         L"procedure TB.Run;\r\nbegin\r\n\r\nend;\r\n\r\n"
                         L"procedure TB.Stop;\r\nbegin\r\n\r\nend;\r\n\r\n"))
        << Utf8(text);
}

TEST_F(PasteMembers, AClassWithAllOfAnInterfaceOnlyNamesIt) {
    const auto copy = Copied(Unit(L"  IRun = interface\r\n    procedure Run;\r\n  end;\r\n"), L"IRun", {L"Run"});
    const std::wstring body = L"procedure TB.Run;\r\nbegin\r\nend;\r\n\r\n";
    EXPECT_EQ(Pasted(Unit(L"  TB = class(TObject)\r\n    procedure Run;\r\n  end;\r\n", body), L"TB", copy),
              Unit(L"  TB = class(TObject, IRun)\r\n    procedure Run;\r\n  end;\r\n", body));
}

TEST_F(PasteMembers, AnInterfaceIsImplementedAsTheClassNamesIt) {
    const std::wstring box = L"  IBox<T> = interface\r\n    procedure Put(Item: T);\r\n  end;\r\n";
    const auto text = After(Unit(box + L"  TB = class(TObject)\r\n  end;\r\n"), [&] {
        InsertInterfaceMembers(Editor, dynamic_cast<TClassItem&>(M.Item(L"TB")), L"IBox<Byte>");
    });
    EXPECT_EQ(
        text,
        Unit(box + L"  TB = class(TObject, IBox<Byte>)\r\n  private\r\n    procedure Put(Item: Byte);\r\n  end;\r\n",
             L"procedure TB.Put(Item: Byte);\r\nbegin\r\n\r\nend;\r\n\r\n"))
        << Utf8(text);
}

TEST_F(PasteMembers, AClassKeepsTheInterfaceThatItNamesFirst) {
    const std::wstring type = L"  TB = class(%s)\r\n  end;\r\n";
    const auto change = [&] { Editor.ChangeAncestor(dynamic_cast<TClassItem&>(M.Item(L"TB")), L"TBase"); };
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {{L"IDisposable", L"TBase, IDisposable"},
                                                               {L"TItem, IRun", L"TBase, IRun"},
                                                               {L"Item, IRun", L"TBase, IRun"}};
    for (auto& [before, after] : cases)
        EXPECT_EQ(After(Unit(Format(type, before)), change), Unit(Format(type, after)));
}

TEST_F(PasteMembers, AnInterfaceThatIsImplementedKeepsItsMembers) {
    const std::wstring run = L"  IRun = interface\r\n    { Runs }\r\n    procedure Run;\r\n  end;\r\n";
    const std::wstring body = L"procedure TB.Run;\r\nbegin\r\nend;\r\n\r\n";
    for (const std::wstring members : {L"", L"    procedure Run;\r\n"}) {
        const auto text = After(
            Unit(run + L"  TB = class(TObject)\r\n" + members + L"  end;\r\n", members.empty() ? L"" : body),
            [&] { DropEntities(Editor, M.Item(L"IRun"), M.Item(L"TB"), {&M.Item(L"Run")}, true); });
        EXPECT_NE(text.find(run + L"  TB = class(TObject, IRun)\r\n"), text.npos) << Utf8(text);
    }
}

TEST_F(PasteMembers, AConstructorServesNoInterface) {
    const auto copy = Copied(Unit(L"  IMake = interface\r\n    procedure Create(A: Byte);\r\n  end;\r\n"), L"IMake",
                             {L"Create"});
    const auto text = Pasted(Unit(L"  TB = class(TObject)\r\n    constructor Create;\r\n  end;\r\n",
                                  L"constructor TB.Create;\r\nbegin\r\nend;\r\n\r\n"),
                             L"TB", copy);
    EXPECT_NE(text.find(L"    procedure IMake.Create = DoCreate;\r\n    constructor Create;\r\n"), text.npos)
        << Utf8(text);
}

TEST_F(PasteMembers, InterfacesGetNoPropertiesOfFields) {
    const std::wstring a = L"  TA = class\r\n  private\r\n    FOne, FTwo: Byte;\r\n    function GetTwo: Byte;\r\n"
                           L"  public\r\n    property One: Byte read FOne;\r\n    property Two: Byte read GetTwo;\r\n"
                           L"  end;\r\n";
    const auto copy = Copied(Unit(a, L"function TA.GetTwo: Byte;\r\nbegin\r\nend;\r\n\r\n"), L"TA", {L"One", L"Two"});
    EXPECT_EQ(Pasted(Unit(L"  IA = interface\r\n  end;\r\n"), L"IA", copy),
              Unit(L"  IA = interface\r\n    function GetTwo: Byte;\r\n    property Two: Byte read GetTwo;\r\n"
                   L"  end;\r\n"));
}

TEST_F(PasteMembers, OtherObjectsKeepTheirMembers) {
    const std::wstring a = L"  TA = class\r\n    procedure Add;\r\n  end;\r\n";
    const std::wstring body =
        L"procedure TA.Add;\r\nbegin\r\n  List.Add(TList.Add);\r\n  Self.Add;\r\n  Add;\r\nend;\r\n\r\n";
    const auto text = Pasted(Unit(a, body), L"TA", Copied(Unit(a, body), L"TA", {L"Add"}));
    EXPECT_NE(text.find(L"procedure TA.Add1;\r\nbegin\r\n  List.Add(TList.Add);\r\n  Self.Add1;\r\n  Add1;\r\nend;"),
              text.npos)
        << Utf8(text);
}

TEST_F(PasteMembers, NumbersStandBeforeTypeParameters) {
    const std::wstring a = L"  TA = class\r\n    procedure Put<T>(A: T);\r\n    property Size;\r\n  end;\r\n";
    const auto text = Pasted(Unit(a), L"TA", Copied(Unit(a), L"TA", {L"Put<T>", L"Size"}));
    EXPECT_NE(
        text.find(L"    procedure Put1<T>(A: T);\r\n    procedure Put<T>(A: T);\r\n    property Size;\r\n  end;\r\n"),
        text.npos)
        << Utf8(text);
}

TEST_F(PasteMembers, TypesComeWithTheirImplementations) {
    const std::wstring a = L"  TA = class\r\n    procedure Run; // r\r\n  end;\r\n",
                       body = L"procedure TA.Run;\r\nbegin\r\nend;\r\n\r\n";
    M.Open(Unit(a, body));
    const auto copy = CopyToStrings(Editor, {copyClass, &M.Item(L"TA"), {&M.Item(L"TA")}});
    static_cast<TPascalEditorOptions&>(Editor.Options).PasteClassInsertsType = false;
    EXPECT_EQ(After(Unit(a, body), [&] { PasteLines(Editor, M.Module.get(), M.Module.get(), copy); }),
              Unit(a + L"\r\n  TA1 = class\r\n    procedure Run; // r\r\n  end;\r\n",
                   body + L"procedure TA1.Run;\r\nbegin\r\nend;\r\n\r\n"));
}

// The compiler reads a unit from its top.
TEST_F(PasteMembers, TypesComeBackToWhereOthersKnowThem) {
    const std::wstring list = L"  TList = class\r\n    FFirst: TNode;\r\n  end;\r\n\r\n";
    const std::wstring above[] = {
        // named by an ancestor's descendant, a field, a type without an item
        L"  TNode¦ = class\r\n    FName: string;\r\n  end;\r\n\r\n  TLeaf = class(TNode)\r\n  end;\r\n",
        L"  TNode¦ = record\r\n    Name: string;\r\n  end;\r\n\r\n" + list,
        L"  TNode¦ = class\r\n    FName: string;\r\n  end;\r\n\r\n  TNodes = array of TNode;\r\n",
        L"  TBox¦<T> = class\r\n    FItem: T;\r\n  end;\r\n\r\n  TNumbers = class(TBox<Integer>)\r\n  end;\r\n",
        // it needs others, which need it
        L"  TNode = class;\r\n" + list + L"  TNode¦ = class\r\n    FOwner: TList;\r\n  end;\r\n",
        L"  PNode = ^TNode;\r\n\r\n  TNode¦ = record\r\n    Next: PNode;\r\n  end;\r\n",
        // a comment goes on between them
        L"  TRows = array of Byte;   { first the rows,\r\n    then the columns }\r\n\r\n"
        L"  TNode¦ = class\r\n    FName: string;\r\n  end;\r\n\r\n" +
            list,
        // the forward declaration of another stays above its class
        L"  TNode = class;\r\n  TNotice¦ = procedure(Sender: TNode) of object;\r\n  TNode = class\r\n"
        L"    FNotice: TNotice;\r\n  end;\r\n",
        // nobody names it, but it names another
        L"  TA = class\r\n  end;\r\n\r\n  TNotice = procedure(Sender: TObject) of object;\r\n\r\ntype\r\n"
        L"  TNode¦ = class\r\n    FNotice: TNotice;\r\n  end;\r\n"};
    for (auto& types : above) {
        M.Open(Unit(types));
        const auto text = M.Host.Text();
        Editor.CutEntity();
        EXPECT_NE(M.Host.Text(), text);
        M.Host.EnsureModuleCurrent();
        PasteFromClipboard(Editor, M.Module.get(), M.Module.get());
        EXPECT_EQ(M.Host.Text(), text) << Utf8(M.Host.Text());
    }
}

TEST_F(PasteMembers, TypesComeBackToTheirPartOfTheModule) {
    const std::wstring type = L"  TA¦ = class\r\n    FX: Byte;\r\n  end;\r\n",
                       hidden = L"type\r\n  TB = class\r\n    procedure Run;\r\n  end;\r\n\r\n"
                                L"procedure TB.Run;\r\nbegin\r\nend;\r\n\r\n";
    for (auto text :
         {Unit(type, hidden),
          L"unit U;\r\n\r\ninterface\r\n\r\nuses Lib;\r\n\r\ntype\r\n{$IFDEF X}\r\n  TB = Byte;\r\n{$ELSE}\r\n"
          L"  TB = Word;\r\n{$ENDIF}\r\n\r\ntype\r\n" +
              type + L"\r\nimplementation\r\n\r\nend.\r\n",
          L"program P;\r\n\r\ntype\r\n" + type + L"\r\n  TB = class(TA)\r\n  end;\r\n\r\nbegin\r\nend.\r\n"}) {
        const auto pasted = CutAndPasted(text);
        EXPECT_EQ(pasted, text.erase(text.find(L'¦'), 1));
    }
}

TEST_F(PasteMembers, TypesDontNeedTheUnitOfANamesake) {
    struct : TCodeItemModel {
        TTypeLocationList FindTypes(TSourceLanguageKind, std::wstring_view, TCodeItems, TTypeSearch) override {
            TTypeLocationList found;
            found.emplace_back().FileName = L"C:\\a\\Other.pas";
            return found;
        }
    } otherUnits;
    auto text = Unit(L"  TA¦ = class\r\n    Next: TA;\r\n  end;\r\n");
    const auto pasted = CutAndPasted(text);
    EXPECT_EQ(pasted, text.erase(text.find(L'¦'), 1));
}

TEST_F(PasteMembers, TypesComeBackAmongVariablesAndRoutines) {
    const std::wstring type = L"type\r\n  TA¦ = class\r\n    procedure Go(A: Byte);\r\n  end;\r\n\r\n",
                       other = L"type\r\n  TB = class\r\n    procedure Go(A: Byte);\r\n  end;\r\n\r\n",
                       event = L"  TEvent = procedure of object;\r\n\r\n";
    for (const auto& declarations :
         {type + L"// the only one\r\nvar\r\n  A: TA;\r\n\r\nprocedure Go;\r\n\r\n",
          other + type + L"procedure Go(B: Byte; var A: TA);\r\n\r\n" + other,
          L"const\r\n  C = 1;\r\n\r\n" + type + L"const\r\n  D: TA = nil;\r\n\r\n" + other +
              L"  TC = class(TA)\r\n  end;\r\n\r\n",
          L"procedure Go;\r\n\r\ntype\r\n" + event + L"type\r\n  TA¦ = class\r\n    A: TEvent;\r\n  end;\r\n\r\n"}) {
        auto text = L"unit U;\r\n\r\ninterface\r\n\r\nuses Lib;\r\n\r\n" + declarations +
                    L"implementation\r\n\r\nend.\r\n";
        const auto pasted = CutAndPasted(text);
        EXPECT_EQ(pasted, text.erase(text.find(L'¦'), 1));
    }
    auto hidden = L"unit U;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\n" + type +
                  L"var\r\n  A: TA;\r\n\r\nprocedure Go;\r\nvar\r\n  A: TA;\r\nbegin\r\nend;\r\n\r\nend.\r\n";
    const auto pasted = CutAndPasted(hidden);
    EXPECT_EQ(pasted, hidden.erase(hidden.find(L'¦'), 1));
}

TEST_F(PasteMembers, TypesComeAloneWithTheirSection) {
    const std::wstring type = L"type TA¦ = class\r\n  procedure Run;\r\nend;\r\n",
                       body = L"procedure TA.Run;\r\nbegin\r\nend;\r\n\r\n", others = L"  TB = class\r\n  end;\r\n\r\n";
    const std::wstring head = L"unit U;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\n";
    M.Open(head + type + others + body + L"end.\r\n");
    Editor.CutEntity();
    EXPECT_EQ(M.Host.Text(), head + L"type\r\n" + others + L"end.\r\n");
    M.Open(head + L"end.\r\n");
    PasteFromClipboard(Editor, M.Module.get(), M.Module.get());
    EXPECT_EQ(M.Host.Text(),
              head + L"type\r\n  TA = class\r\n    procedure Run;\r\n  end;\r\n\r\n" + body + L"end.\r\n");
}

TEST_F(PasteMembers, FieldsThatShareADeclarationStayForTheOthers) {
    const std::wstring fields = L"    FA, FB: Integer;\r\n";
    M.Open(Unit(L"  TA = class\r\n  private\r\n" + fields +
                L"  public\r\n    property A: Integer read FA;\r\n    property B: Integer read FB;\r\n  end;\r\n"));
    CutToStrings(Editor, {copyMembers, &M.Item(L"TA"), {&M.Item(L"B")}});
    EXPECT_NE(M.Host.Text().find(fields), std::wstring::npos) << Utf8(M.Host.Text());
}

TEST_F(PasteMembers, ACopyLeavesForwardDeclarationsInTheSectionOfTheirClass) {
    struct TMenuUser : TDesktop {
        TMenuUser() { Desktop = this; }
        ~TMenuUser() override { Desktop = Former; }
        TDesktop* const Former = Desktop;
    } menus;
    const std::wstring node = L"  TNode = class\r\n  end;\r\n";
    const std::wstring notice = L"  TNode = class;\r\n  TNotice¦ = procedure(Sender: TNode) of object;\r\n";
    M.Open(Unit(notice + node));
    Editor.CopyEntity();
    Editor.PasteEntity();
    EXPECT_EQ(M.Host.Text(), Unit(L"  TNode = class;\r\n  TNotice = procedure(Sender: TNode) of object;\r\n"
                                  L"  TNotice1 = procedure(Sender: TNode) of object;\r\n" +
                                  node));
}

TEST_F(PasteMembers, BodiesComeBackBelowTheConstantsThatTheyUse) {
    for (const std::wstring above : {L"", L"procedure Go(A: Byte);\r\nbegin\r\nend;\r\n\r\n"}) {
        const auto text = CutAndPasted(
            Unit(L"  TA¦ = class\r\n    procedure Run;\r\n  end;\r\n",
                 above + L"const\r\n  Max = 1;\r\n\r\nprocedure TA.Run;\r\nbegin\r\n  Go(Max);\r\nend;\r\n\r\n"));
        EXPECT_NE(text.find(L"  Max = 1;\r\n\r\nprocedure TA.Run;"), text.npos) << Utf8(text);
    }
}

TEST_F(PasteMembers, TypesBringTheirHeadlines) {
    auto type = [](const std::wstring& name) { return L"  " + name + L" = class\r\n    procedure Run;\r\n  end;\r\n"; };
    auto body = [](const std::wstring& name) {
        return L"{ " + name + L" }\r\n\r\nprocedure " + name + L".Run;\r\nbegin\r\nend;\r\n\r\n";
    };
    const auto text = Unit(type(L"TA") + L"\r\n" + type(L"TB¦"), body(L"TA") + body(L"TB"));
    EXPECT_EQ(CutAndPasted(text), Unit(type(L"TA") + L"\r\ntype\r\n" + type(L"TB"), body(L"TA") + body(L"TB")));
    M.Open(text);
    Editor.CopyEntity();
    Editor.PasteEntity();
    EXPECT_NE(M.Host.Text().find(body(L"TA") + body(L"TB") + body(L"TB1") + L"end."), std::wstring::npos)
        << Utf8(M.Host.Text());

    const auto pasted = After(Unit(L"", L"{ TB }\r\n\r\n"),
                              [&] { PasteFromClipboard(Editor, M.Module.get(), M.Module.get()); });
    EXPECT_EQ(pasted.find(L"{ TB }"), pasted.rfind(L"{ TB }")) << Utf8(pasted);
}

TEST_F(PasteMembers, ACutProcedureComesBackBelowTheConstantsThatItUses) {
    const std::wstring run = L"const\r\n  Max = 1;\r\n\r\nprocedure Run¦;\r\nbegin\r\n  Go(Max);\r\nend;\r\n\r\n";
    for (const auto& source : {L"program p;\r\nuses Lib;\r\n" + run + L"begin\r\n  Run;\r\nend.\r\n",
                               L"unit u;\r\ninterface\r\nimplementation\r\n" + run + L"end.\r\n"}) {
        const auto text = CutAndPasted(source);
        EXPECT_NE(text.find(L"  Max = 1;\r\n\r\nprocedure Run;"), text.npos) << Utf8(text);
    }
}

TEST_F(PasteMembers, TheFirstCodeOfAFormComesBackBelowItsResource) {
    const std::wstring form =
        L"unit U;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\nuses Lib;\r\n\r\n{$R *.dfm}\r\n\r\n";
    for (const std::wstring code :
         {L"procedure Run¦;\r\nbegin\r\nend;\r\n\r\n",
          L"type\r\n  TA¦ = class\r\n    procedure Run;\r\n  end;\r\n\r\nprocedure TA.Run;\r\nbegin\r\nend;\r\n\r\n"}) {
        auto text = form + code + L"end.\r\n";
        const auto pasted = CutAndPasted(text);
        EXPECT_EQ(pasted, text.erase(text.find(L'¦'), 1));
    }
}

TEST_F(PasteMembers, ACutProcedureKeepsItsNameBesideThatOfAnotherBranch) {
    const auto text = CutAndPasted(
        Unit(L"  TA = class\r\n  end;\r\n",
             L"{$IFDEF A}\r\nprocedure Run¦;\r\nbegin\r\n  Load('Run');\r\nend;\r\n{$ELSE}\r\n"
             L"procedure Run;\r\nbegin\r\n  Stop;\r\nend;\r\n{$ENDIF}\r\n"));
    EXPECT_NE(text.find(L"procedure Run;\r\nbegin\r\n  Load('Run');"), text.npos) << Utf8(text);
}

TEST_F(PasteMembers, AProcedureBringsItsBodiesInAllBranches) {
    const std::wstring heading = L"procedure Run;\r\nbegin\r\n";
    const auto bodies = L"{$IFDEF A}\r\n" + heading + L"  Load;\r\nend;\r\n{$ELSE}\r\n" + heading +
                        L"  Stop;\r\nend;\r\n{$ENDIF}\r\n\r\n";
    const auto text = CutAndPasted(Unit(L"  TA = class\r\n  end;\r\n\r\nprocedure Run¦;\r\n", bodies));
    EXPECT_NE(text.find(bodies), text.npos) << Utf8(text);
    EXPECT_EQ(ErrorOf([&] { PasteFromClipboard(Editor, &M.Item(L"TA"), &M.Item(L"TA")); }),
              L"Run has more than one implementation and can't become a method");
}

TEST_F(PasteMembers, ACopiedProcedureGetsANameOfItsOwn) {
    const auto text = Unit(L"  TA = class\r\n  end;\r\n",
                           L"procedure Run¦(A: Byte);\r\nbegin\r\n  Run(A - 1);\r\nend;\r\n\r\n");
    M.Open(text);
    Editor.CopyEntity();
    Editor.PasteEntity();
    EXPECT_NE(M.Host.Text().find(L"procedure Run1(A: Byte);\r\nbegin\r\n  Run1(A - 1);\r\nend;"), text.npos)
        << Utf8(M.Host.Text());
}

TEST_F(PasteMembers, AProcedureThatWrapsAnObjectLeavesItsMethods) {
    const std::wstring body = L";\r\nbegin\r\n  TheLogger.Flush;\r\nend;\r\n\r\n";
    const auto unit = [&](const std::wstring& procedure) {
        return Unit(L"  TA = class\r\n    procedure Flush;\r\n  end;\r\n",
                    procedure + body + L"procedure TA.Flush;\r\nbegin\r\nend;\r\n\r\n");
    };
    EXPECT_EQ(CutAndPasted(unit(L"procedure Flush¦")), unit(L"procedure Flush"));
    M.Open(unit(L"procedure Flush¦"));
    Editor.CopyEntity();
    Editor.PasteEntity();
    EXPECT_NE(M.Host.Text().find(L"procedure Flush1" + body), std::wstring::npos) << Utf8(M.Host.Text());
}

TEST_F(PasteMembers, ChromesMembersKeepTheirWords) {
    auto unit = [](const std::wstring& copied, const std::wstring& body) {
        return L"namespace N;\r\ninterface\r\ntype\r\n  TA = public class\r\n  public\r\n    method Run(A: Int32 := "
               L"1);\r\n"
               L"    property Size: Double := 3.5; notify;\r\n  end;\r\n  TB = public class\r\n" +
               copied + L"  end;\r\nimplementation\r\n\r\nmethod TA.Run(A: Int32);\r\nbegin\r\nend;\r\n\r\n" + body +
               L"end.\r\n";
    };
    const auto text = unit(L"", L"");
    EXPECT_EQ(Pasted(text, L"TB", Copied(text, L"TA", {L"Run", L"Size"})),
              unit(L"  public\r\n    method Run(A: Int32 := 1);\r\n    property Size: Double := 3.5; notify;\r\n",
                   L"method TB.Run(A: Int32);\r\nbegin\r\nend;\r\n\r\n"));
}

TEST_F(PasteMembers, AreSeenFromTheSamePlacesInTheOtherDialect) {
    const auto delphi = Unit(L"  TA = class\r\n  strict private\r\n    FA: Byte;\r\n  published\r\n"
                             L"    FB: Byte;\r\n  end;\r\n  TC = class\r\n  end;\r\n");
    const std::wstring chrome = L"namespace N;\r\ninterface\r\ntype\r\n  TA = class\r\n  assembly\r\n    FA: Byte;\r\n"
                                L"  assembly or protected\r\n    FB: Byte;\r\n  end;\r\n  TC = class\r\n  end;\r\n"
                                L"implementation\r\nend.\r\n";
    auto fields = [](const wchar_t* first, const wchar_t* second) {
        return Format(L"  TC = class\r\n  %s\r\n    FA: Byte;\r\n  %s\r\n    FB: Byte;\r\n", first, second);
    };
    const auto inChrome = Pasted(chrome, L"TC", Copied(delphi, L"TA", {L"FA", L"FB"}));
    EXPECT_NE(inChrome.find(fields(L"private", L"public")), std::wstring::npos) << Utf8(inChrome);
    const auto inDelphi = Pasted(delphi, L"TC", Copied(chrome, L"TA", {L"FA", L"FB"}));
    EXPECT_NE(inDelphi.find(fields(L"private", L"protected")), std::wstring::npos) << Utf8(inDelphi);
    const auto inTheSame = Pasted(chrome, L"TC", Copied(chrome, L"TA", {L"FA", L"FB"}));
    EXPECT_NE(inTheSame.find(fields(L"assembly", L"assembly or protected")), std::wstring::npos) << Utf8(inTheSame);
}

TEST_F(PasteMembers, ProceduresBecomeMethods) {
    M.Open(Unit(L"  TA = class\r\n  end;\r\n", L"{ r }\r\nprocedure Run(A: Integer); begin Inc(A); end;\r\n\r\n"));
    const auto copy = CopyToStrings(Editor, {copyModule, M.Module.get(), {&M.Item(L"Run")}});
    const auto text = After(Unit(L"  TA = class\r\n  end;\r\n"),
                            [&] { PasteLines(Editor, &M.Item(L"TA"), &M.Item(L"TA"), copy); });
    EXPECT_EQ(text, Unit(L"  TA = class\r\n  private\r\n    { r }\r\n    procedure Run(A: Integer);\r\n  end;\r\n",
                         L"procedure TA.Run(A: Integer); begin Inc(A); end;\r\n\r\n"));
}

TEST_F(PasteMembers, MethodsKeepTheCommentsOfTheirProcedures) {
    const std::wstring type = L"  TA = class\r\n  end;\r\n", heading = L"function Run: Byte{Word}; // r\r\n";
    const auto text = After(Unit(type + heading, L"function Run: Byte;\r\nbegin\r\nend;\r\n\r\n"),
                            [&] { DropEntities(Editor, *M.Module, M.Item(L"TA"), {&M.Item(L"Run")}, true); });
    EXPECT_NE(text.find(L"    " + heading), text.npos) << Utf8(text);
}

TEST_F(PasteMembers, SortingLosesNothing) {
    const TMemberSorters sorters;
    const auto sorted = After(Unit(L"  TA = class\r\n"
                                   L"  private { own }\r\n"
                                   L"    procedure B;   // b\r\n"
                                   L"    {$IFDEF X}\r\n"
                                   L"    procedure Z;\r\n"
                                   L"    procedure Y;\r\n"
                                   L"    {$ENDIF}\r\n"
                                   L"\r\n"
                                   L"    // about a\r\n"
                                   L"    procedure A;\r\n"
                                   L"    FX: Integer;\r\n"
                                   L"    // last\r\n"
                                   L"  end;\r\n"),
                              [&] { Editor.SortClasses({&M.Item(L"TA")}); });
    EXPECT_EQ(sorted, Unit(L"  TA = class\r\n"
                           L"  private { own }\r\n"
                           L"    FX: Integer;\r\n"
                           L"\r\n"
                           L"    // about a\r\n"
                           L"    procedure A;\r\n"
                           L"    procedure B;   // b\r\n"
                           L"    {$IFDEF X}\r\n"
                           L"    procedure Z;\r\n"
                           L"    procedure Y;\r\n"
                           L"    {$ENDIF}\r\n"
                           L"    // last\r\n"
                           L"  end;\r\n"));
}

TEST_F(PasteMembers, RegionsAreSortedAsTheOptionsSay) {
    const TMemberSorters sorters;
    auto& options = PascalSortingOptions();
    const TKeptOptions kept(options);
    auto sorted = [&](TRegionSortPosition position, bool inside) {
        options.RegionPosition = position;
        options.SortInRegions = inside;
        return After(Unit(L"  TA = class\r\n"
                          L"    Button: TButton;\r\n"
                          L"  private FX: Integer; // x\r\n"
                          L"  public\r\n"
                          L"    procedure A;\r\n"
                          L"    {$REGION 'r'}\r\n"
                          L"    procedure Z;\r\n"
                          L"    procedure Y;   // y\r\n"
                          L"    {$ENDREGION}\r\n"
                          L"    const // limits\r\n"
                          L"      Max = 1;\r\n"
                          L"  end;\r\n"),
                     [&] { Editor.SortClasses({&M.Item(L"TA")}); });
    };
    const std::wstring own = L"  private\r\n    FX: Integer; // x\r\n  public\r\n  const\r\n    // limits\r\n"
                             L"      Max = 1;\r\n    procedure A;\r\n";
    EXPECT_EQ(sorted(rspRegionsTop, false),
              Unit(L"  TA = class\r\n    Button: TButton;\r\n  public\r\n    {$REGION 'r'}\r\n    procedure Z;\r\n"
                   L"    procedure Y;   // y\r\n    {$ENDREGION}\r\n" +
                   own + L"  end;\r\n"));
    EXPECT_EQ(sorted(rspRegionsBottom, true),
              Unit(L"  TA = class\r\n    Button: TButton;\r\n" + own +
                   L"    {$REGION 'r'}\r\n    procedure Y;   // y\r\n    procedure Z;\r\n    {$ENDREGION}\r\n"
                   L"  end;\r\n"));
}

TEST_F(PasteMembers, LocalVariablesAreLaidOut) {
    const std::wstring heading = L"procedure Run;\r\nvar\r\n", body = L"begin\r\nend;\r\n\r\n";
    auto normalized = [&](const std::wstring& variables) {
        const auto text = After(Unit(L"  TA = class\r\n  end;\r\n", heading + variables + body),
                                [&] { Editor.NormalizeLocalVarsOfSelection({&M.Item(L"Run")}); });
        const size_t from = text.find(heading) + heading.size();
        return text.substr(from, text.find(body) - from);
    };
    auto& options = PascalSortingOptions();
    const TKeptOptions kept(options);
    const std::wstring variables = L"  B, A: Integer; // b\r\n  S: string = 'x'; C: Integer;\r\n";
    EXPECT_EQ(normalized(variables), L"  A: Integer;\r\n  B: Integer; // b\r\n  C: Integer;\r\n  S: string = 'x';\r\n");
    EXPECT_EQ(normalized(L"  P: PByte;\r\n  A: Byte absolute P;\r\n"), L"  P: PByte;\r\n  A: Byte absolute P;\r\n");
    EXPECT_EQ(normalized(L"  B: Byte;\r\n  { a } A[\r\n"), L"  B: Byte;\r\n  { a } A[\r\n");   // he is typing it
    const std::wstring commented = L"  First,   // where it begins\r\n  Last,    // where it ends\r\n  I: Integer;\r\n";
    EXPECT_EQ(normalized(commented), commented);
    options.VarNormalizeMode = vnmCombineVars;
    options.AlignVarsInColumns = true;
    EXPECT_EQ(normalized(commented + L"  K: Byte;\r\n"), commented + L"  K: Byte;\r\n");
    EXPECT_EQ(normalized(variables), L"  A, C: Integer;\r\n  B   : Integer; // b\r\n  S   : string = 'x';\r\n");
    EXPECT_EQ(normalized(L"  A  : Byte{Word};\r\n  BB: Byte;\r\n"), L"  A : Byte{Word};\r\n  BB: Byte;\r\n");

    const std::wstring conditional = L"  B: Word;\r\n{$IFDEF X}\r\n  A: Byte;\r\n{$ENDIF}\r\n  C: Char;\r\n";
    User.Answers = {TAnswer::No, TAnswer::Yes};
    EXPECT_EQ(normalized(conditional), conditional);
    EXPECT_EQ(normalized(conditional), L"  A: Byte;\r\n  B: Word;\r\n  C: Char;\r\n");
}

TEST(Operators, AreDeclared) {
    EXPECT_EQ(OperatorDeclaration(DelphiOperators()[16], L"TVec"), L"class operator Add(A, B: TVec): TVec;");
    EXPECT_EQ(OperatorDeclaration(DelphiOperators()[10], L"TVec"), L"class operator Equal(A, B: TVec): Boolean;");
    EXPECT_EQ(OperatorDeclaration(DelphiOperators()[0], L"TVec"), L"class operator Implicit(A: TVec): TVec;");
}

TEST_F(PasteMembers, ADelegateBecomesWhatTheUserWants) {
    struct TMenuUser : TDesktop {
        TMenuUser() { Desktop = this; }
        ~TMenuUser() override { Desktop = Former; }
        TAction* PopupOnScreen(std::optional<TPoint>, const TMenu& menu) override {
            return menu.at(size_t(Choice)).Action;
        }
        TDesktop* const Former = Desktop;
        int Choice = 0;
    } menus;
    const std::wstring type = L"  TB = class\r\n    FName: string;\r\n  end;\r\n";
    auto pasted = [&](const std::wstring& declaration, int choice, bool ontoType) {
        M.Open(Unit(declaration));
        const auto copy = CopyToStrings(Editor, {copyModule, M.Module.get(), {&M.Item(L"TDone")}});
        menus.Choice = choice;
        return After(Unit(type), [&] {
            TCodeItem* target = ontoType ? &M.Item(L"TB") : M.Module.get();
            PasteLines(Editor, target, target, copy);
        });
    };
    const std::wstring delegate = L"  TDone = procedure(Sender: TObject; Count: Integer) of object;\r\n",
                       pointer = L"  TDone = function(Count: Integer): Boolean;\r\n";
    EXPECT_NE(pasted(delegate, 0, true).find(L"    property OnDone: TDone read FOnDone write FOnDone;\r\n"),
              std::wstring::npos);
    EXPECT_NE(pasted(delegate, 1, true).find(L"(Sender: TObject; Count: Integer);\r\n"), std::wstring::npos);
    EXPECT_NE(pasted(pointer, 0, false).find(L"(Count: Integer): Boolean;\r\nbegin"), std::wstring::npos);
    EXPECT_NE(pasted(pointer, 1, false).find(pointer), std::wstring::npos);
}

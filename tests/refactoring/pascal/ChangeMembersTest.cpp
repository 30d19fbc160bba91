#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "OrvelFixture.h"
#include "shared/MessageServer.h"
#include "ui/Desktop.h"

// Members that are changed, moved, converted, renamed and deleted, with what belongs to them.
class ChangeMembers : public TOrvelFixture {
protected:
    struct TCase {
        const char* Name;
        std::function<void()> Command;
        std::wstring Types, Bodies;   // of the unit after it
    };
    void Check(const std::wstring& types, const std::wstring& bodies, const std::vector<TCase>& cases) {
        for (auto& c : cases) {
            SCOPED_TRACE(c.Name);
            EXPECT_EQ(After(Unit(types, bodies), c.Command), Unit(c.Types, c.Bodies));
        }
    }
    TMethodItem& Method(std::wstring_view name) { return dynamic_cast<TMethodItem&>(M.Item(name)); }
    static std::wstring Body(const std::wstring& heading, const std::wstring& statements) {
        return heading + L"\r\nbegin\r\n" + statements + L"end;\r\n\r\n";
    }
};

TEST_F(ChangeMembers, UnwrapDeclarations) {
    auto unwrapped = [&](const std::wstring& declaration) {
        return After(Unit(L"  TA = class\r\n" + declaration + L"\r\n  end;\r\n"),
                     [&] { Editor.UnwrapDeclarations({&M.Item(L"Run")}); });
    };
    EXPECT_EQ(unwrapped(L"    procedure Run(A: string = '//';   // first\r\n      B: Byte); // run"),
              Unit(L"  TA = class\r\n    procedure Run(A: string = '//';   { first } B: Byte); // run\r\n  end;\r\n"));
}

TEST_F(ChangeMembers, TakeTheirCommentsAlong) {
    const std::wstring types = L"  TA = class\r\n"
                               L"  private\r\n"
                               L"    // How many\r\n"
                               L"    FCount: Integer;   // from 0\r\n"
                               L"    FName: string;\r\n"
                               L"  public\r\n"
                               L"    procedure Draw;\r\n"
                               L"  end;\r\n";
    Check(types, L"",
          {{"visibility", [&] { Editor.ChangeVisibility({&M.Item(L"FCount")}, scStrictProtected); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    FName: string;\r\n"
            L"  protected\r\n"
            L"    // How many\r\n"
            L"    FCount: Integer;   // from 0\r\n"
            L"  public\r\n"
            L"    procedure Draw;\r\n"
            L"  end;\r\n"},
           {"class variable", [&] { Editor.SetFieldKind({&M.Item(L"FCount")}, fkStatic); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    FName: string;\r\n"
            L"  class var\r\n"
            L"    // How many\r\n"
            L"    FCount: Integer;   // from 0\r\n"
            L"  public\r\n"
            L"    procedure Draw;\r\n"
            L"  end;\r\n"},
           {"delete", [&] { DeleteMembers(Editor, {&M.Item(L"FCount")}); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    FName: string;\r\n"
            L"  public\r\n"
            L"    procedure Draw;\r\n"
            L"  end;\r\n"}});
}

TEST_F(ChangeMembers, CanShareALineWithTheirSection) {
    const std::wstring others =
        L"    class var FCount: Integer;\r\n    FSize: Integer;\r\n    procedure Run;\r\n  end;\r\n";
    Editor.Options.CommentEntityText = L"";
    Check(L"  TA = class\r\n    const Max = 100;\r\n" + others, L"",
          {{"delete the only one", [&] { DeleteMembers(Editor, {&M.Item(L"Max")}); }, L"  TA = class\r\n" + others},
           {"delete one of two", [&] { DeleteMembers(Editor, {&M.Item(L"FCount")}); },
            L"  TA = class\r\n    const Max = 100;\r\n    class var\r\n    FSize: Integer;\r\n    procedure Run;\r\n"
            L"  end;\r\n"},
           {"comment", [&] { Editor.CommentMembers({&M.Item(L"Max")}); },
            L"  TA = class\r\n//  const\r\n//  Max = 100;\r\n" + others}});
    Check(L"  TA = record\r\n    class var FCount: Integer;\r\n  public\r\n    X: Integer;\r\n  end;\r\n", L"",
          {{"delete the first of a record", [&] { DeleteMembers(Editor, {&M.Item(L"FCount")}); },
            L"  TA = record\r\n  public\r\n    X: Integer;\r\n  end;\r\n"}});
}

TEST_F(ChangeMembers, MethodsOfHelpersHaveBodies) {
    const std::wstring types =
        L"  TH = class helper for TStrings\r\n    procedure Load(const Name: string);\r\n  end;\r\n";
    const auto bodies = Body(L"procedure TH.Load(const Name: string);", L"  Add(Name);\r\n");
    Dialog = [](TEditable& item) { static_cast<TMethodItem&>(item).Parameters = L"const Name: string; Max: Integer"; };
    Check(types, bodies,
          {{"edit", [&] { Editor.EditEntity(M.Item(L"Load")); },
            L"  TH = class helper for TStrings\r\n    procedure Load(const Name: string; Max: Integer);\r\n  end;\r\n",
            Body(L"procedure TH.Load(const Name: string; Max: Integer);", L"  Add(Name);\r\n")},
           {"cut and paste",
            [&] {
                const auto text = CutToStrings(Editor, {copyMembers, &Class(L"TH"), {&M.Item(L"Load")}});
                M.Open(M.Host.Text());
                PasteLines(Editor, &Class(L"TH"), &Class(L"TH"), text);
            },
            types, bodies}});
}

// As old sources have it, and other compilers
TEST_F(ChangeMembers, KeepWhatTheyDontKnow) {
    const std::wstring types = L"  TA = object\r\n"
                               L"    procedure Run; {$IFDEF FAST} inline; {$ENDIF}\r\n"
                               L"    procedure Draw;\r\n"
                               L"  end;\r\n"
                               L"  TB = record\r\n"
                               L"    Size: Integer; { in bytes,\r\n"
                               L"      from 0 }\r\n"
                               L"    Name: string[10]\r\n"
                               L"  end;\r\n"
                               L"  TC = class(TObject);\r\n";
    const auto bodies = Body(L"procedure TA.Run;", L"  Go;\r\n");
    auto with = [&](const std::wstring& old, const std::wstring& text) {
        auto changed = types;
        return changed.replace(types.find(old), old.size(), text);
    };
    Dialog = {};
    Check(types, bodies,
          {{"edit", [&] { Editor.EditEntity(M.Item(L"Run")); }, types, bodies},
           {"rename", [&] { Editor.RenameEntity(M.Item(L"TC"), L"TC", L"TD"); }, with(L"TC", L"TD"), bodies},
           {"up",
            [&] {
                M.Host.SetCursorPos({M.Item(L"Name").LineNr, 6});
                Editor.MoveUp();
            },
            with(L"    Size: Integer; { in bytes,\r\n"
                 L"      from 0 }\r\n"
                 L"    Name: string[10]\r\n",
                 L"    Name: string[10];\r\n"
                 L"    Size: Integer; { in bytes,\r\n"
                 L"      from 0 }\r\n"),
            bodies},
           {"add",
            [&] {
                Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Visibility = scPublic; };
                Editor.AddMemberToClass(Class(L"TB"), ckField, L"X");
            },
            with(L"string[10]\r\n", L"string[10];\r\n    X: Integer;\r\n"), bodies}});
    M.Open(Unit(types, bodies));
    EXPECT_EQ(ErrorOf([&] { Editor.ConvertMember(Class(L"TB"), M.Item(L"Name"), ckProperty); }),
              L"Cannot convert field \"Name\": its type has no name.");
    M.Open(Unit(L"  TA = class\r\n    Size: Integer deprecated;\r\n  end;\r\n"));
    EXPECT_EQ(ErrorOf([&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckProperty); }),
              L"Cannot convert field \"Size\": it is marked \"deprecated\".");
}

// "read" is a method here and a word of properties there.
TEST_F(ChangeMembers, NamesCanBeDirectivesElsewhere) {
    const std::wstring types = L"  TA = class\r\n"
                               L"    Index: Integer;\r\n"
                               L"    function Read(): Integer; virtual;\r\n"
                               L"    property Size: Integer read Read;\r\n"
                               L"    property Item: Integer index 5 read FItem;\r\n"
                               L"  end;\r\n";
    const auto bodies = Body(L"function TA.Read(): Integer;", L"  Index := Index + Read();\r\n  Read;\r\n");
    Check(types, bodies,
          {{"method", [&] { Editor.RenameEntity(M.Item(L"Read"), L"Read", L"Fetch"); },
            L"  TA = class\r\n"
            L"    Index: Integer;\r\n"
            L"    function Fetch(): Integer; virtual;\r\n"
            L"    property Size: Integer read Fetch;\r\n"
            L"    property Item: Integer index 5 read FItem;\r\n"
            L"  end;\r\n",
            Body(L"function TA.Fetch(): Integer;", L"  Index := Index + Fetch();\r\n  Fetch;\r\n")},
           {"field", [&] { Editor.RenameEntity(M.Item(L"Index"), L"Index", L"Place"); },
            L"  TA = class\r\n"
            L"    Place: Integer;\r\n"
            L"    function Read(): Integer; virtual;\r\n"
            L"    property Size: Integer read Read;\r\n"
            L"    property Item: Integer index 5 read FItem;\r\n"
            L"  end;\r\n",
            Body(L"function TA.Read(): Integer;", L"  Place := Place + Read();\r\n  Read;\r\n")}});
}

TEST_F(ChangeMembers, AnInheritedMethodKeepsItsName) {
    Editor.GetRippleRenameOptions().MethodRenameScope = mrsModule;
    auto types = [](const std::wstring& name) {
        return L"  TA = class(TList)\r\n    procedure " + name + L";\r\n  end;\r\n" +
               L"  TB = class(TA)\r\n    procedure Go;\r\n  end;\r\n";
    };
    auto bodies = [](const std::wstring& name) {
        return Body(L"procedure TA." + name + L";", L"  inherited Sort;\r\n") +
               Body(L"procedure TB.Go;", L"  inherited " + name + L";\r\n");
    };
    Check(types(L"Sort"), bodies(L"Sort"),
          {{"rename", [&] { Editor.RenameEntity(M.Item(L"Sort"), L"Sort", L"Order"); }, types(L"Order"),
            bodies(L"Order")}});
}

TEST_F(ChangeMembers, OtherObjectsKeepTheNamesOfTheirMembers) {
    struct {
        TPascalMemberRenameScope Scope;
        const wchar_t *OfOther, *Uses;   // what TOther.Add is called then, and who calls what
    } cases[] = {
        {mrsClass, L"Add",
         L"FList.Add; FOther.Add; TOther.Add; FSame.Put; Each.Put; Node.Put; Self.Put; Shared.Put; Many.Add; "
         L"TMany(Each).Add; (Each as TMany).Add; TA(Each).Put; (Each as TA).Put; "
         L"with FSame, FOther do Add; with FOther, Each do Put; with FList do Put; with (Each as TOther) do Add; "
         L"FLines.Add; More.Add; try except on E: EList do E.Add; end; Boxed.Put;"},
        {mrsModule, L"Put",
         L"FList.Add; FOther.Put; TOther.Put; FSame.Put; Each.Put; Node.Put; Self.Put; Shared.Put; Many.Add; "
         L"TMany(Each).Add; (Each as TMany).Add; TA(Each).Put; (Each as TA).Put; "
         L"with FSame, FOther do Put; with FOther, Each do Put; with FList do Put; with (Each as TOther) do Put; "
         L"FLines.Add; More.Add; try except on E: EList do E.Add; end; Boxed.Put;"},
    };
    auto unit = [](const std::wstring& name, const std::wstring& ofOther, const std::wstring& uses) {
        return Unit(L"  TOther = class\r\n    procedure " + ofOther +
                        L";\r\n  end;\r\n  TBox<T> = class\r\n    Boxed: T;\r\n  end;\r\n  "
                        L"TA = class(TBox<TA>)\r\n    FList: TList;\r\n    FLines: Classes.TStrings;\r\n    "
                        L"FOther: TOther;\r\n    FSame: TA;\r\n"
                        L"    procedure " +
                        name +
                        L";\r\n  end;\r\n  PA = ^TA;\r\n  TB = class(TA)\r\n  end;\r\n  TMany = class(TList)\r\n  "
                        L"end;\r\n  TMore<T> = class(TList)\r\n  end;\r\n",
                    Body(L"procedure TA." + name + L"; var Each: TB; Node: PA; Many: TMany; More: TMore<Byte>;",
                         L"  " + uses + L"\r\n"));
    };
    const std::wstring before =
        L"FList.Add; FOther.Add; TOther.Add; FSame.Add; Each.Add; Node.Add; Self.Add; Shared.Add; Many.Add; "
        L"TMany(Each).Add; (Each as TMany).Add; TA(Each).Add; (Each as TA).Add; "
        L"with FSame, FOther do Add; with FOther, Each do Add; with FList do Add; with (Each as TOther) do Add; "
        L"FLines.Add; More.Add; try except on E: EList do E.Add; end; Boxed.Add;";
    for (auto& [scope, ofOther, uses] : cases) {
        Editor.GetRippleRenameOptions().MethodRenameScope = scope;
        EXPECT_EQ(After(unit(L"Add", L"Add", before),
                        [&] { Editor.RenameEntity(*Class(L"TA").FindChild(L"Add", {ckMethod}), L"Add", L"Put"); }),
                  unit(L"Put", ofOther, uses));
    }
}

TEST_F(ChangeMembers, AnObjectIsToldByTheNamesThatLeadToIt) {
    const std::wstring types =
        L"  TNode = class\r\n    Lines: TA;\r\n    Names: TStrings;\r\n  end;\r\n"
        L"  TA = class\r\n    Memo: TMemo;\r\n    Lines: TStrings;\r\n    Next: TA;\r\n"
        L"    Node: TNode;\r\n    All: TList<TA>;\r\n    procedure %0:s;\r\n    function Texts: TStrings;\r\n"
        L"    function Twin: TA;\r\n  end;\r\n";
    // A unit that is used here may use this one.
    const std::wstring bodies =
        L"uses Guests;\r\n\r\n"
        L"procedure TA.%0:s; var Guest: TGuest; Excel: OleVariant;\r\nbegin\r\n"
        L"  Memo.Lines.Add; Self.Memo.Lines.Add; Next.Lines.Add; Memo.Items[0].Parts.Add;\r\n"
        L"  Node.Names.Add; Excel.Books.Add; with Node do Names.Add;\r\n"
        L"  Next.Next.%0:s; Self.Next.%0:s; Node.Lines.%0:s; with Node do Lines.Next.%0:s;\r\n"
        L"  All.First.%0:s; All[0].Next.%0:s; Guest.Host.%0:s; Guest.Hosts[0].%0:s;\r\nend;\r\n\r\n" +
        Body(L"function TA.Texts: TStrings;", L"  Result.Add;\r\n") +
        Body(L"function TA.Twin: TA;", L"  Result.%0:s; Result.Lines.Add;\r\n");
    const auto code = Unit(types, bodies);
    EXPECT_EQ(After(Format(code, L"Add"), [&] { Editor.RenameEntity(M.Item(L"Add"), L"Add", L"Put"); }),
              Format(code, L"Put"));
}

TEST_F(ChangeMembers, VariablesOfABlockKeepTheNamesOfTheirMembers) {
    auto unit = [](const std::wstring& name) {
        return L"namespace N;\r\ninterface\r\ntype\r\n  TA = public class\r\n  public\r\n    method " + name +
               L"(S: String);\r\n  end;\r\nimplementation\r\nmethod TA." + name +
               L"(S: String);\r\nbegin\r\n  begin\r\n    var Names := new List<String>;\r\n    Names.Add(S);\r\n"
               L"    var Other := new TA;\r\n    Other." +
               name + L"(S);\r\n  end;\r\n  Names." + name + L"(S);\r\nend;\r\nend.\r\n";
    };
    EXPECT_EQ(After(unit(L"Add"), [&] { Editor.RenameEntity(M.Item(L"Add"), L"Add", L"Put"); }), unit(L"Put"));
}

TEST_F(ChangeMembers, DescendantsFollowTheirAncestor) {
    Editor.GetRippleRenameOptions().MethodRenameScope = mrsModule;
    auto unit = [](const std::wstring& visibility, const std::wstring& field, const std::wstring& inherited,
                   const std::wstring& method) {
        return Unit(L"  TBox<T> = class\r\n  " + visibility + L"\r\n    " + field + L": T;\r\n    procedure " + method +
                        L";\r\n  end;\r\n  TNumbers = class(TBox<Integer>)\r\n    procedure Go(Other: TNumbers);\r\n"
                        L"  end;\r\n",
                    Body(L"procedure TNumbers.Go(Other: TNumbers);",
                         L"  Other." + method + L";\r\n  " + inherited + L" := 1;\r\n"));
    };
    for (const std::wstring visibility : {L"protected", L"private"})
        EXPECT_EQ(After(unit(visibility, L"FValue", L"FValue", L"Put"),
                        [&] {
                            Editor.RenameEntity(M.Item(L"FValue"), L"FValue", L"FItem");
                            Editor.RenameEntity(M.Item(L"Put"), L"Put", L"Take");
                        }),
                  unit(visibility, L"FItem", L"FItem", L"Take"));
    EXPECT_EQ(After(unit(L"strict private", L"FValue", L"FValue", L"Put"),
                    [&] { Editor.RenameEntity(M.Item(L"FValue"), L"FValue", L"FItem"); }),
              unit(L"strict private", L"FItem", L"FValue", L"Put"));
}

namespace {
struct TOutput : TLWQMessageServer {
    TLines Seen;
    void AddMessageEx(const std::wstring&, const std::wstring& text) override { Seen.push_back(text); }
};
}

TEST_F(ChangeMembers, TheUserHearsOfNamesThatMayBelongToOthers) {
    TOutput output;
    const std::wstring types = L"  TOther = class\r\n  end;\r\n"
                               L"  TA = class\r\n    Size: Integer;\r\n    FOther: TOther;\r\n    FList: TList;\r\n"
                               L"    procedure Go;\r\n  end;\r\n";
    const auto bodies = Body(L"procedure TA.Go;", L"  with Self, FOther do Size := 1;\r\n"
                                                  L"  with FList do\r\n    Size := Size + 1;\r\n"
                                                  L"  with GetList do FList.Size := Size;\r\n");
    After(Unit(types, bodies), [&] { Editor.RenameEntity(M.Item(L"Size"), L"Size", L"Width"); });
    const std::wstring told = L"Renamed below \"with\", too, though its object may have a member of that name: ";
    EXPECT_EQ(output.Seen, TLines{told + L"lines 21, 22"});
    output.Seen.clear();
    struct : TEngineDialogs {
        bool FieldToProperty(TFieldToPropertyOptions& options) override { return options.RippleRenameField = true; }
    } dialogs;
    const auto text = After(Unit(types, bodies),   // the property moves these lines
                            [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckProperty); });
    EXPECT_NE(text.find(L"do FList.Size := FSize;"), text.npos) << Utf8(text);
    EXPECT_EQ(output.Seen, TLines{told + L"lines 24, 25"});
    output.Seen.clear();
    Editor.GetRippleRenameOptions().MethodRenameScope = mrsModule;
    const auto routine = After(Unit(types, Body(L"procedure Run(Each: TObject);", L"  with TA(Each) do Go;\r\n")),
                               [&] { Editor.RenameEntity(M.Item(L"Go"), L"Go", L"Fly"); });
    EXPECT_NE(routine.find(L"do Fly;"), routine.npos) << Utf8(routine);
    EXPECT_EQ(output.Seen, TLines());
    const auto halfTyped = After(Unit(types, Body(L"procedure Run;", L"  with do Go;\r\n")),
                                 [&] { Editor.RenameEntity(M.Item(L"Go"), L"Go", L"Fly"); });
    EXPECT_NE(halfTyped.find(L"do Fly;"), halfTyped.npos) << Utf8(halfTyped);
}

TEST_F(ChangeMembers, AMemberBelowWithIsNoParameter) {
    TOutput output;
    const std::wstring types = L"  TBox = class\r\n    Size, Width: Integer;\r\n  end;\r\n";
    auto renamed = [&](const std::wstring& name, const std::wstring& newName, const std::wstring& statement) {
        const auto head = L"procedure Run(Box: TBox; " + name + L": Integer);";
        const auto text = After(Unit(types, Body(head, L"  with Box do " + statement + L"\r\n")), [&] {
            TParamWizardData data(L"Box: TBox; " + newName + L": Integer", lanPascal);
            data.Renames.Add(name, newName);
            Editor.ApplyParamChange(data, dynamic_cast<TProcItem&>(M.Item(L"Run")));
        });
        const auto start = text.find(L" do ") + 4;
        return text.substr(start, text.find(L"\r\n", start) - start);
    };
    EXPECT_EQ(renamed(L"Size", L"Count", L"Size := 0;"), L"Size := 0;");
    EXPECT_EQ(renamed(L"Level", L"Count", L"Size := Level;"), L"Size := Count;");
    EXPECT_EQ(renamed(L"Level", L"Count", L"with GetList do Add(Level);"), L"with GetList do Add(Count);");
    EXPECT_EQ(output.Seen, TLines());   // nothing here has a member "Level"
    EXPECT_EQ(renamed(L"Level", L"Count", L"with GetList.Level do Add(Level);"), L"with GetList.Level do Add(Count);");
    EXPECT_EQ(output.Seen.size(), 1u);
    User.Answers = {TAnswer::Cancel};
    EXPECT_THROW(renamed(L"Level", L"Width", L"Size := Level;"), EAbort);
}

TEST_F(ChangeMembers, AClassInAConditionalGetsItsEndThere) {
    const std::wstring types = L"  {$IFDEF X}\r\n  EA = class(Exception);\r\n  TB = Integer;\r\n  {$ENDIF}\r\n";
    Check(types, L"",
          {{"add", [&] { Editor.AddMemberToClass(Class(L"EA"), ckField, L"X"); },
            L"  {$IFDEF X}\r\n  EA = class(Exception)\r\n  private\r\n    X: Integer;\r\n  end;\r\n\r\n"
            L"  TB = Integer;\r\n  {$ENDIF}\r\n"}});
}

TEST_F(ChangeMembers, EditingWritesNoBodyThatMayStandInAnotherFile) {
    const std::wstring types = L"  TA = class\r\n    procedure Run;\r\n  end;\r\n";
    auto edit = [&] { Editor.EditEntity(M.Item(L"Run")); };
    Dialog = {};
    const auto included = Unit(types, L"{$I Bodies.inc}\r\n");
    EXPECT_EQ(After(included, edit), included);
    const auto missing = Unit(types, L"{$I+}\r\n");
    EXPECT_NE(After(missing, edit), missing);
}

TEST_F(ChangeMembers, PropertiesHaveWhatStandsBehindThem) {
    const std::wstring types = L"  TA = class\r\n"
                               L"  private\r\n"
                               L"    FCount: Integer;\r\n"
                               L"    procedure SetCount(const Value: Integer); // s\r\n"
                               L"  public\r\n"
                               L"    property Count: Integer read FCount write SetCount;\r\n"
                               L"  end;\r\n";
    const auto bodies = Body(L"procedure TA.SetCount(const Value: Integer);", L"  FCount := Value;\r\n");
    User.Answers = {TAnswer::Ok};
    Check(types, bodies,
          {{"delete", [&] { Editor.DeleteItem(M.Item(L"Count")); },
            L"  TA = class\r\n  private\r\n  public\r\n  end;\r\n"},
           {"rename", [&] { Editor.RenameEntity(M.Item(L"Count"), L"Count", L"Size"); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    FSize: Integer;\r\n"
            L"    procedure SetSize(const Value: Integer); // s\r\n"
            L"  public\r\n"
            L"    property Size: Integer read FSize write SetSize;\r\n"
            L"  end;\r\n",
            Body(L"procedure TA.SetSize(const Value: Integer);", L"  FSize := Value;\r\n")},
           {"type", [&] { Editor.ChangeType({&M.Item(L"Count")}, L"string"); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    FCount: string;\r\n"
            L"    procedure SetCount(const Value: string); // s\r\n"
            L"  public\r\n"
            L"    property Count: string read FCount write SetCount;\r\n"
            L"  end;\r\n",
            Body(L"procedure TA.SetCount(const Value: string);", L"  FCount := Value;\r\n")}});

    Dialog = [](TEditable& item) {
        auto* property = dynamic_cast<TPropertyItem*>(&item);
        if (property) property->GetLinksAs<TPascalPropertyEditLinks>().Write.Kind = rwField;
    };
    for (auto mayDelete : {TAnswer::No, TAnswer::Yes}) {
        User.Answers = {mayDelete};
        const auto text = After(Unit(types, bodies), [&] { Editor.EditEntity(M.Item(L"Count")); });
        EXPECT_NE(text.find(L"write FCount;"), text.npos);
        EXPECT_EQ(text.find(L"SetCount") == text.npos, mayDelete == TAnswer::Yes) << Utf8(text);
    }
}

TEST_F(ChangeMembers, LeaveWhatOthersNeed) {
    const std::wstring types = L"  TA = class\r\n"
                               L"  private\r\n"
                               L"    FSize: Integer;\r\n"
                               L"    procedure SetSize(Value: Integer);\r\n"
                               L"  public\r\n"
                               L"    procedure Grow;\r\n"
                               L"    property Size: Integer read FSize write SetSize;\r\n"
                               L"  end;\r\n",
                       other = L"  TB = class\r\n    FSize: Integer;\r\n    procedure Go;\r\n  end;\r\n";
    const auto setter = Body(L"procedure TA.SetSize(Value: Integer);", L"  FSize := Value;\r\n"),
               uses = Body(L"procedure TA.Grow;", L"  Inc(FSize);\r\n"),
               none = Body(L"procedure TB.Go;", L"  Inc(FSize);\r\n");
    auto without = [&](std::initializer_list<const wchar_t*> lines) {
        auto text = types;
        for (const std::wstring line : lines)
            text.erase(text.find(line), line.size());
        return text + other;
    };
    auto* field = L"    FSize: Integer;\r\n";
    auto* method = L"    procedure SetSize(Value: Integer);\r\n";
    auto* property = L"    property Size: Integer read FSize write SetSize;\r\n";
    User.Answers = {TAnswer::Ok, TAnswer::Ok};
    auto remove = [&] { Editor.DeleteItem(M.Item(L"Size")); };
    EXPECT_EQ(After(Unit(types + other, setter + uses), remove), Unit(without({method, property}), uses));
    EXPECT_EQ(After(Unit(types + other, setter + none), remove), Unit(without({field, method, property}), none));
}

TEST_F(ChangeMembers, GoWithTheirClassAndItsHeadline) {
    const std::wstring other = L"  TB = class\r\n    procedure Go;\r\n  end;\r\n",
                       rest = L"{ TB }\r\n\r\n" + Body(L"procedure TB.Go;", L"  // TA\r\n");
    const auto body = L"{ TA }\r\n\r\n" + Body(L"procedure TA.Run;", L"");
    User.Answers = {TAnswer::Ok};
    EXPECT_EQ(After(Unit(L"  TA = class\r\n    procedure Run;\r\n  end;\r\n\r\n" + other, body + rest),
                    [&] { Editor.DeleteItem(M.Item(L"TA")); }),
              Unit(other, rest));
    const std::wstring commented = L"  TB = class\r\n    { TA }\r\n    FA: TObject;\r\n    procedure Go;\r\n  end;\r\n";
    User.Answers = {TAnswer::Ok};
    EXPECT_EQ(After(Unit(L"  TA = class\r\n    procedure Run;\r\n  end;\r\n\r\n" + commented, body + rest),
                    [&] { Editor.DeleteItem(M.Item(L"TA")); }),
              Unit(commented, rest));
}

TEST_F(ChangeMembers, AreNotEditedWhileTheyAreTyped) {
    Dialog = [](TEditable&) { FAIL() << "it knows only a part of it"; };
    EXPECT_EQ(ErrorOf([&] {
                  M.Open(Unit(L"  TA = class\r\n    procedure Half(A: Integer\r\n  end;\r\n"));
                  Editor.EditEntity(M.Item(L"Half"));
              }),
              L"Cannot perform operation on bad formatted item Half");
}

TEST_F(ChangeMembers, TakeTheirConditionalWordsAlong) {
    const std::wstring method = L"    function AddRef: Integer;\r\n    {$IFDEF UNIX}cdecl;{$ELSE}stdcall;{$ENDIF}\r\n",
                       other = L"    procedure Run;\r\n";
    User.Answers = {TAnswer::Ok};
    EXPECT_EQ(After(Unit(L"  TA = class\r\n" + other + method + L"  end;\r\n"),
                    [&] { Editor.DeleteItem(M.Item(L"AddRef")); }),
              Unit(L"  TA = class\r\n" + other + L"  end;\r\n"));
}

TEST_F(ChangeMembers, StandAboveThePropertyThatNamesThem) {
    const std::wstring property = L"  protected\r\n    property Size: Integer read FSize;\r\n  end;\r\n",
                       field = L"    FSize: Integer;\r\n";
    EXPECT_EQ(After(Unit(L"  TA = class\r\n  private\r\n" + field + property),
                    [&] { Editor.ChangeVisibility({&M.Item(L"FSize")}, scPublic); }),
              Unit(L"  TA = class\r\n  private\r\n  public\r\n" + field + property));
}

TEST_F(ChangeMembers, TakeTheWordOfTheirSectionAlong) {
    for (const std::wstring word : {L"const", L"class var"}) {
        const auto member = word == L"const" ? L" Max = 5;\r\n" : L" Max: Integer;\r\n";
        const std::wstring method = L"    procedure Run;\r\n  end;\r\n", type = L"  TA = class\r\n  private\r\n";
        EXPECT_EQ(After(Unit(type + L"    " + word + member + L"  public\r\n" + method),
                        [&] { Editor.ChangeVisibility({&M.Item(L"Max")}, scPublic); }),
                  Unit(type + L"  public\r\n  " + word + L"\r\n   " + member + method));
    }
}

TEST_F(ChangeMembers, PropertiesStandBelowTheirNewAccessors) {
    Editor.GetPreferences().SetHostMode(true);
    Dialog = [](TEditable& item) {
        auto* property = dynamic_cast<TPropertyItem*>(&item);
        if (property) property->GetLinksAs<TPascalPropertyEditLinks>().Write.Kind = rwMethod;
    };
    for (const std::wstring type : {L"record", L"class"})
        EXPECT_EQ(After(Unit(L"  TA = " + type +
                             L"\r\n    FCount: Integer;\r\n    property Count: Integer read FCount;\r\n"
                             L"  end;\r\n"),
                        [&] { Editor.EditEntity(M.Item(L"Count")); }),
                  Unit(L"  TA = " + type +
                           L"\r\n    FCount: Integer;\r\n    procedure SetCount(Value: Integer);\r\n"
                           L"    property Count: Integer read FCount write SetCount;\r\n  end;\r\n",
                       Body(L"procedure TA.SetCount(Value: Integer);", L"\r\n")));
}

TEST_F(ChangeMembers, EditingWithoutAChangeChangesNothing) {
    const std::wstring text = Unit(
        L"  TA = class ( TObject ) // a\r\n  public procedure Draw ( X:Integer ); virtual; overload; // d\r\n"
        L"    procedure Draw; overload; virtual;\r\n  private FA,FB : Integer; { f }\r\n"
        L"    function  GetItem( I:Integer ):String; stdcall;\r\n"
        L"    property Items [ I:Integer ]:String read GetItem; default; end;\r\n"
        L"  EFoo = class(Exception);\r\n  TEvent = procedure(Sender:TObject) of object; stdcall;\r\n",
        L"procedure TA.Draw; begin end;\r\nprocedure TA.Draw(X:Integer); begin end;\r\n"
        L"function TA.GetItem; begin end;\r\n");
    TItemList items;
    M.Open(text);
    M.Module->CollectItems(items, EntityKinds - ckMethodImpl, true);
    EXPECT_GT(items.size(), 7u);
    for (size_t i = 0; i < items.size(); i++) {
        M.Open(text);
        TItemList now;
        M.Module->CollectItems(now, EntityKinds - ckMethodImpl, true);
        SCOPED_TRACE(Utf8(now[i]->Name));
        Editor.EditEntity(*now[i]);
        EXPECT_EQ(M.Host.Text(), text);
    }
}

TEST_F(ChangeMembers, PropertiesFollowAFieldThatBecomesOne) {
    const std::wstring types = L"  TA = class\r\n  private\r\n    Size: Integer;\r\n  public\r\n"
                               L"    property Width: Integer read Size;\r\n  end;\r\n";
    Check(types, {},
          {{"field to property", [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckProperty); },
            L"  TA = class\r\n  private\r\n    FSize: Integer;\r\n  public\r\n"
            L"    property Size: Integer read FSize;\r\n    property Width: Integer read FSize;\r\n  end;\r\n"}});
}

TEST_F(ChangeMembers, AskBeforeARecordIsReadAsACopy) {
    struct {
        const wchar_t *Module, *Code;
        bool IsAsked;
    } cases[] = {
        {L"namespace N", L"TB.Go(B: TA);\r\nbegin\r\n  B.Place.Offset(2, 3);\r\nend;\r\n", true},
        {L"namespace N", L"TA.Go;\r\nbegin\r\n  if Go then Place.Reset;\r\nend;\r\n", true},
        {L"namespace N", L"TA.Go;\r\nbegin\r\n  Go(Place.X, Place.Distance(A));\r\nend;\r\n", false},
        {L"namespace N", L"Go(Place: TPoint);\r\nbegin\r\n  Place.Offset(2, 3);\r\nend;\r\n", false},
        {L"unit N", L"TB.Go(B: TA);\r\nbegin\r\n  B.Place.Offset(2, 3);\r\nend;\r\n", false},
    };
    for (auto& [module, code, isAsked] : cases) {
        User.Answers = isAsked ? std::vector{TAnswer::Ok} : std::vector<TAnswer>();
        const auto text = After(std::wstring(module) +
                                    L";\r\ninterface\r\ntype\r\n  TA = class\r\n    Place: TPoint;\r\n  end;\r\n"
                                    L"implementation\r\nprocedure " +
                                    code + L"end.\r\n",
                                [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Place"), ckProperty); });
        EXPECT_NE(text.find(L"property Place: TPoint read FPlace;"), text.npos) << Utf8(text);
        EXPECT_TRUE(User.Answers.empty()) << Utf8(code);
    }
}

TEST_F(ChangeMembers, Convert) {
    const std::wstring types = L"  TA = class\r\n"
                               L"  private\r\n"
                               L"    Size: Integer;\r\n"
                               L"    function GetTotal: Integer;\r\n"
                               L"  end;\r\n";
    const auto bodies = Body(L"function TA.GetTotal: Integer;", L"  Result := Size;\r\n");
    User.Answers = {TAnswer::Yes};   // its code may go
    Check(types, bodies,
          {{"field to property", [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckProperty); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    FSize: Integer;\r\n"
            L"    function GetTotal: Integer;\r\n"
            L"  public\r\n"
            L"    property Size: Integer read FSize;\r\n"
            L"  end;\r\n",
            bodies},
           {"method to property", [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"GetTotal"), ckProperty); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    Size: Integer;\r\n"
            L"    function GetTotal: Integer;\r\n"
            L"  public\r\n"
            L"    property Total: Integer read GetTotal;\r\n"
            L"  end;\r\n",
            bodies},
           {"method to field", [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"GetTotal"), ckField); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    GetTotal: Integer;\r\n"
            L"    Size: Integer;\r\n"
            L"  end;\r\n"},
           {"field to method", [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckMethod); },
            L"  TA = class\r\n"
            L"  private\r\n"
            L"    function GetTotal: Integer;\r\n"
            L"    function Size: Integer;\r\n"
            L"  end;\r\n",
            bodies + Body(L"function TA.Size: Integer;", L"  Result := ;\r\n")}});
}

TEST_F(ChangeMembers, ConvertTheLastField) {
    const std::wstring above = L"  TA = record\r\n    Kind: Byte;    // c\r\n";
    const auto text = After(Unit(above + L"    Size: Integer;\r\n  end;\r\n"),
                            [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckMethod); });
    EXPECT_NE(text.find(above + L"    function Size: Integer;\r\n"), text.npos) << Utf8(text);
    const auto unclosed = After(Unit(L"  TA = class\r\n    Size: Integer\r\n  end;\r\n"),
                                [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckProperty); });
    EXPECT_NE(unclosed.find(L"    FSize: Integer;\r\n"), unclosed.npos) << Utf8(unclosed);
}

TEST_F(ChangeMembers, PropertiesGetNoNameThatNobodyCanWrite) {
    const std::wstring types = L"  TA = class\r\n    F2: Byte;\r\n    function GetType: Byte;\r\n  end;\r\n";
    static const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"F2", L"property F2: Byte read FF2;"},
        {L"GetType", L"property GetType: Byte read GetGetType;"}};
    for (auto& each : cases) {
        const auto text = After(Unit(types),
                                [&] { Editor.ConvertMember(Class(L"TA"), M.Item(each.first), ckProperty); });
        EXPECT_NE(text.find(each.second), text.npos) << Utf8(text);
    }
}

TEST_F(ChangeMembers, TravelToAnotherClassAndBack) {
    const std::wstring a = L"  TA = class\r\n"
                           L"  private\r\n"
                           L"    FCount: Integer; // c\r\n"
                           L"    { Draws }\r\n"
                           L"    procedure Draw; virtual; // d\r\n"
                           L"  end;\r\n",
                       none = L"  TA = class\r\n  private\r\n  end;\r\n", b = L"\r\n  TB = class\r\n  end;\r\n";
    const auto body = L"// Here\r\nprocedure TA.Draw; begin // b\r\n  Inc(FCount);\r\nend;\r\n\r\n";
    const auto text = Unit(a + b, body);
    const auto moved = After(text, [&] {
        DropEntities(Editor, M.Item(L"TA"), M.Item(L"TB"), {&M.Item(L"FCount"), &M.Item(L"Draw")}, true);
    });
    std::wstring there = a, bodyThere = body;
    there.replace(there.find(L"TA"), 2, L"TB");
    bodyThere.replace(bodyThere.find(L"TA"), 2, L"TB");
    EXPECT_EQ(moved, Unit(none + L"\r\n" + there, bodyThere));
}

TEST_F(ChangeMembers, OverloadsAreMarkedInDeclarationsOfSeveralLines) {
    const std::wstring first = L"    procedure Run(X: Byte;\r\n      Y: Byte);",
                       second = L"    procedure Run(X: Word;\r\n      Y: Word);";
    auto types = [&](const std::wstring& word) {
        return L"  TA = class\r\n" + first + word + L"\r\n" + second + word + L"\r\n  end;\r\n";
    };
    Dialog = [](TEditable& item) { static_cast<TMethodInfoItem&>(item).MarkOverload = true; };
    const std::wstring include = L"{$I Bodies.inc}\r\n";
    EXPECT_EQ(After(Unit(types(L""), include), [&] { Editor.EditEntity(M.Item(L"Run")); }),
              Unit(types(L" overload;"), include));
}

TEST_F(ChangeMembers, AMethodCanHaveABodyInEachBranch) {
    const std::wstring types = L"  TA = class\r\n    procedure Run(X: Byte);\r\n  end;\r\n  TB = class\r\n  end;\r\n";
    auto bodies = [](const std::wstring& name) {
        const auto heading = L"procedure TA.Run(" + name + L": Byte);\r\nbegin\r\n  ";
        return L"{$IFDEF A}\r\n" + heading + L"One(" + name + L");\r\nend;\r\n{$ELSE}\r\n" + heading + L"Two(" + name +
               L");\r\nend;\r\n{$ENDIF}\r\n\r\n";
    };
    M.Open(Unit(types, bodies(L"X")));
    EXPECT_EQ(ErrorOf([&] { DropEntities(Editor, M.Item(L"TA"), M.Item(L"TB"), {&M.Item(L"Run")}, true); }),
              L"Run has more than one implementation and can't be copied");
    Dialog = [](TEditable& item) {
        auto& method = static_cast<TMethodInfoItem&>(item);
        method.Parameters = L"Y: Byte";
        method.ParamRenames.Add(L"X", L"Y");
    };
    User.Answers = {TAnswer::Yes};
    const auto text = After(Unit(types, bodies(L"X")), [&] { Editor.EditEntity(M.Item(L"Run")); });
    EXPECT_NE(text.find(bodies(L"Y")), text.npos) << Utf8(text);
}

TEST_F(ChangeMembers, LeaveTheirCommentsToWhatTheyBecome) {
    const std::wstring types = L"  TA = class\r\n"
                               L"    FCount: Integer;\r\n"
                               L"    // Draws\r\n"
                               L"    function Draw: Integer; // d\r\n"
                               L"    { How many }\r\n"
                               L"    property Count: Integer read FCount; // c\r\n"
                               L"  end;\r\n";
    const std::wstring heading = L"// Here\r\nfunction TA.Draw: Integer;", bodies = Body(heading, L"  Go;\r\n");
    User.Answers = {TAnswer::No};
    Check(types, bodies,
          {{"property to field", [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Count"), ckField); },
            L"  TA = class\r\n"
            L"    { How many }\r\n"
            L"    // c\r\n"
            L"    Count: Integer;\r\n"
            L"    // Draws\r\n"
            L"    function Draw: Integer; // d\r\n"
            L"  end;\r\n",
            bodies}});
    const auto toField = After(Unit(types, bodies),
                               [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Draw"), ckField); });
    EXPECT_NE(toField.find(L"    // Draws\r\n    // d\r\n    Draw: Integer;\r\n"), toField.npos) << Utf8(toField);
    EXPECT_NE(toField.find(L"//Go;\r\n"), toField.npos) << Utf8(toField);
    const auto toProcedure = After(Unit(types, bodies),
                                   [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Draw"), ckProcedure); });
    EXPECT_NE(toProcedure.find(L"// Draws\r\nfunction Draw: Integer; // d\r\n"), toProcedure.npos) << Utf8(toProcedure);
    EXPECT_NE(toProcedure.find(Body(L"// Here\r\nfunction Draw: Integer;", L"  Go;\r\n")), toProcedure.npos);
}

TEST_F(ChangeMembers, APropertyGivesItsNameToTheFieldBehindIt) {
    auto types = [](const std::wstring& field, const std::wstring& read) {
        return L"  TBase = class\r\n    FInherited: Integer;\r\n    function Fetch: Integer;\r\n  end;\r\n"
               L"  TA = class(TBase)\r\n    " +
               field + L": Integer;\r\n    property Size: Integer read " + read + L";\r\n  end;\r\n";
    };
    auto bodies = [](const std::wstring& field) { return Body(L"procedure TA.Run;", L"  " + field + L" := 1;\r\n"); };
    auto convert = [&] { Editor.ConvertMember(Class(L"TA"), M.Item(L"Size"), ckField); };
    for (const std::wstring write : {L"", L" write FCount"}) {
        const auto text = After(Unit(types(L"FCount", L"FCount" + write), bodies(L"FCount")), convert);
        EXPECT_NE(text.find(L"  TA = class(TBase)\r\n    Size: Integer;\r\n  end;\r\n"), text.npos) << Utf8(text);
        EXPECT_NE(text.find(bodies(L"Size")), text.npos) << Utf8(text);
    }
    User.Answers = {TAnswer::Ok};   // the field doesn't read it
    const auto inherited = After(Unit(types(L"FCount", L"Fetch")), convert);
    EXPECT_NE(inherited.find(L"    Size: Integer;\r\n"), inherited.npos) << Utf8(inherited);
    const std::wstring refused = L"Cannot convert property \"Size\" to field.\r\n";
    EXPECT_EQ(ErrorOf([&] { After(Unit(types(L"FA, FB", L"FB")), convert); }),
              refused + L"Normalize field name before converting");
    for (const std::wstring read : {L"FPoint.X", L"FInherited", L"FElsewhere"})
        EXPECT_EQ(ErrorOf([&] { After(Unit(types(L"FPoint", read)), convert); }),
                  refused + L"Its value is kept in " + read + L", which cannot get the property's name");
}

TEST_F(ChangeMembers, AFieldFollowsItsPropertyIntoAnotherName) {
    auto types = [](const std::wstring& name) {
        return L"  TA = class\r\n    F" + name + L": Word;\r\n    property " + name + L": Word read F" + name +
               L"; // s\r\n  end;\r\n";
    };
    for (const std::wstring name : {L"X", L"SizeInBytes"}) {
        Dialog = [&](TEditable& item) { static_cast<TCodeItem&>(item).Name = name; };
        EXPECT_EQ(After(Unit(types(L"Size")), [&] { Editor.EditEntity(M.Item(L"Size")); }), Unit(types(name)));
    }
}

TEST_F(ChangeMembers, AMethodReadsWhatThePropertyDid) {
    const std::wstring types = L"  TA = class\r\n"
                               L"    FSize: Integer;\r\n"
                               L"    function Fetch(I: Byte): Byte;\r\n"
                               L"    property Items[Index: Byte]: Byte read Fetch;\r\n"
                               L"    property Size: Integer read FSize;\r\n"
                               L"  end;\r\n";
    struct {
        const wchar_t* Property;
        TAnswer DeletesField;
        const wchar_t* Statement;
    } cases[] = {{L"Size", TAnswer::No, L"  Result := FSize;\r\n"},
                 {L"Size", TAnswer::Yes, L"  Result := ;\r\n"},
                 {L"Items", TAnswer::No, L"  Result := Fetch(Index);\r\n"}};
    for (auto& c : cases) {
        User.Answers = {c.DeletesField};
        const auto text = After(Unit(types), [&] { Editor.ConvertMember(Class(L"TA"), M.Item(c.Property), ckMethod); });
        EXPECT_NE(text.find(std::wstring(L"begin\r\n") + c.Statement), text.npos) << Utf8(text);
    }
}

TEST_F(ChangeMembers, AFormKeepsTheHandlersOfItsEvents) {
    struct TFormDesigner : TDesignerInterface {
        bool IsEventHandler(const TMethodItem& method) override { return method.Name == L"Click"; }
        TEventInfoList GetEventLinks(const std::wstring&, const std::wstring&) override { return {{}}; }
    } designer;
    Editor.Designer = &designer;
    const std::wstring types = L"  TA = class\r\n    procedure Click;\r\n    procedure Draw;\r\n  end;\r\n";
    const std::wstring click = L"// c\r\nprocedure TA.Click;\r\n",
                       draw = L"procedure TA.Draw;\r\nbegin\r\nend;\r\n\r\n";
    const std::wstring code =
        L"var\r\n  I: Byte;\r\n  procedure N;\r\n  begin\r\n  end;\r\nbegin\r\n  Go;\r\nend;\r\n\r\n";
    const auto text = Unit(types, click + code + draw), cleared = click + L"begin\r\nend;\r\n\r\n";
    User.Answers = {TAnswer::Ok, TAnswer::Ok, TAnswer::Ok, TAnswer::Ok};
    EXPECT_EQ(After(text, [&] { Editor.DeleteItem(M.Item(L"Click")); }), Unit(types, cleared + draw));
    EXPECT_EQ(User.Seen.back(), L"The IDE does not support deleting Event Handlers.\r\n"
                                L"LWQ cleared TA.Click implementation instead.\r\nSave will let the IDE remove it.");
    EXPECT_EQ(After(text,
                    [&] {
                        DeleteMembers(Editor, {&M.Item(L"Click"), &M.Item(L"Draw")});
                    }),
              Unit(L"  TA = class\r\n    procedure Click;\r\n  end;\r\n", cleared));
}

TEST_F(ChangeMembers, AParameterObjectIsDeclaredAboveWhatTakesIt) {
    const std::wstring type = L"  TA = class\r\n    procedure Run(Max: Integer);\r\n  end;\r\n";
    Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Name = L"TRange"; };
    const auto text = After(Unit(type), [&] { Editor.IntroduceParameterObject(&Method(L"Run")); });
    EXPECT_LT(text.find(L"  TRange = class(TObject)"), text.find(L"  TA = class")) << Utf8(text);
    EXPECT_NE(text.find(L"procedure Run(Max: Integer; Range: TRange);"), text.npos) << Utf8(text);
}

TEST_F(ChangeMembers, StayWhereTheyAreWhenTheTargetTakesOthers) {
    const std::wstring types = L"  TA = class\r\n"
                               L"    FCount: Integer;\r\n"
                               L"    function GetCount: Integer;\r\n"
                               L"    procedure Draw;\r\n"
                               L"    property Count: Integer read GetCount;\r\n"
                               L"  end;\r\n"
                               L"  TRun = procedure of object;\r\n";
    auto without = [&](const std::wstring& text) {
        auto rest = types;
        return rest.erase(rest.find(text), text.size());
    };
    const auto bodies = Body(L"function TA.GetCount: Integer;", L"") + Body(L"procedure TA.Draw;", L"  Go;\r\n");
    const auto toModule = After(Unit(types, bodies), [&] {
        DropEntities(Editor, M.Item(L"TA"), *M.Module, {&M.Item(L"FCount"), &M.Item(L"Draw"), &M.Item(L"Count")}, true);
    });
    EXPECT_NE(toModule.find(without(L"    procedure Draw;\r\n")), toModule.npos) << Utf8(toModule);
    EXPECT_NE(toModule.find(Body(L"function TA.GetCount: Integer;", L"")), toModule.npos);
    EXPECT_NE(toModule.find(Body(L"procedure Draw;", L"  Go;\r\n")), toModule.npos);
    struct TNobody : TDesktop {   // who closes the menu of what a delegate can become
        TNobody() { Desktop = this; }
        ~TNobody() override { Desktop = Former; }
        TAction* PopupOnScreen(std::optional<TPoint>, const TMenu&) override { return nullptr; }
        TDesktop* const Former = Desktop;
    } nobody;
    const auto toClass = After(Unit(types, bodies),
                               [&] { DropEntities(Editor, *M.Module, M.Item(L"TA"), {&M.Item(L"TRun")}, true); });
    EXPECT_EQ(toClass, Unit(types, bodies));
}

TEST_F(ChangeMembers, ADescendantsParameterKeepsTheNameOfAField) {
    auto unit = [](const std::wstring& field) {
        return Unit(L"  TA = class\r\n  protected\r\n    " + field +
                        L": Integer;\r\n  end;\r\n"
                        L"  TB = class(TA)\r\n    procedure Grow(Size: Integer);\r\n    procedure Clear;\r\n  end;\r\n",
                    Body(L"procedure TB.Grow(Size: Integer);", L"  Self." + field + L" := Size;\r\n") +
                        Body(L"procedure TB.Clear;", L"  " + field + L" := 0;\r\n"));
    };
    EXPECT_EQ(After(unit(L"Size"), [&] { Editor.RenameEntity(M.Item(L"Size"), L"Size", L"Width"); }), unit(L"Width"));
}

TEST_F(ChangeMembers, ADescendantsFieldHidesItsAncestors) {
    auto unit = [](const std::wstring& field) {
        return Unit(L"  TA = class\r\n  protected\r\n    " + field +
                        L": Byte;\r\n  end;\r\n"
                        L"  TB = class(TA)\r\n  private\r\n    FName, FSize: string;\r\n  end;\r\n"
                        L"  TC = class(TB)\r\n    procedure Run;\r\n  end;\r\n"
                        L"  TD = class(TA)\r\n  strict private\r\n    FSize: string;\r\n  end;\r\n"
                        L"  TE = class(TD)\r\n    procedure Run;\r\n  end;\r\n",
                    Body(L"procedure TC.Run;", L"  FSize := '';\r\n") +
                        Body(L"procedure TE.Run;", L"  " + field + L" := 0;\r\n"));
    };
    EXPECT_EQ(After(unit(L"FSize"), [&] { Editor.RenameEntity(M.Item(L"FSize"), L"FSize", L"FWidth"); }),
              unit(L"FWidth"));
}

TEST_F(ChangeMembers, APropertyStaysBelowItsGetter) {
    const std::wstring
        head = L"  TA = class\r\n  private\r\n    FX: Byte;\r\n  public\r\n    function GetSize: Integer;\r\n",
        size = L"    property Size: Integer read GetSize;\r\n";
    Check(head + size + L"  end;\r\n", L"",
          {{"private", [&] { Editor.ChangeVisibility({&M.Item(L"Size")}, scStrictPrivate); },
            head + L"  private\r\n" + size + L"  end;\r\n", L""},
           {"strict private", [&] { Editor.ChangeVisibility({&M.Item(L"Size")}, scPrivate); },
            head + L"  strict private\r\n" + size + L"  end;\r\n", L""}});
}

TEST_F(ChangeMembers, APropertyWithoutSetterJoinsTheOthersOfItsVisibility) {
    const std::wstring field = L"  TA = class\r\n  private\r\n    FX: Byte;\r\n",
                       method = L"  public\r\n    procedure Run;\r\n", size = L"    property Size: Byte read FX;\r\n",
                       rest = L"  published\r\n    property Width: Byte read FX;\r\n  end;\r\n";
    Check(field + size + method + rest, L"",
          {{"public", [&] { Editor.ChangeVisibility({&M.Item(L"Size")}, scPublic); }, field + method + size + rest}});
}

TEST_F(ChangeMembers, NestedTypesAreSectionsOfTheirOwn) {
    const std::wstring types = L"  TA = class\r\n"
                               L"  type\r\n"
                               L"    TB = class\r\n"
                               L"    end;\r\n"
                               L"  private\r\n"
                               L"    type PT = ^TA;\r\n"
                               L"  public\r\n"
                               L"    procedure Draw;\r\n"
                               L"  end;\r\n";
    const std::wstring rest = L"    procedure Draw;\r\n  end;\r\n";
    Check(types, L"",
          {{"delete", [&] { DeleteMembers(Editor, {&M.Item(L"TB")}); },
            L"  TA = class\r\n  private\r\n    type PT = ^TA;\r\n  public\r\n" + rest},
           {"add",
            [&] {
                Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Visibility = scStrictPrivate; };
                Editor.AddMemberToClass(Class(L"TA"), ckField, L"X");
            },
            L"  TA = class\r\n  type\r\n    TB = class\r\n    end;\r\n  private\r\n    type PT = ^TA;\r\n"
            L"  var\r\n    X: Integer;\r\n  public\r\n" +
                rest}});
}

TEST_F(ChangeMembers, AStateFieldStaysAsLongAsCodeUsesIt) {
    const std::wstring property = L"    property Day: Integer read GetDay write SetDay;\r\n  end;\r\n";
    const std::wstring types = L"  TA = class\r\n    FDay: Integer;\r\n    function GetDay: Integer;\r\n"
                               L"    procedure SetDay(Value: Integer);\r\n" +
                               property;
    const auto setter = Body(L"procedure TA.SetDay(Value: Integer);", L"  Changed;\r\n");
    const auto used = Body(L"function TA.GetDay: Integer;", L"  Result := FDay;\r\n") + setter;
    const auto unused = Body(L"function TA.GetDay: Integer;", L"  Result := 1;\r\n") + setter;
    Dialog = [](TEditable& item) {
        static_cast<TPascalPropertyLinks&>(static_cast<TPropertyItem&>(item).GetLinks()).HasStateField = false;
    };
    auto edit = [&] { Editor.EditEntity(M.Item(L"Day")); };
    Check(types, used, {{"used", edit, types, used}});
    auto without = types;
    without.erase(types.find(L"    FDay"), std::size(L"    FDay: Integer;\r\n") - 1);
    Check(types, unused, {{"unused", edit, without, unused}});
}

TEST_F(ChangeMembers, ANewParameterHidesNothingWithoutAQuestion) {
    const std::wstring types = L"  TBase = class\r\n    Width, Size: Integer;\r\n  end;\r\n"
                               L"  TA = class(TBase)\r\n    function Room(Level: Integer): Integer;\r\n  end;\r\n";
    const auto bodies = Body(L"function TA.Room(Level: Integer): Integer;", L"  Result := Size * Level + Depth;\r\n");
    auto add = [&](const std::wstring& name, bool fromCode) {
        TParamWizardData data(L"Level: Integer; " + name + L": Integer", lanPascal);
        if (fromCode) data.ParamName = name;
        User.Seen.clear();
        User.Answers = {TAnswer::Ok};
        After(Unit(types, bodies), [&] { Editor.ApplyParamChange(data, Method(L"Room")); });
        return User.Seen.size();
    };
    EXPECT_EQ(add(L"Size", false), 1u);
    EXPECT_EQ(add(L"Size", true), 1u);    // the word means the member of an ancestor
    EXPECT_EQ(add(L"Depth", true), 0u);   // ... or nothing yet
    EXPECT_EQ(add(L"Other", false), 0u);
    Dialog = [](TEditable& item) { static_cast<TMethodItem&>(item).Parameters = L"Level, Size: Integer"; };
    User.Answers = {TAnswer::Cancel};
    EXPECT_EQ(After(Unit(types, bodies), [&] { EXPECT_THROW(Editor.EditEntity(M.Item(L"Room")), EAbort); }),
              Unit(types, bodies));
}

TEST_F(ChangeMembers, TheirKindAndNamesAreWrittenWhole) {
    const std::wstring types =
        L"  TA = class\r\n    FNumber, FOther: Integer;\r\n    procedure Init(Count: Integer);\r\n"
        L"    procedure Run; dynamic;\r\n  end;\r\n";
    auto with = [&](const std::wstring& old, const std::wstring& text) {
        auto changed = types;
        return changed.replace(types.find(old), old.size(), text);
    };
    auto edit = [&](const wchar_t* name, std::function<void(TMethodItem&)> change) {
        return [=, this] {
            Dialog = [=](TEditable& item) { change(static_cast<TMethodItem&>(item)); };
            Editor.EditEntity(M.Item(name));
        };
    };
    const auto run = Body(L"procedure TA.Run;", L"");
    Check(types, Body(L"procedure TA.Init(Count: Integer);", L"  Go;\r\n") + run,
          {{"constructor",
            edit(L"Init",
                 [](auto& method) {
                     method.MethodKind = mkConstructor;
                     method.Name = L"Create";
                 }),
            with(L"procedure Init", L"constructor Create"),
            Body(L"constructor TA.Create(Count: Integer);", L"  Go;\r\n") + run},
           {"abstract", edit(L"Run", [](auto& method) { method.SetAbstract(true); }),
            with(L"dynamic;", L"dynamic; abstract;"), Body(L"procedure TA.Init(Count: Integer);", L"  Go;\r\n")}});

    Dialog = [](TEditable& item) {
        auto& links = static_cast<TPropertyItem&>(item).GetLinksAs<TPascalPropertyEditLinks>();
        links.Read.Kind = links.Write.Kind = rwField;
    };
    const auto added = After(Unit(types), [&] { Editor.AddMemberToClass(Class(L"TA"), ckProperty, L"Number"); });
    EXPECT_EQ(added.find(L"FNumber:"), added.npos) << Utf8(added);
    Dialog = [](TEditable& item) { EXPECT_EQ(static_cast<TCodeItem&>(item).Name, L"FOther1"); };
    After(Unit(types), [&] { Editor.AddMemberToClass(Class(L"TA"), ckMethod, L"FOther"); });
}

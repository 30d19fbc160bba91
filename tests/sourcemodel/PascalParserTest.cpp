#include "sourcemodel/parsers/ChromeExplorers.h"
#include <gtest/gtest.h>

class PascalParser : public testing::Test {
protected:
    TModuleItem& Parse(const std::wstring& text, bool fragment = false) {
        Explorer = std::make_unique<TChromeModuleExplorer>();
        Explorer->Explore(text, fragment);
        return *Explorer->ModuleItem;
    }

    // A declaration per line, members indented; "!" before what is malformed, "?" before a class whose heading depends on
    // conditionals. Sections and the like are left out.
    static std::wstring Outline(const TCodeItem& item, const std::wstring& indent = {}) {
        static constexpr TCodeItems left{ckModuleSection, ckCodeSection, ckVisibility};
        std::wstring lines;
        for (auto& child : item.Children)
            if (!left.Has(child->Kind))
                lines += indent + MarkOf(*child) + child->GetDeclaration() + L"\n" + Outline(*child, indent + L"  ");
        return lines;
    }

    static const wchar_t* MarkOf(const TCodeItem& item) {
        auto* type = dynamic_cast<const TClassItem*>(&item);
        if (type && type->Warnings.Has(cwHeading)) return L"?";
        return item.BadFormat ? L"!" : L"";
    }

    std::wstring Messages(TMessageKind upTo = msgWarning) const {
        std::wstring lines;
        for (auto& message : Explorer->Messages.Messages)
            if (message.Kind <= upTo) lines += message.Text + L"\n";
        return lines;
    }

    template <class T = TCodeItem> T& Find(std::wstring_view name, TCodeItemKind kind) const {
        std::vector<TCodeItem*> items;
        Explorer->ModuleItem->CollectItemsNamed(name, items, kind, true);
        if (items.empty()) throw std::runtime_error("not found: " + Utf8(name));
        return static_cast<T&>(*items[0]);
    }

    std::unique_ptr<TChromeModuleExplorer> Explorer;
};

// Declarations that are read and written back as they stand here, each as a member or a type of its own.
TEST_F(PascalParser, KeepsWhatDeclarationsSay) {
    const std::wstring members[] = {
        L"a, b: Integer;",
        L"Created: DateTime := DateTime.Now; readonly;",
        L"Table: array[0..1, 2..3] of Dictionary<string, Integer>;",
        L"Callback: procedure(Sender: Object; a: Integer) of object; stdcall;",
        L"Inner: record a: Integer; b: record end; end;",
        L"Flags: Integer;",   // words that mean something elsewhere
        L"Assembly, Method, Static: Assembly;",
        L"message: string; implements IFoo; pinned;",
        L"constructor Create;",
        L"procedure A(const a, b: Integer; var s: string := 'x;)'); reintroduce; virtual; abstract;",
        L"class function B<T>(x: T): List<T>; static;",
        L"method C: Integer; final; async; implements IFoo.C;",
        L"finalizer Finalize;",
        L"procedure IFoo.Run = DoRun;",
        L"function IFoo<K, IBar<V>>.Run = DoRun;",
        L"property Count: Integer read;",
        L"property Items[i: Integer]: string read GetItem write SetItem; virtual; default;",
        L"class property X: Integer read FX.Y write FX.Z; notify 'Changed';",
        L"event E: EventHandler add AddE remove RemoveE;",
        L"class event F: EventHandler delegate FF; override;",
        // Delphi
        L"function D(a: Integer = 5): Integer; overload; stdcall;",
        L"procedure WMPaint(var Message: TMessage); message WM_PAINT;",
        L"function E: Integer; external 'user32.dll' name 'E';",
        L"class operator Implicit(a: TFoo): Integer;",
        L"operator Add(a, b: TFoo): TFoo;",
        L"property G: Integer index 3 read GetG write SetG stored False default 5;",
        L"property H;",
        L"J: Integer deprecated 'why';",
        L"K: array[0..1] of string platform library;",
        L"property OnI: TEvent add AddI remove RemoveI;",
    };
    for (auto& member : members) {
        Parse(L"namespace U; interface type TFoo = class " + member +
              L" FLast: Integer; end; TBar = class end; implementation end.");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)),
                  Utf8(L"TFoo = class\n  " + member + L"\n  FLast: Integer;\nTBar = class\n"));
        EXPECT_EQ(Utf8(Messages()), "");
    }

    const std::wstring types[] = {
        L"TFoo = public sealed class(TBar, IBaz, IList<T>)",
        L"TFoo = assembly abstract partial class",
        L"TFoo<T> = class(List<T>) where T is IFoo, T has constructor;",
        L"TFoo<K; V: class, IFoo> = interface(IBar)",
        L"TFoo = packed record",
        L"TFoo = record(IFoo)",
        L"TFoo = class helper(TBase) for TBar",
        L"TFoo = class abstract(TBar)",
        L"TFoo = partial record",
    };
    for (auto& type : types) {
        Parse(L"type " + type + L" a: Integer; end; TBar = class end;");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), Utf8(type + L"\n  a: Integer;\nTBar = class\n"));
        EXPECT_EQ(Utf8(Messages()), "");
    }
}

TEST_F(PascalParser, FindsTypes) {
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"TList<T>=class end;", L"TList<T> = class\n"},
        {L"TFoo = class; TFoo = class(TBar);", L"TFoo = class(TBar)\n"},
        {L"TFoo = class of TBar; TArray = array of Integer; TFoo = TBar; E = enum (a, b); F = (a, b); P = ^T;", L""},
        {L"TFoo = sealed public class end; TBar = class end;", L"TBar = class\n"},
        {L"IFoo = interface(IBar, IBaz) procedure A; end;", L"!IFoo = interface(IBar)\n  procedure A;\n"},
        {L"T = (a); const B: T = {$I b.inc} procedure C; const D = {$I d.inc} procedure E;",
         L"procedure C;\nprocedure E;\n"},
        {L"TFoo = {$IFDEF X} packed {$ENDIF} record a: T; end;", L"?TFoo = packed record\n  a: T;\n"},
        {L"D = delegate(Sender: Object); E = function(a: T): T; stdcall; F = procedure of object;",
         L"D = procedure(Sender: Object) of object;\nE = function(a: T): T; stdcall;\nF = procedure of object;\n"},
        {L"D = procedure\n stdcall; E = function(a: T): T cdecl; F =\n procedure stdcall;",
         L"D = procedure; stdcall;\nE = function(a: T): T; cdecl;\nF = procedure; stdcall;\n"},
        {L"TFoo = class(TBar,\n  IFoo, IBar<K,\n V>, IBaz)\n a: T; end;",
         L"TFoo = class(TBar, IFoo, IBar<K, V>, IBaz)\n  a: T;\n"},
        {L"TFoo = class a: T; end deprecated 'why'; TBar = class end platform;",
         L"TFoo = class\n  a: T;\nTBar = class\n"},
        {L"TFoo = class const A = 1; B: Integer = (2; 3); end;", L"TFoo = class\n  A = 1;\n  B: Integer = (2; 3);\n"},
        {L"TRec = record a: Integer; case b: Boolean of True: (c: record end); False: (d: T) end; TBar = class end;",
         L"TRec = record\n  a: Integer;\n  \nTBar = class\n"},
        // a class in a class stands deeper
        {L"\n TFoo = class\n type\n   TIn = class a: T; end;\n  var b: T;\n  end;",
         L"TFoo = class\n  TIn = class\n    a: T;\n  b: T;\n"},
    };
    for (auto& [text, outline] : cases) {
        Parse(L"unit U; interface type " + text + L" implementation end.");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), Utf8(outline)) << Utf8(text);
    }
}

// They have no items, and what their brackets hold are no fields.
TEST_F(PascalParser, PassesOverTypesInAClass) {
    for (std::wstring type : {L"(\n sOpen, // open\n sClosed)", L"TDict<string,\n T>", L"set of (a,\n b)", L"type T",
                              L"reference to procedure(A,\n B: T)", L"array[0..1] of\n packed record a: T; end",
                              L"class of T", L"^T", L"0..5"}) {
        Parse(L"type TFoo = class\n type\n TOne = " + type +
              L";\n TIn = record\n x: T; end;\n var a: T;\n procedure B; end; TBar = class end;");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)),
                  "TFoo = class\n  TIn = record\n    x: T;\n  a: T;\n  procedure B;\nTBar = class\n")
            << Utf8(type);
        EXPECT_EQ(Utf8(Messages()), "") << Utf8(type);

        const std::wstring text = L"implementation\nprocedure A;\ntype TOne = " + type + L";\nvar a: T;\nbegin end;";
        Parse(text);
        auto& routine = Find<TProcItem>(L"A", ckProcedure);
        const auto module = std::move(Explorer->ModuleItem);
        Explorer->ParseProcBody(&routine, text);
        EXPECT_EQ(Utf8(Outline(routine)), "a: T;\n") << Utf8(type);
    }
    for (std::wstring unfinished : {L"(\n sOpen,\n sClosed", L"(sOpen", L"TDict<string,", L"set of (a,", L""}) {
        Parse(L"type TFoo = class\n type\n TOne = " + unfinished +
              L"\n private\n a: T;\n procedure B; end; TBar = class end;");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TFoo = class\n  a: T;\n  procedure B;\nTBar = class\n")
            << Utf8(unfinished);
    }
}

TEST_F(PascalParser, ReadsChrome) {
    const std::wstring members[] = {
        L"method A: sequence of String; iterator;",
        L"method B<T>(x: T): array of T; where T is class, T has constructor;",
        L"method C: nullable Int32; virtual;",
        L"property D: nullable Int32 read write;",
        L"property E: Int32 := 44;",
        L"property F: Int32 := 44 read write; virtual;",
        L"property G: Int32 private read write;",
        L"property H: Int32 read assembly or protected write;",
    };
    for (auto& member : members) {
        Parse(L"namespace U; interface type TFoo = class " + member + L" fLast: Int32; end; implementation end.");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), Utf8(L"TFoo = class\n  " + member + L"\n  fLast: Int32;\n"));
        EXPECT_EQ(Utf8(Messages()), "");
    }

    Parse(L"namespace U; interface type TFoo = class a: T; private invariants a > 0; public procedure B; end; "
          L"implementation end.");
    EXPECT_EQ(Find(L"TFoo", ckClass).Children[1]->GetDeclaration(), L"private invariants");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TFoo = class\n  a: T;\n  procedure B;\n");

    const std::wstring text = L"namespace U;\ninterface\nextension method String.Shout: String;\nprocedure P;\n"
                              L"implementation\nextension method String.Shout: String;\nbegin\nend;\n"
                              L"procedure P;\nvar a: T;\nrequire\n b > 0, c: 'why';\nbegin\nensure\n d;\nend;\nend.";
    Parse(text);
    EXPECT_EQ(Utf8(Messages()), "");
    EXPECT_EQ(Explorer->ModuleItem->ImplLineNr, 4);
    EXPECT_EQ(Explorer->ModuleItem->Children[1]->GetDeclaration(), L"extension method String.Shout: String;");
    EXPECT_TRUE(Find<TProcItem>(L"String.Shout", ckProcedure).ImplRef);
    TProcItem& body = *Find<TProcItem>(L"P", ckProcedure).ImplRef;
    const auto module = std::move(Explorer->ModuleItem);
    Explorer->ParseProcBody(&body, text);
    EXPECT_EQ(Utf8(Outline(body)), "a: T;\n");
}

TEST_F(PascalParser, KnowsTheTypeSectionsOfAClass) {
    for (std::wstring section : {L"  type", L"  private type"}) {
        Parse(L"type TFoo = class\n" + section + L"\n    TIn = class a: T; end;\n  var b: T;\n  end;");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TFoo = class\n  TIn = class\n    a: T;\n  b: T;\n");
    }
    Parse(
        L"type\n  TFoo = class\n\ttype TIn = Integer;\n\tprocedure A;\n  end;");   // a tab reaches further than one column
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TFoo = class\n  procedure A;\n");
    Parse(L"type TFoo = class\n  a: T;\ntype TBar = class\n  b: T;\n  end;");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TFoo = class\n  a: T;\nTBar = class\n  b: T;\n");
}

TEST_F(PascalParser, ReadsTheFirstBranchOfWhatCannotBeTwice) {
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"TFoo = class(TBar {$IFDEF X} , IFoo {$ENDIF}) a: T; end;", L"?TFoo = class(TBar, IFoo)\n  a: T;\n"},
        {L"TFoo = class{$IFDEF X}(TBar){$ELSE}(TBaz){$ENDIF} a: T; end;", L"?TFoo = class(TBar)\n  a: T;\n"},
        {L"IFoo = interface({$IFDEF X}{$ELSE}IBar{$ENDIF}) procedure A; end;",
         L"?IFoo = interface(IBar)\n  procedure A;\n"},
        {L"{$IFDEF X} TFoo = class(TBar) {$ELSE} TFoo = class(TBaz) {$ENDIF} a: T; end;",
         L"?TFoo = class(TBar)\n  a: T;\n"},
        {L"{$IFDEF X} TFoo = class {$ELSE} IFoo = interface procedure A; end; TFoo = class(TBar) {$ENDIF} a: T; end;",
         L"TFoo = class\nIFoo = interface\n  procedure A;\n?TFoo = class(TBar)\n  a: T;\n"},
        {L"TFoo = class a: {$IFDEF X}T;{$ELSE}U;{$ENDIF} b: T; end;", L"TFoo = class\n  !a: {$IFDEF X}T;\n  b: T;\n"},
        {L"TFoo = class function A: {$IFDEF X}T;{$ELSE}U;{$ENDIF} b: T; end;",
         L"TFoo = class\n  !function A: T;\n  b: T;\n"},
        {L"TFoo = class {$IFDEF X} {$ELSE} a: T; {$ENDIF} end;", L"TFoo = class\n  a: T;\n"},
        {L"TFoo = class(TBar) {$IFDEF X} a: T; {$ELSE} b: T; {$ENDIF} end;", L"TFoo = class(TBar)\n  a: T;\n  b: T;\n"},
        {L"TFoo = class function A: {$IFDEF X} T {$ELSE} U {$ENDIF}; b: T; end;",
         L"TFoo = class\n  !function A: T;\n  b: T;\n"},
        {L"TFoo = class procedure A{$IFDEF X}(b: T);{$ELSE}(c: T);{$ENDIF} virtual; d: T; end;",
         L"TFoo = class\n  !procedure A(b: T); virtual;\n  d: T;\n"},
        {L"TFoo = class property A: {$IFDEF X} T {$ELSE} U {$ENDIF} read B; end;",
         L"TFoo = class\n  !property A: T read B;\n"},
        {L"TFoo = class property A[b: T]: T read C; {$IFNDEF X} default; {$ENDIF} d: T; end;",
         L"TFoo = class\n  property A[b: T]: T read C;\n  d: T;\n"},
        {L"TFoo = class(TBar {$ELSE} , IFoo) a: T; end;", L"?TFoo = class(TBar, IFoo)\n  a: T;\n"},
    };
    for (auto& [text, outline] : cases) {
        Parse(L"unit U; interface type " + text + L" TLast = class end; implementation end.");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), Utf8(outline + L"TLast = class\n")) << Utf8(text);
        EXPECT_EQ(Utf8(Messages(msgError)), "") << Utf8(text);
    }
}

// What a user is typing must not take along what stands around it.
TEST_F(PascalParser, LosesNothingToUnfinishedCode) {
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"a: Integer\n b: T;", L"!a: Integer;\n  b: T;"},
        {L"a\n b: T;", L"!a: ;\n  b: T;"},
        {L"procedure A(x: Integer;\n procedure B;", L"!procedure A;\n  procedure B;"},
        {L"procedure A\n procedure B;", L"procedure A;\n  procedure B;"},
        {L"procedure\n procedure B;", L"procedure B;"},
        {L"property P: Integer read\n procedure B;", L"!property P: Integer read;\n  procedure B;"},
        {L"[Attribute(\n procedure B;", L"procedure B;"},
        {L"procedure A; {$IFDEF X} inline; {$ENDIF}\n b: T;", L"procedure A;\n  b: T;"},
        {L"procedure A(\n b: T;", L"!procedure A;\n  b: T;"},
        {L"procedure A(x: T;\n y: T);\n b: T;", L"procedure A(x: T; y: T);\n  b: T;"},
        {L"a: array[\n b: T;", L"!a: ;\n  b: T;"},
        {L"a: record\n  x: T;\n private b: T;", L"!a: record x: T;;\n  b: T;"},
        {L"{$IFDEF\n b: T; { of b }", L"b: T;"},
        {L"(*$IFDEF\n b: T; (* of b *)", L"b: T;"},
        {L"(*$X\n c: T; { of c }\n *) b: T;", L"b: T;"},
        {L"a:\n b: T;", L"!a: ;\n  b: T;"},
        {L"function A:\n b: T;", L"!function A;\n  b: T;"},
        {L"property P:\n b: T;", L"!property P;\n  b: T;"},
        {L"property P: T read\n b, c: T;", L"!property P: T read;\n  b, c: T;"},
    };
    for (auto& [text, outline] : cases) {
        Parse(L"type TFoo = class\n " + text + L"\n last: T; end; TBar = class end;");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)),
                  Utf8(L"TFoo = class\n  " + outline + L"\n  last: T;\nTBar = class\n"))
            << Utf8(text);
    }
    Parse(L"type TFoo = class\n a: T;\n\ntype TBar = class\n b: T; end;\nprocedure TBar.X; begin if a then "
          L"begin\nprocedure "
          L"TBar.Y; begin end;");
    EXPECT_EQ(Find(L"TFoo", ckClass).EndLineValue, 2);
    EXPECT_EQ(Find(L"X", ckMethodImpl).EndLineValue, 5);
    EXPECT_EQ(Find(L"Y", ckMethodImpl).EndLineValue, 6);
}

// The line above is still to be finished.
TEST_F(PascalParser, ReadsTheNextDeclaration) {
    for (std::wstring unfinished :
         {L"var a:", L"const A =", L"type T =", L"type T = set of", L"function F:", L"resourcestring a ="}) {
        Parse(L"implementation\n" + unfinished + L"\nprocedure TFoo.X;\nbegin\nend;");
        EXPECT_EQ(Find(L"X", ckMethodImpl).EndLineValue, 4) << Utf8(unfinished);
    }
    for (std::wstring heading : {L"(TBar", L"(TBar,", L"(TBar, IFoo", L"(", L" helper for"}) {
        Parse(L"type TFoo = class" + heading + L"\n a: T;\n b: T; end;");
        EXPECT_EQ(Find(L"TFoo", Explorer->ModuleItem->Children[0]->Kind).Children.size(), 2u) << Utf8(heading);
    }
    for (std::wstring unfinished : {L"class(TBar", L"class(TBar,", L"procedure(a: T", L"function(a:"}) {
        Parse(L"type\n TFoo = " + unfinished + L"\n\n TBar = class(TFoo)\n a: T; end;");
        EXPECT_EQ(Find(L"TBar", ckClass).Children.size(), 1u) << Utf8(unfinished);
    }
}

TEST_F(PascalParser, TakesNoNotesForCode) {
    const std::wstring module = L"implementation\nprocedure A; begin end;\nend .\n";
    EXPECT_EQ(Parse(module + L"procedure B; begin end;").EndLineValue, 2);
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "procedure A;\n");
    EXPECT_EQ(Parse(module + L"procedure B; begin end;\nend.").EndLineValue, 4);
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "procedure A;\nprocedure B;\n");
}

TEST_F(PascalParser, EndsACommentWhereACompilerDoes) {
    Parse(L"unit U;\n{\n  of the\n  interface\n  {$I x.inc}\ninterface\n(*\nprocedure Old;\nbegin "
          L"end;\n(**)\nprocedure A;\n"
          L"implementation\nend.");
    EXPECT_EQ(Explorer->ModuleItem->IntfLineNr, 5);
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "procedure A;\n");
}

TEST_F(PascalParser, SeesWhereATypeLacksItsEnd) {
    Parse(L"unit U;\ninterface\ntype\n  TFoo = class\n  type\n    a: T;\nprocedure P;\nimplementation\nend.");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TFoo = class\n  a: T;\nprocedure P;\n");
    EXPECT_EQ(Find(L"TFoo", ckClass).GetEndLine(), 5);
    Parse(L"implementation\ntype\n  TBar = record\nprocedure P;\nvar b: T;\nbegin\nend;\nend.");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TBar = record\nprocedure P;\n");
    EXPECT_EQ(Parse(L"implementation\ntype\n  TBaz = class\n    a: T;\n\nend.").EndLineValue, 5);
    EXPECT_EQ(Find(L"TBaz", ckClass).GetEndLine(), 4);
    Parse(L"type\n  TOdd = class\na: T;\n  end;\n  TBar = class\nimplementation\nend.");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "TOdd = class\n  a: T;\nTBar = class\n");
}

TEST_F(PascalParser, EndsARoutineWithTheLastEnd) {
    Parse(L"implementation\nprocedure A;\nbegin\n  if x then begin\nend;\n\n// about B\nprocedure B;\n"
          L"{$IFDEF X}\nbegin\n{$ELSE}\nbegin\n{$ENDIF}\nend;\n\n// about C\nprocedure C; begin end;\nend.");
    auto& first = Find<TProcItem>(L"A", ckProcedure);
    EXPECT_EQ(std::vector({first.EndLineValue, first.EndPos, first.BodyEndPos}), std::vector({4, 4, 1}));
    EXPECT_EQ(Find(L"B", ckProcedure).EndLineValue, 13);
    EXPECT_EQ(Find(L"C", ckProcedure).PrologLine, 15);

    for (auto* statements : {L"if x then begin\nend;\n", L"if x then begin if y then begin\nend;\n", L"x;\ny;\n"}) {
        auto& module = Parse(L"implementation\nprocedure A;\nbegin\n" + std::wstring(statements) + L"\nend.");
        EXPECT_EQ(module.EndLineValue, 6);
        EXPECT_LT(Find(L"A", ckProcedure).EndLineValue, 6);
    }
}

TEST_F(PascalParser, GivesEachBodyToItsHeading) {
    const std::wstring twoHeadings[] = {
        L"{$IFDEF X}\nprocedure A(b: T);\n{$ELSE}\nprocedure A(b: U);\n{$ENDIF}\nbegin end;\n",
        L"{$IFDEF X}\nprocedure A(b: T);\n{$ENDIF}\n{$IFDEF Y}\nprocedure A(b: U);\n{$ENDIF}\nbegin end;\n"};
    const std::wstring twoBodies[] = {
        L"procedure B;\n{$IFDEF X}\nbegin end;\n{$ELSE}\nasm end;\n{$ENDIF}\n",
        L"procedure B;\n{$IFDEF X}\nasm end;\n{$ELSE}\nvar c: T;\nbegin end;\n{$ENDIF}\n"};
    for (auto& headings : twoHeadings)
        for (auto& bodies : twoBodies) {
            Parse(L"unit U;\nimplementation\n" + headings + bodies + L"procedure C; begin end;\nend.");
            EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)),
                      "procedure A(b: T);\nprocedure A(b: U);\nprocedure B;\nprocedure C;\n");
            EXPECT_EQ(Find(L"B", ckProcedure).EndLineValue, Find(L"C", ckProcedure).LineNr - 2);
        }
    Parse(L"program P;\n" + twoHeadings[0] + L"procedure B; begin end;\nbegin end.");
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "procedure A(b: T);\nprocedure A(b: U);\nprocedure B;\n");

    for (const std::wstring next : {L"procedure C; begin end;\nbegin end.", L"begin end."}) {
        Parse(L"program P;\nprocedure A;\n{$IFDEF X}\nbegin end;\n{$ENDIF}\n{$IFDEF Y}\nvar b: T;\nbegin end;\n"
              L"{$ENDIF}\n" +
              next);
        EXPECT_EQ(Find(L"A", ckProcedure).EndLineValue, 7);
    }
    // Both branches close a block, and the routine goes on.
    Parse(L"implementation\nprocedure A;\nbegin\n  if b then begin\n{$IFDEF X}\n  end;\n  c;\n{$ELSE}\n  end;\n"
          L"  d;\n{$ENDIF}\n  begin\n  end;\nend;\nprocedure C; begin end;\nend.");
    EXPECT_EQ(Find(L"A", ckProcedure).EndLineValue, 13);

    const std::wstring isInline = L"{$IFDEF X}\nprocedure A; {$IFDEF Y}inline;{$ENDIF}\nbegin end;\n{$ELSE}\n";
    const std::wstring withLocals = L"procedure A;\n{$IFDEF X}\nprocedure B; begin end;\nbegin end;\n{$ELSE}\n";
    const std::tuple<std::wstring, const char*, int> otherBranches[] = {
        {isInline + L"procedure C; begin end;\ntype F = procedure;\n",
         "procedure A;\nprocedure C;\nF = procedure;\nprocedure D;\n", 3},
        {withLocals + L"procedure C; begin end;\nbegin end;\n",
         "procedure A;\n  procedure B;\n  procedure C;\nprocedure D;\n", 7},
        {withLocals + L"procedure C; begin end;\n",   // the next "begin" is still to be written
         "procedure A;\n  procedure B;\nprocedure C;\nprocedure D;\n", 4}};
    for (auto& [branches, outline, endOfA] : otherBranches) {
        Parse(L"program P;\n" + branches + L"{$ENDIF}\nprocedure D; begin end;\nbegin end.");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), outline);
        EXPECT_EQ(Find(L"A", ckProcedure).EndLineValue, endOfA);
    }

    Parse(L"program P;\nprocedure A;\nprocedure B; begin end;\nbegin\nend.");   // A is still to be written
    EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "procedure A;\nprocedure B;\n");
    EXPECT_EQ(Find(L"A", ckProcedure).EndLineValue, 1);

    // A directive is still to be written.
    for (const std::wstring typed :
         {L"begin\n{$IFDEF X}\nend;\n{$IFDEF Y}\n{$ELSE}\n{$ENDIF}\n", L"{$IFDEF X}\nbegin\nend;\n{$ELSE}\n",
          L"{$IFDEF X}\nbegin\nend;\n{$ELSE}\nprocedure B; begin end;\n"}) {
        Parse(L"program P;\nprocedure A;\n" + typed + L"begin end.");
        EXPECT_EQ(Find(L"A", ckProcedure).EndLineValue, 4);
    }

    const auto text = L"implementation\nprocedure C;\n" + twoHeadings[0] + twoBodies[0] +
                      L"var d: T;\nbegin end;\nprocedure E;\nvar f: T;\nbegin end;\nend.";
    Parse(text);
    auto& routine = Find<TProcItem>(L"C", ckProcedure);
    EXPECT_EQ(routine.EndLineValue, Find(L"E", ckProcedure).LineNr - 1);
    const auto module = std::move(Explorer->ModuleItem);
    Explorer->ParseProcBody(&routine, text);
    EXPECT_EQ(Utf8(Outline(routine)), "procedure A(b: T);\nprocedure A(b: U);\nprocedure B;\nd: T;\n");
}

TEST_F(PascalParser, ReadsTheHeaderBelowDirectives) {
    auto& module = Parse(L"{$IFDEF X}{$MODE Y}{$ENDIF}\n{ about U }\nprogram U;\nbegin end.");
    EXPECT_EQ(module.Name, L"U");
    EXPECT_EQ(module.ModuleType, mtProgram);
    EXPECT_EQ(module.PrologLine, 1);
}

TEST_F(PascalParser, RecordsPositions) {
    Parse(L"unit A.B;\n"                                     // 0
          L"interface\n"                                     // 1
          L"uses System, A.*, {$IFDEF X} C in 'c.pas';\n"    // 2
          L"type\n"                                          // 3
          L"  { About it }\n"                                // 4
          L"  [Serializable]\n"                              // 5
          L"  TFoo = class(TObject,\n"                       // 6
          L"    IFoo)\n"                                     // 7
          L"    class function F(a: Integer): Integer;\n"    // 8
          L"  end;\n"                                        // 9
          L"implementation\n"                                // 10
          L"class function TFoo.F(a: Integer): Integer;\n"   // 11
          L"  procedure Inner;\n"                            // 12
          L"  begin case x of 1: end end;\n"                 // 13
          L"begin\n"                                         // 14
          L"  x.end := 1\n"                                  // 15
          L"end;\n"                                          // 16
          L"end.\n");                                        // 17
    auto& module = *Explorer->ModuleItem;
    EXPECT_EQ(std::vector({module.IntfLineNr, module.ImplLineNr, module.EndLineValue}), std::vector({1, 10, 17}));
    EXPECT_EQ(module.Name, L"A.B");

    auto& uses = static_cast<TUsesClause&>(*module.Children[1]);
    EXPECT_EQ(uses.Units, (std::vector<TUsesClause::TUnit>{{L"System", L""}, {L"A.*", L""}, {L"C", L"c.pas"}}));
    EXPECT_EQ(uses.UsesList, L"System, A.*, {$IFDEF X} C in 'c.pas'");
    EXPECT_TRUE(uses.HasDirective);

    auto place = [](const TCodeItem& item) {
        return std::vector({item.PrologLine, item.LineNr, item.ItemStartPos, item.HeaderEndLineValue, item.HeaderEndPos,
                            item.EndLineValue, item.EndPos});
    };
    EXPECT_EQ(place(Find(L"TFoo", ckClass)), std::vector({4, 6, 3, 7, 9, 9, 6}));
    EXPECT_EQ(place(Find(L"F", ckMethod)), std::vector({-1, 8, 5, 8, 42, 8, 42}));
    auto& body = Find<TProcItem>(L"F", ckMethodImpl);
    EXPECT_EQ(place(body), std::vector({-1, 11, 1, 11, 43, 16, 4}));
    EXPECT_EQ(std::vector({body.BeginLineValue, body.BeginPos, body.BodyEndLineValue, body.BodyEndPos}),
              std::vector({14, 1, 16, 1}));
    EXPECT_EQ(place(*body.Children[0]), std::vector({-1, 12, 3, 12, 18, 13, 29}));
    EXPECT_EQ(Find<TProcItem>(L"F", ckMethod).ImplRef, &body);
}

TEST_F(PascalParser, KnowsTheGuidOfAnInterfaceFromAttributes) {
    Parse(L"type IFoo = interface\n { of the GUID }\n ['{1}']\n { of A }\n [Attr]\n procedure A;\n ['b']\n procedure "
          L"B;\n end;");
    EXPECT_EQ(Find<TClassItem>(L"IFoo", ckInterface).TypeText, L"'{1}'");
    EXPECT_EQ(Find(L"A", ckMethod).PrologLine, 3);
    EXPECT_EQ(Find(L"B", ckMethod).PrologLine, 6);
    Parse(L"type IFoo = interface\n ['{1}']\n procedure A; end;");
    EXPECT_EQ(Find(L"A", ckMethod).PrologLine, -1);
}

TEST_F(PascalParser, LeavesHeadlinesWhereTheyStand) {
    Parse(L"type TFoo = class\n private\n { Private declarations }\n a: T;\n public\n // Public declarations\n"
          L" { of b }\n b: T; end;\n TGen<T> = class\n procedure C; end;\nimplementation\n"
          L"//======\n// TFoo\n//======\n\n// about A\nprocedure TFoo.A;\nbegin\nend;\n"
          L"{ TGen<T> }\nprocedure TGen<T>.C;\nbegin\nend;\n{ D }\nprocedure D;\nbegin\nend;");
    EXPECT_EQ(Find(L"a", ckField).PrologLine, -1);
    EXPECT_EQ(Find(L"b", ckField).PrologLine, 6);
    EXPECT_EQ(Find(L"A", ckMethodImpl).PrologLine, 15);
    EXPECT_EQ(Find(L"C", ckMethodImpl).PrologLine, -1);
    EXPECT_EQ(Find(L"D", ckProcedure).PrologLine, 23);
    for (const std::wstring headline : {L"{ Private-Deklarationen }", L"{ Déclarations privées }"}) {
        Parse(L"type TFoo = class\n private\n " + headline + L"\n a: T; end;");
        EXPECT_EQ(Find(L"a", ckField).PrologLine, -1) << Utf8(headline);
    }
}

TEST_F(PascalParser, LinksABodyInEachBranchToOneDeclaration) {
    Parse(L"unit U; interface type TFoo = class\n procedure A;\n procedure B(x: T); overload;\n procedure B; "
          L"overload;\n end;\n"
          L"procedure P;\n implementation\n"
          L"{$IFDEF X}\n procedure TFoo.A; begin end;\n procedure TFoo.B(x: T); begin end;\n procedure P; begin end;\n"
          L"{$ELSE}\n procedure TFoo.A; begin end;\n procedure TFoo.B(x: T {of B}); begin end;\n procedure P; begin "
          L"end;\n"
          L"{$ENDIF}\n procedure TFoo.B; begin end;\n end.");
    EXPECT_EQ(Find(L"TFoo", ckClass).Children.size(), 3u);
    EXPECT_EQ(Utf8(Messages()), "");
    for (auto& item : Explorer->ModuleItem->Children) {
        auto* routine = dynamic_cast<TProcItem*>(item.get());
        if (!routine || item->LineNr < Explorer->ModuleItem->ImplLineNr) continue;
        ASSERT_TRUE(routine->DeclRef) << item->LineNr;
        const auto bodies = routine->DeclRef->Bodies();
        EXPECT_EQ(bodies.size(), routine->Parameters.empty() && item->Name == L"B" ? 1u : 2u);
        EXPECT_TRUE(std::ranges::is_sorted(bodies, {}, &TCodeItem::LineNr));
        EXPECT_NE(std::ranges::find(bodies, routine), bodies.end());
    }
    std::vector<TProcItem*> methods;
    Find<TClassItem>(L"TFoo", ckClass).CollectMethodImpls(methods);
    EXPECT_EQ(methods.size(), 5u);
}

TEST_F(PascalParser, LinksImplementations) {
    Parse(
        L"unit U; interface type TFoo = class\n"
        L"procedure A(x: Integer); overload;\n procedure A(s: string); overload;\n procedure B(x: Integer);\n end;\n"
        L"{$ELSE} TFoo = class\n procedure C; end;\n TGen<K, V> = class procedure D; end;\n procedure P(a: Integer);\n"
        L"implementation\n"
        L"procedure tfoo.a(s: string); begin end;\n procedure TFoo.A(x: integer); begin end;\n"
        L"procedure TFoo.B(s: string); begin end;\n procedure TFoo.C; begin end;\n procedure TFoo.Extra; begin end;\n"
        L"procedure TGen<X, Y>.D; begin end;\n procedure TMissing.X; begin end;\n procedure TMissing.Y; begin end;\n"
        L"procedure P(a: Integer); begin end;\n procedure Own; begin end; end.");
    for (auto& item : Explorer->ModuleItem->Children) {
        if (item->Kind != ckMethodImpl && item->LineNr < Explorer->ModuleItem->ImplLineNr) continue;
        auto* routine = dynamic_cast<TProcItem*>(item.get());
        if (!routine) continue;
        ASSERT_EQ(!routine->DeclRef, item->Name == L"Own") << Utf8(item->Name);
        if (!routine->DeclRef) continue;
        EXPECT_EQ(routine->DeclRef->ImplRef, routine);
        EXPECT_EQ(SameText(routine->DeclRef->Parameters, routine->Parameters), item->Name != L"B");
    }
    EXPECT_TRUE(Find(L"P", ckProcedure).IsPublic());
    EXPECT_FALSE(Find(L"Own", ckProcedure).IsPublic());
    EXPECT_EQ(Utf8(Messages()), "Class TMissing interface not found in line 17 col 2\n"
                                "Associated method implementation with different parameter list in line 13 col 1\n"
                                "TFoo.Extra declaration not found in line 15 col 2\n");
    EXPECT_TRUE(Find<TMethodItem>(L"Y", ckMethod).Stub());
}

TEST_F(PascalParser, ReportsWhatItCannotRead) {
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"procedure P; virtual;", L"Illegal procedure directives in line 1 col 14"},
        {L"type T = class procedure A; forward; end;", L"Unexpected directive in line 1 col 29"},
        {L"type T = record case a of 1: (); end;", L"variant records not supported in line 1 col 17"},
        {L"{$REGION 'a'}{$REGION b}", L"Unmatched $REGION in line 1 col 0\nUnmatched $REGION in line 1 col 0"},
        {L"{$ENDREGION}", L"Unmatched $ENDREGION in line 1 col 1"},
        {L"{$REGION 'a}{$ENDREGION}", L"Error in region name (unterminated string)"},
        {L"type T = class {$IFDEF X} end; {$ENDIF}", L"Ignored compiler directive: {$IFDEF X} in line 1 col 16"},
        {L"type T = class a: 'x\n end;", L"Invalid token in line 1 col 19\nUnexpected token \"'x\" in line 1 col 19"},
        {L"procedure", L"Unexpected token \"\" in line 1 col 10"},
    };
    for (auto& [text, messages] : cases) {
        Parse(text);
        EXPECT_EQ(Utf8(Messages()), Utf8(messages + L"\n")) << Utf8(text);
    }
}

TEST_F(PascalParser, ReadsDelphiSections) {
    auto& module = Parse(
        L"unit U; interface type TFoo = class\n strict private a: T;\n published b: T;\n protected c: T;\n end;\n"
        L"implementation\n var Assembly: T; r: record a: T; end;\n procedure P;\n type TLocal = record a: T; end;"
        L" TProc = procedure(a: T);\n begin asm jmp @end end; end;\n"
        L"initialization\n Assembly.Load; if a then begin end;\nfinalization\n Static := nil;\nend.");
    EXPECT_EQ(Find(L"a", ckField).Visibility, scPrivate);
    EXPECT_EQ(Find(L"b", ckField).Visibility, scPublished);
    EXPECT_EQ(Find(L"c", ckField).Visibility, scStrictProtected);
    EXPECT_EQ(Find(L"TFoo", ckClass).Children[0]->GetDeclaration(), L"strict private");
    EXPECT_EQ(Utf8(Outline(module)), "TFoo = class\n  a: T;\n  b: T;\n  c: T;\nprocedure P;\n");
    ASSERT_EQ(module.Children.size(), 6);
    EXPECT_EQ(module.Children[3]->EndLineValue, 9);
    EXPECT_EQ(module.Children[5]->GetDeclaration(), L"finalization");
    EXPECT_EQ(Utf8(Messages()), "");
}

// What Chrome has a form of its own for, as commands write it into other modules.
TEST_F(PascalParser, WritesDelphiInUnits) {
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"method A(b: T := 5; c: T := nil): T;", L"function A(b: T = 5; c: T = nil): T;"},
        {L"method A;", L"procedure A;"},
        {L"finalizer Finalize;", L"destructor Finalize;"},
        {L"event E: T delegate F;", L"property E: T read F write F;"},
        {L"destructor Destroy; override; deprecated 'why';", L"destructor Destroy; override; deprecated 'why';"},
        {L"strict protected", L"strict protected"},
        {L"published", L"published"},
    };
    for (auto& [text, declaration] : cases) {
        Parse(L"unit U; interface type TFoo = class " + text + L" end; implementation end.");
        EXPECT_EQ(Find(L"TFoo", ckClass).Children[0]->GetDeclaration(), declaration);
    }
    Parse(L"unit U; interface type TFoo = class sealed(TBar) end; implementation end.");
    auto& type = Find<TClassItem>(L"TFoo", ckClass);
    EXPECT_TRUE(type.Directives.Has(cldSealed));
    EXPECT_EQ(type.GetDeclaration(), L"TFoo = class sealed(TBar)");
    EXPECT_TRUE(type.GetLanguage().Validator().IsValidIdentifier(L"Flags"));
    Parse(L"namespace U; interface type TFoo = sealed class end; implementation end.");
    EXPECT_FALSE(Find(L"TFoo", ckClass).GetLanguage().Validator().IsValidIdentifier(L"Flags"));
}

TEST_F(PascalParser, ReadsPieces) {
    EXPECT_EQ(Utf8(Outline(Parse(L"a: T; procedure B; class var c: T;", true))), "a: T;\nprocedure B;\nc: T;\n");

    const std::wstring include = L"procedure A; forward;\n procedure B;\n begin end;\n procedure C; begin end;";
    Parse(include);
    EXPECT_EQ(Find<TProcItem>(L"B", ckProcedure).BodyEndLineValue, 2);
    EXPECT_EQ(Find<TProcItem>(L"C", ckProcedure).Parent, Explorer->ModuleItem.get());

    const std::wstring text =
        L"implementation\nprocedure TFoo.A(a: T);\n var b, c: T;\n const D = 5;\n type TL = record x: T; end; TM = T;\n"
        L" resourcestring R = 'r';\n function E: T; var f: T; begin end;\n begin g := 1; end;\n var h: T;";
    Parse(text);
    auto module = std::move(Explorer->ModuleItem);
    auto& routine = static_cast<TProcItem&>(*module->Children[1]);
    EXPECT_EQ(Utf8(Outline(routine)), "function E: T;\n");
    Explorer->ParseProcBody(&routine, text);
    EXPECT_EQ(Utf8(Outline(routine)), "b, c: T;\nD = 5;\nR = 'r';\nfunction E: T;\n  f: T;\n");
}

TEST_F(PascalParser, PassesOverStatements) {
    for (std::wstring body : {L"a := method(b: T) begin end; F(procedure begin end, function: T begin end);",
                              L"constructor(a); x.end; Y.Class;", L"if method then Method := asm; asm := 5;",
                              L"asm\n jmp @end\n @end: end;", L"repeat case a of 1: try finally end; end; until b;",
                              L"var type_: T := new class(a := 1);", L"a := b as record; &end := 1; // end",
                              L"Assembly.Load; private := static;"}) {
        Parse(L"implementation procedure A; begin\n " + body + L"\n end;\n procedure B; begin end; end.");
        EXPECT_EQ(Utf8(Outline(*Explorer->ModuleItem)), "procedure A;\nprocedure B;\n") << Utf8(body);
        EXPECT_EQ(Find<TProcItem>(L"B", ckProcedure).LineNr, Find<TProcItem>(L"A", ckProcedure).EndLineValue + 1)
            << Utf8(body);
        EXPECT_EQ(Utf8(Messages()), "") << Utf8(body);
    }
}

TEST_F(PascalParser, StopsWhenAsked) {
    std::wstring text = L"implementation procedure A; begin ";
    for (int i = 0; i < 10'000; i++)
        text += L"x := 1;\n";
    int line = 0;
    TChromeModuleExplorer explorer;
    explorer.OnQueryAbort = [&](int at) {
        line = at;
        return true;
    };
    EXPECT_FALSE(explorer.Explore(text));
    EXPECT_LT(line, 2000);
}

#include "engine/editor/ClipboardCommands.h"
#include "PascalFixture.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/model/CodeItemModel.h"

class PascalPaste : public TPascalFixture {
protected:
    TEntityCopy Routines(std::initializer_list<const wchar_t*> names) {
        TEntityCopy copy{copyModule, M.Module.get()};
        for (auto* name : names)
            copy.Items.push_back(&M.Item(name));
        return copy;
    }
    std::wstring Pasted(const wchar_t* into, const TLines& lines, const wchar_t* target = nullptr) {
        M.Open(into);
        auto* item = target ? &M.Item(target) : nullptr;
        PasteLines(Editor, item, M.Module.get(), lines);
        return M.Host.Text();
    }
};

static const wchar_t WithRoutines[] =
    L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    procedure M;\r\n  end;\r\n\r\n// p\r\nprocedure P;\r\n"
    L"\r\nimplementation\r\n\r\nprocedure TA.M;\r\nbegin\r\nend;\r\n\r\nprocedure P;\r\n  procedure N;\r\n"
    L"  begin\r\n  end;\r\nbegin\r\nend;\r\n\r\nprocedure H; begin end;\r\n\r\nend.\r\n";
static const wchar_t Empty[] = L"unit B;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\nend.\r\n";

TEST_F(PascalPaste, CopiesRoutinesWithBothTheirHalves) {
    M.Open(WithRoutines);
    const TLines p{L"procedure P;", L"  procedure N;", L"  begin", L"  end;", L"begin", L"end;", L""};
    TLines unit{L"//LWWIN:MODULECOPY",
                L"unit _LW_Copy_Buffer_;",
                L"",
                L"interface",
                L"",
                L"// p",
                L"procedure P;",
                L"",
                L"",
                L"implementation",
                L""};
    unit.insert(unit.end(), p.begin(), p.end());
    unit.insert(unit.end(), {L"", L"end."});
    EXPECT_EQ(CopyToStrings(Editor, Routines({L"P"})), unit);
    EXPECT_EQ(CopyToStrings(Editor, Routines({L"N"})),
              (TLines{L"//LWWIN:PROCEDURECOPY", L"  procedure N;", L"  begin", L"  end;", L""}));
    M.Open(L"unit U;\r\nimplementation\r\n// a\r\nprocedure A; begin end; procedure B; begin\r\nend; procedure C; "
           L"begin end; // "
           L"c\r\nend.\r\n");
    for (auto& [name, code] : {std::pair(L"A", TLines{L"// a", L"procedure A; begin end;"}),
                               std::pair(L"B", TLines{L"procedure B; begin", L"end;"})}) {
        auto lines = CopyToStrings(Editor, Routines({name}));
        EXPECT_NE(std::search(lines.begin(), lines.end(), code.begin(), code.end()), lines.end()) << Utf8(name);
        EXPECT_EQ(lines.size(), code.size() + 11);
    }
    M.Open(WithRoutines);
    auto type = CopyToStrings(Editor, {copyClass, &M.Item(L"TA"), {}});
    EXPECT_EQ(type, (TLines{L"//LWWIN:CLASSCOPY", L"unit _LW_Copy_Buffer_;", L"", L"interface", L"", L"type",
                            L"  TA = class", L"    procedure M;", L"  end;", L"", L"", L"implementation", L"", L"",
                            L"procedure TA.M;", L"begin", L"end;", L"", L"end."}));
}

TEST_F(PascalPaste, MovesRoutinesIntoAnotherUnit) {
    M.Open(WithRoutines);
    auto lines = CutToStrings(Editor, Routines({L"P", L"H"}));
    EXPECT_EQ(
        M.Host.Text(),
        L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    procedure M;\r\n  end;\r\n\r\nimplementation\r\n\r\n"
        L"procedure TA.M;\r\nbegin\r\nend;\r\n\r\nend.\r\n");
    EXPECT_EQ(Pasted(Empty, lines),
              L"unit B;\r\n\r\ninterface\r\n\r\n// p\r\nprocedure P;\r\n\r\nimplementation\r\n\r\nprocedure P;\r\n  "
              L"procedure N;\r\n"
              L"  begin\r\n  end;\r\nbegin\r\nend;\r\n\r\nprocedure H; begin end;\r\n\r\nend.\r\n");
    EXPECT_EQ(Editor.EditResult.EntityLines, (std::vector{5, 16}));
    EXPECT_EQ(Pasted(L"program C;\r\nbegin\r\nend.\r\n", lines),
              L"program C;\r\n\r\nprocedure P;\r\n  procedure N;\r\n  begin\r\n  "
              L"end;\r\nbegin\r\nend;\r\n\r\nprocedure H; begin "
              L"end;\r\n\r\n"
              L"begin\r\nend.\r\n");
}

TEST_F(PascalPaste, CutsNeitherMoreNorLessThanItCopies) {
    M.Open(WithRoutines);
    auto lines = CutToStrings(Editor, Routines({L"N", L"H"}));
    EXPECT_EQ(std::count(lines.begin(), lines.end(), L"procedure P;"), 0);
    EXPECT_NE(M.Host.Text().find(L"procedure N;"), std::wstring::npos);
    EXPECT_EQ(M.Host.Text().find(L"procedure H;"), std::wstring::npos);
    Clipboard().SetText(L"mine");
    EXPECT_THROW(CutToClipboard(Editor, {copyMembers, &M.Item(L"TA"), {&M.Item(L"M")}}), EZERavuvException);
    // "interface"
    EXPECT_THROW(CutToClipboard(Editor, {copyModule, M.Module.get(), {M.Module->GetFirstChild()}}), EAbort);
    EXPECT_EQ(Clipboard().Text(), L"mine");
}

TEST_F(PascalPaste, PutsLocalRoutinesWhereTheyFit) {
    const TLines local{L"//LWWIN:PROCEDURECOPY", L"  procedure N;", L"  begin", L"  end;", L""};
    EXPECT_EQ(
        Pasted(L"unit A;\r\nimplementation\r\nprocedure P; begin x; end; // p\r\nend.\r\n", local, L"P"),
        L"unit A;\r\nimplementation\r\nprocedure P;\r\n  procedure N;\r\n  begin\r\n  end;\r\n\r\nbegin x; end; // "
        L"p\r\nend.\r\n");
    EXPECT_EQ(
        Pasted(Empty, local),
        L"unit B;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\n  procedure N;\r\n  begin\r\n  end;\r\n\r\nend.\r\n");
    const TLines forward{L"//LWWIN:PROCEDURECOPY", L"procedure N; forward;", L"procedure N;", L"begin", L"end;"};
    EXPECT_EQ(Pasted(Empty, forward),
              L"unit B;\r\n\r\ninterface\r\n\r\nimplementation\r\n\r\nprocedure N; forward;\r\n\r\n"
              L"procedure N;\r\nbegin\r\nend;\r\n\r\nend.\r\n");
    EXPECT_EQ(ErrorOf([&] { Pasted(L"unit A;\r\nimplementation\r\nprocedure P; external;\r\nend.\r\n", local, L"P"); }),
              L"Cannot paste local procedures in P");
    EXPECT_EQ(ErrorOf([&] { Pasted(Empty, {L"//LWWIN:PROCEDURECOPY", L"x"}); }), L"Nothing found to insert");
    EXPECT_EQ(M.Host.Text(), Empty);
}

TEST_F(PascalPaste, TurnsMethodsIntoProcedures) {
    const TLines members{L"//LWWIN:MEMBERSCOPY",
                         L"unit U;",
                         L"interface",
                         L"type",
                         L"  TA = class",
                         L"    constructor Create; override;",
                         L"    function B<T>: Integer; message 3; stdcall;",
                         L"    procedure A(x: Integer); virtual; abstract;",
                         L"  end;",
                         L"implementation",
                         L"constructor TA.Create; begin c; end; // c",
                         L"function TA.B<T>: Integer;",
                         L"begin",
                         L"end;",
                         L"end."};
    EXPECT_EQ(Pasted(Empty, members),
              L"unit B;\r\n\r\ninterface\r\n\r\nprocedure A(x: Integer);\r\n\r\nfunction B: Integer; "
              L"stdcall;\r\n\r\nprocedure "
              L"Create;\r\n\r\n"
              L"implementation\r\n\r\nprocedure A(x: Integer);\r\nbegin\r\n  // TODO -cLW: A default body "
              L"inserted\r\nend;\r\n\r\n"
              L"function B: Integer;\r\nbegin\r\nend;\r\n\r\nprocedure Create; begin c; end; // c\r\n\r\nend.\r\n");
    EXPECT_EQ(ErrorOf([&] {
                  Pasted(Empty, {L"//LWWIN:MEMBERSCOPY", L"unit U;"});
              }),
              L"No methods found to convert to procedures");
    TLines unclosed(members.begin(), members.end() - 4);
    unclosed.push_back(L"function TA.B<T>(x: Integer { b");
    EXPECT_NE(ErrorOf([&] { Pasted(Empty, unclosed); }), L"");
}

TEST_F(PascalPaste, PutsImplementationsInTheOrderOfTheirDeclarations) {
    auto order = [&](const wchar_t* text, const wchar_t* container) {
        M.Open(text);
        Editor.RearrangeMembers(container ? &M.Item(container) : M.Module.get(), ImplementationsInDeclarationOrder);
        return M.Host.Text();
    };
    EXPECT_EQ(order(L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    procedure M;\r\n    procedure N;\r\n  "
                    L"end;\r\nimplementation\r\n"
                    L"procedure TA.N;\r\nbegin\r\nend;\r\n\r\n// m\r\nprocedure TA.M;\r\nbegin\r\nend;\r\nend.\r\n",
                    L"TA"),
              L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    procedure M;\r\n    procedure N;\r\n  "
              L"end;\r\nimplementation\r\n\r\n"
              L"// m\r\nprocedure TA.M;\r\nbegin\r\nend;\r\n\r\nprocedure TA.N;\r\nbegin\r\nend;\r\n\r\nend.\r\n");
    // Those in a region stay, and forward declarations come first.
    EXPECT_EQ(order(L"unit A;\r\nimplementation\r\n\r\n{$REGION 'r'}\r\nprocedure R; forward;\r\nprocedure R; begin "
                    L"end;\r\n{$ENDREGION}\r\n\r\n"
                    L"procedure Q; forward;\r\n\r\nprocedure P; forward;\r\n\r\nprocedure P;\r\nbegin\r\nend;\r\n\r\n"
                    L"procedure Q;\r\nbegin\r\nend;\r\n\r\nend.\r\n",
                    nullptr),
              L"unit A;\r\nimplementation\r\n\r\n{$REGION 'r'}\r\nprocedure R; forward;\r\nprocedure R; begin "
              L"end;\r\n{$ENDREGION}\r\n\r\n"
              L"procedure Q; forward;\r\n\r\nprocedure P; forward;\r\n\r\nprocedure Q;\r\nbegin\r\nend;\r\n\r\n"
              L"procedure P;\r\nbegin\r\nend;\r\n\r\nend.\r\n");
    EXPECT_THROW(order(Empty, nullptr), ENothingToArrange);
}

TEST_F(PascalPaste, RearrangesTheMembersOfAClass) {
    struct TSorter : TCodeWizards {
        TLines SortClass(TModuleEditor& editor, TClassItem&, const TItemList& members, bool) override {
            TLines lines;
            for (auto* member : members)
                lines.push_back(editor.GetSourceLine(member->LineNr));
            return lines;
        }
    } sorter;
    auto reverse = [](auto&, auto& members, auto&, auto& parts) {
        std::reverse(members.begin(), members.end());
        parts = rpMembers;
        return true;
    };
    M.Open(L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    a: Integer;\r\n    b: Integer;\r\n  end;\r\nend.\r\n");
    Editor.RearrangeMembers(&M.Item(L"TA"), reverse);
    EXPECT_EQ(
        M.Host.Text(),
        L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n    b: Integer;\r\n    a: Integer;\r\n  end;\r\nend.\r\n");
}

TEST_F(PascalPaste, FindsTypesInTheModulesThatAreUsed) {
    struct TModel : TCodeItemModel {
        TTypeLocationList FindTypes(TSourceLanguageKind, std::wstring_view name, TCodeItems, TTypeSearch) override {
            TTypeLocationList list;
            for (auto* file : {L"C:\\a\\First.pas", L"C:\\b\\Second.pas", L"C:\\c\\Third.pas"})
                if (name == L"IRun") list.emplace_back().FileName = file;
            return list;
        }
    } model;
    struct TTexts : TModuleTexts {
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override {
            return L"unit R;\r\ninterface\r\ntype\r\n  IRun = interface\r\n    procedure Run;\r\n  end;\r\nend.\r\n";
        }
    } texts;
    std::wstring file;
    auto find = [&](const wchar_t* text) {
        M.Open(text);
        return Editor.FindType(L"IRun", ckInterface, file);
    };
    EXPECT_TRUE(find(Empty));
    EXPECT_EQ(file, L"C:\\a\\First.pas");
    EXPECT_TRUE(find(L"unit A;\r\ninterface\r\nuses third;\r\nimplementation\r\nuses Second;\r\nend.\r\n"));
    EXPECT_EQ(file, L"C:\\c\\Third.pas");
    EXPECT_FALSE(Editor.FindType(L"IOther", ckInterface, file));
    EXPECT_EQ(file, L"");
    auto code = Editor.GetRefTypeAsCode(L"R.pas", L"IRun", ckInterface);
    EXPECT_EQ(code[0], L"//LWWIN:MEMBERSCOPY");
    EXPECT_EQ(code[7], L"    procedure Run;");
    EXPECT_THROW(Editor.GetRefTypeAsCode(L"R.pas", L"IRun", ckClass), EAbort);
}

TEST_F(PascalPaste, KeepsThePathsOfUnits) {
    auto text = Pasted(Empty, {L"//LWWIN:MODULECOPY", L"unit C;", L"interface", L"uses D, E in 'x\\E.pas';",
                               L"implementation", L"end."});
    EXPECT_EQ(text, L"unit B;\r\n\r\ninterface\r\n\r\nuses D, E in 'x\\E.pas';\r\n\r\nimplementation\r\n\r\nend.\r\n");
}

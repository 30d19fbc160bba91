#include "engine/pascal/uses/UsesClauses.h"
#include "engine/pascal/uses/UsesMenu.h"
#include "rtl/settings/IniFile.h"
#include "ScriptedUser.h"
#include "shared/files/Paths.h"
#include "shared/MessageServer.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/SortingOpts.h"
#include "support/OwnFolders.h"
#include "ui/Forms.h"

class PascalUses : public testing::Test {
protected:
    struct TRegistered {
        TRegistered() { RegisterPascalOptions(); }
    } Registered;   // before the editor takes its options
    TScriptedUser User;
    TParsedModule<TPascalModuleEditor> M{lanPascal, L""};
    TPascalModuleEditor& Editor = M.Editor;

    template <class F> std::wstring After(std::wstring text, F command) {
        M.Open(std::move(text));
        command();
        return M.Host.Text();
    }
    static std::wstring Unit(const std::wstring& interfaceUses, const std::wstring& implementationUses = {}) {
        return L"unit A;\r\n\r\ninterface\r\n\r\n" + interfaceUses + L"implementation\r\n\r\n" + implementationUses +
               L"end.\r\n";
    }
};

TEST_F(PascalUses, AddsUnitsWhereAClauseCanStand) {
    struct {
        std::wstring Text;
        const wchar_t* Units;
        bool InterfaceSide;
        std::wstring Result;
    } cases[] = {
        {Unit(L"uses  B ; // b\r\n\r\n"), L"Classes, classes,b  SysUtils", true,
         Unit(L"uses  B , Classes, SysUtils; // b\r\n\r\n")},
        {Unit(L""), L"B,\"C in 'c d.pas'\",E as F", true, Unit(L"uses B, C in 'c d.pas', E as F;\r\n\r\n")},
        {Unit(L""), L"B", false, Unit(L"", L"uses B;\r\n\r\n")},
        {L"unit A; interface type T = Integer; implementation end.\r\n", L"B", true,
         L"unit A; interface\r\n\r\nuses B;\r\n\r\ntype T = Integer; implementation end.\r\n"},
        {L"program A; begin end.\r\n", L"B", true, L"program A;\r\n\r\nuses B;\r\n\r\nbegin end.\r\n"},
        {L"program A(input,\r\n  output);\r\n\r\nbegin\r\nend.\r\n", L"B", true,
         L"program A(input,\r\n  output);\r\n\r\nuses B;\r\n\r\nbegin\r\nend.\r\n"},
        {L"program A;\r\nuses\r\n  B; // b\r\nbegin\r\nend.\r\n", L"C,D", false,
         L"program A;\r\nuses\r\n  B, // b\r\n  C,\r\n  D;\r\nbegin\r\nend.\r\n"},
        {L"program A;\r\nuses B; begin end.\r\n", L"C", false, L"program A;\r\nuses B,\r\nC; begin end.\r\n"},
        {L"unit A;\r\ninterface\r\nuses B;\r\n", L"C", false, L"unit A;\r\ninterface\r\nuses B, C;\r\n"},
    };
    for (auto& test : cases)
        EXPECT_EQ(After(test.Text, [&] { EXPECT_GE(Editor.AddUnitsToUses(test.InterfaceSide, test.Units, false), 0); }),
                  test.Result);

    auto text = Unit(L"uses B, C;\r\n\r\n");
    EXPECT_EQ(After(text, [&] { EXPECT_EQ(Editor.AddUnitsToUses(true, L" c,b ,", true), -1); }), text);
    // What is used already, and the unit itself
    text = Unit(L"uses B;\r\n\r\n", L"uses C;\r\n\r\n");
    EXPECT_EQ(After(text, [&] { EXPECT_EQ(Editor.AddUnitsToUses(false, L"B,a,C", false), -1); }), text);
    EXPECT_EQ(After(text, [&] { EXPECT_EQ(Editor.AddUnitsToUses(true, L"A", false), -1); }), text);
    for (auto* wrong : {L"D; var X: Integer", L"D {", L"D in", L"D.", L"begin", L"D as 'x'"}) {
        EXPECT_FALSE(ErrorOf([&] { Editor.AddUnitsToUses(true, wrong, false); }).empty()) << Utf8(wrong);
        EXPECT_EQ(M.Host.Text(), text);
    }
    EXPECT_EQ(Editor.AddUnitsToUses(true, L"D", true), 4);
    EXPECT_EQ(Editor.EditResult.EntityLines, std::vector{4});
    EXPECT_EQ(Editor.EditResult.Cursor, (TTextPos{4, -1}));
}

TEST_F(PascalUses, ReachesEveryBranchOfAConditional) {
    struct TServer : TUsesClauseServer {
        bool AskUnits(std::wstring& units, bool&) override {
            units = L"B";
            return true;
        }
    } server;
    static const std::pair<std::wstring, std::wstring> cases[] = {
        {L"{$IFDEF X} uses T; {$ELSE} uses B; {$ENDIF}\r\n", L"{$IFDEF X} uses T, B; {$ELSE} uses B; {$ENDIF}\r\n"},
        {L"{$IFDEF X}\r\nuses T;\r\n{$ENDIF}\r\n", L"{$IFDEF X}\r\nuses T, B;\r\n{$ELSE}\r\nuses B;\r\n{$ENDIF}\r\n"},
        {L"uses T{$IFDEF X}, B{$ENDIF};\r\n", L"uses T{$IFDEF X}, B{$ELSE}, B{$ENDIF};\r\n"},
        {L"uses {$IFDEF X} B, {$ELSE} C, {$ENDIF} T;\r\n", L"uses {$IFDEF X} B, {$ELSE} C, B, {$ENDIF} T;\r\n"},
        {L"uses {$IFDEF X} C, {$ENDIF} B;\r\n", L"uses {$IFDEF X} C, {$ENDIF} B;\r\n"}};
    for (auto& [before, after] : cases) {
        M.Open(L"unit A;\r\ninterface\r\n¦" + before + L"implementation\r\nend.\r\n");
        Editor.UseUnit();
        EXPECT_EQ(M.Host.Text(), L"unit A;\r\ninterface\r\n" + after + L"implementation\r\nend.\r\n");
    }
}

TEST_F(PascalUses, WrapsAClauseThatGrowsPastTheMargin) {
    const std::wstring units(60, L'B');
    EXPECT_EQ(After(Unit(L"uses " + units + L";\r\n\r\n"),
                    [&] { Editor.AddUnitsToUses(true, L"Classes,SysUtils,Forms", false); }),
              Unit(L"uses " + units + L", Classes,\r\n  SysUtils, Forms;\r\n\r\n"));
    Editor.AddUnitsToUses(true, L"C" + units, false);
    EXPECT_EQ(M.Host.Text(),
              Unit(L"uses " + units + L", Classes,\r\n  SysUtils, Forms,\r\n  C" + units + L";\r\n\r\n"));
}

TEST_F(PascalUses, MovesUnitsBetweenTheClausesAndBack) {
    auto move = [&] { Editor.MoveUp(); };
    struct {
        std::wstring Interface, Implementation, MovedInterface, MovedImplementation;
    } cases[] = {
        {L"uses B, ¦C;\r\n\r\n", L"uses D;\r\n\r\n", L"uses B;\r\n\r\n", L"uses D, C;\r\n\r\n"},
        {L"uses B, ¦C in 'c.pas';\r\n\r\n", L"", L"uses B;\r\n\r\n", L"uses C in 'c.pas';\r\n\r\n"},
        {L"uses ¦B;\r\n\r\n", L"uses C;\r\n\r\n", L"", L"uses C, B;\r\n\r\n"},
    };
    for (auto& [interfaceUses, implementationUses, movedInterface, movedImplementation] : cases) {
        EXPECT_EQ(After(Unit(interfaceUses, implementationUses), move), Unit(movedInterface, movedImplementation));
        auto marked = Unit(movedInterface, movedImplementation);
        auto original = Unit(interfaceUses, implementationUses);
        std::erase(original, L'¦');
        marked.insert(marked.rfind(L";\r\n") - 1, L"¦");
        EXPECT_EQ(After(marked, move), original);
    }
}

TEST_F(PascalUses, TakesNothingAlongButTheUnit) {
    struct {
        const wchar_t *Uses, *Left;
    } cases[] = {
        {L"uses A1, ¦B, C;\r\n", L"uses A1, C;\r\n"},
        {L"uses A1, B¦, C;\r\n", L"uses A1, C;\r\n"},
        {L"uses A1,\r\n  ¦B, // b\r\n  C;\r\n", L"uses A1,\r\n  // b\r\n  C;\r\n"},
        {L"uses\r\n  B, // b\r\n  ¦C; // c\r\n", L"uses\r\n  B // b\r\n  ; // c\r\n"},
        {L"uses\r\n  B,\r\n  C¦;\r\n", L"uses\r\n  B;\r\n"},
        {L"uses B, ¦C,\r\n  D;\r\n", L"uses B,\r\n  D;\r\n"},
        {L"uses {$IFDEF X} B, {$ENDIF} ¦C, D;\r\n", L"uses {$IFDEF X} B, {$ENDIF} D;\r\n"},
        {L"uses ¦B; type T = class end;\r\n", L"type T = class end;\r\n"},
        {L"uses {b} ¦B;\r\n", L"{b}\r\n"},
    };
    for (auto& [uses, left] : cases)
        EXPECT_EQ(After(Unit(uses), [&] { Editor.MoveDown(); }).substr(0, Unit(left).find(L"implementation")),
                  Unit(left).substr(0, Unit(left).find(L"implementation")));
    for (auto* uses : {L"us¦es B;\r\n\r\n", L"uses {$IFDEF X} ¦B, {$ENDIF} C;\r\n",
                       L"uses ¦B {$IFDEF X}, C {$ENDIF};\r\n", L"uses B; ¦\r\n"}) {
        M.Open(Unit(uses));
        auto text = M.Host.Text();
        EXPECT_FALSE(ErrorOf([&] { Editor.MoveUp(); }).empty()) << Utf8(uses);
        EXPECT_EQ(M.Host.Text(), text);
    }
}

TEST_F(PascalUses, RemovesFromTheImplementationWhatTheInterfaceUses) {
    const auto text = Unit(L"", L"uses B, C;\r\n\r\n");
    auto add = [&] { Editor.AddUnitsToUses(true, L"B,C,D", false); };
    const auto kept = Unit(L"uses B, C, D;\r\n\r\n", L"uses B, C;\r\n\r\n"), removed = Unit(L"uses B, C, D;\r\n\r\n");
    User.Answers = {TAnswer::No, TAnswer::Yes};
    EXPECT_EQ(After(text, add), kept);
    EXPECT_EQ(User.Seen, TLines{L"Remove module(s) from implementation uses clause?\r\n\r\nB,C"});
    User.Checks = true;
    EXPECT_EQ(After(text, add), removed);
    EXPECT_EQ(After(text, add), removed);   // without a question
    EXPECT_EQ(User.Seen.size(), 2u);
    static_cast<TPascalEditorOptions&>(Editor.Options).RemoveModuleFromImplUses = afmDisabled;
    EXPECT_EQ(After(text, add), kept);
}

TEST_F(PascalUses, AddsTheUnitsOfNewTypes) {
    struct TTypes : TCodeItemModel {
        TTypeLocationList FindTypes(TSourceLanguageKind, std::wstring_view name, TCodeItems, TTypeSearch) override {
            TTypeLocationList found;
            auto add = [&](std::initializer_list<const wchar_t*> files) {
                for (auto* file : files)
                    found.emplace_back().FileName = file;
            };
            if (name == L"TObject") add({L"c:\\a\\System.pas"});
            if (name == L"TList") add({L"c:\\a\\System.pas", L"c:\\a\\Classes.pas", L"c:\\b\\Classes.pas"});
            if (name == L"TForm") add({L"c:\\a\\Forms.pas", L"c:\\a\\QForms.pas"});
            if (name == L"TOdd") add({L"c:\\a\\no unit.pas"});
            return found;
        }
    } types;
    struct TMessages : TLWQMessageServer {
        TLines Seen;
        void AddMessageEx(const std::wstring&, const std::wstring& text) override { Seen.push_back(text); }
    } messages;
    TProcData routine;
    routine.MethodKind = mkFunction;
    routine.Parameters = L"a: TObject; b, c: TList; d: TOdd; e: Integer; f: TOwn";
    routine.SetDataName(L"TForm");
    EXPECT_EQ(Editor.CollectReferencedTypeNames(routine),
              (TLines{L"Integer", L"TForm", L"TList", L"TObject", L"TOdd", L"TOwn"}));
    EXPECT_EQ(After(Unit(L"uses qforms;\r\n\r\n"), [&] { Editor.CompleteUsesForItem(routine, false); }),
              Unit(L"uses qforms;\r\n\r\n", L"uses Classes;\r\n\r\n"));
    EXPECT_EQ(messages.Seen, TLines{L"Auto Completed uses clause. Added: Classes"});
    const auto conditional = Unit(L"uses {$IFDEF X} B, {$ENDIF} C;\r\n\r\n");
    EXPECT_EQ(After(conditional, [&] { Editor.CompleteUsesForItem(routine, true); }), conditional);
}

TEST_F(PascalUses, LaysClausesOutAnew) {
    auto& options = PascalSortingOptions();
    const std::wstring text = L"uses Windows,SysUtils ,¦Graphics  in 'g.pas'; // c\r\n";
    EXPECT_EQ(After(Unit(text), [&] { Editor.NormalizeUsesAtCursor(true); }),
              Unit(L"uses\r\n  Windows,\r\n  SysUtils,\r\n  Graphics in 'g.pas'; // c\r\n"));
    options.CustomUsesWrapWidth = true;
    options.UsesWrapWidth = 20;
    EXPECT_EQ(After(Unit(text), [&] { Editor.NormalizeUsesAtCursor(false); }),
              Unit(L"uses\r\n  Windows,\r\n  SysUtils,\r\n  Graphics in 'g.pas'; // c\r\n"));
    options.UsesWrapWidth = 21;
    EXPECT_EQ(After(Unit(text), [&] { Editor.NormalizeUsesAtCursor(false); }),
              Unit(L"uses\r\n  Windows, SysUtils,\r\n  Graphics in 'g.pas'; // c\r\n"));
    options.CustomUsesWrapWidth = false;

    M.Open(Unit(L"uses B {x},C;\r\n", L"uses {$I x} D;\r\n"));
    auto unchanged = M.Host.Text();
    Editor.NormalizeUsesClause({Editor.FindUsesClause(true), Editor.FindUsesClause(false)}, false);
    EXPECT_EQ(M.Host.Text(), unchanged);
    EXPECT_EQ(User.Seen, (TLines{L"implementation uses clause contains compiler directive(s) and cannot be normalized.",
                                 L"interface uses clause cannot be normalized: Unsupported token \"{x}\""}));
    M.Host.SetCursorPos({0, 0});
    EXPECT_EQ(ErrorOf([&] { Editor.NormalizeUsesAtCursor(false); }), L"No uses clause at cursor position");
}

TEST_F(PascalUses, KeepsPresetsInTheSharedSettings) {
    const TOwnFolders folders;
    struct TServer : TUsesClauseServer {
        bool AskUnits(std::wstring& units, bool& interfaceSide) override {
            units = L"Asked";
            interfaceSide = false;
            return true;
        }
    } server;
    std::vector<std::pair<std::wstring, bool>> added;
    server.OnAddUnits = [&](auto& units, bool interfaceSide) { added.emplace_back(units, interfaceSide); };
    TUtf8IniFile file(SharedDataDir() + L"SharedSettings.ini");
    file.EraseSection(L"UsesClausePresets");
    file.UpdateFile();
    auto presets = server.LoadPresets();
    ASSERT_EQ(presets.size(), 2u);
    EXPECT_EQ(presets[1].Name, L"Component");
    EXPECT_EQ(presets[1].Units, L"Windows,Messages,SysUtils,Classes");

    file.Reload();
    EXPECT_EQ(file.ReadSection(L"UsesClausePresets").size(), 2u);
    file.EraseSection(L"UsesClausePresets");
    for (auto& [name, value] :
         TDictionary{{L"a", L"PRIVATE=Variants"}, {L"b", L"Variants"}, {L"c", L" "}, {L"d", L"public="}})
        file.WriteString(L"UsesClausePresets", name, value);
    file.UpdateFile();
    for (auto& preset : server.LoadPresets())
        server.Choose(preset);
    EXPECT_EQ(
        added,
        (std::vector<std::pair<std::wstring, bool>>{{L"Variants", false}, {L"Variants", true}, {L"Asked", false}}));

    added.clear();
    auto menu = UsesPresetsMenu();
    ASSERT_EQ(menu.size(), 5u);   // three, a line, and the file
    EXPECT_EQ(menu[0].Action->Hint, L"@Add to implementation uses|Variants");
    menu[0].Action->Execute();
    EXPECT_EQ(added, (std::vector<std::pair<std::wstring, bool>>{{L"Variants", false}}));

    M.Open(L"unit A;\r\ninterface\r\n¦\r\nimplementation\r\nend.\r\n");
    Editor.UseUnit();
    EXPECT_EQ(M.Host.Text(), L"unit A;\r\ninterface\r\n\r\nimplementation\r\n\r\nuses Asked;\r\n\r\nend.\r\n");
}

TEST_F(PascalUses, AsksForUnitsInABoxOfItsOwn) {
    TUsesClauseServer server;
    M.Open(L"unit A;\r\ninterface\r\n¦\r\nimplementation\r\nend.\r\n");
    Desktop->User = [](TForm& form) {
        EXPECT_TRUE(Faults(form).empty());
        for (auto* control : form.All())
            if (auto* edit = dynamic_cast<TEdit*>(control)) edit->Type(L"B, C");
        form.Close(mrOk);
    };
    Editor.UseUnit();
    EXPECT_EQ(M.Host.Text(), L"unit A;\r\ninterface\r\n\r\nuses B, C;\r\n\r\nimplementation\r\nend.\r\n");

    M.Open(L"no source");
    M.Module->ModuleType = mtNone;
    Desktop->User = [](TForm&) { ADD_FAILURE() << "asks in vain"; };
    EXPECT_THROW(Editor.UseUnit(), EZERavuvException);
    Desktop->User = {};
}

#include "refactoring/templates/CreationalTemplates.h"
#include "refactoring/templates/TypeNames.h"
#include "rtl/settings/IniFile.h"
#include "shared/files/Paths.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/parsers/ChromeExplorers.h"
#include "support/OwnFolders.h"
#include <gtest/gtest.h>

TEST(CreationalTemplates, GiveTheStatementsOfAType) {
    TOwnFolders folders;
    static const struct {
        TSourceLanguageKind Language;
        const wchar_t *Type, *Construction, *DefaultValue, *Destruction;
        TParamModifier Modifier;
    } cases[] = {
        {lanPascal, L"integer", L"F := 0;", L"F := 0;", L"FreeAndNil(F);", pmNone},
        {lanPascal, L"TStrings", L"F := TStringList.Create;", L"F := ;", L"FreeAndNil(F);", pmNone},
        {lanPascal, L"TOrder", L"F := TOrder.Create();", L"F := ;", L"FreeAndNil(F);", pmNone},
        {lanPascal, L"String", L"F := '';", L"F := '';", L"FreeAndNil(F);", pmConst},
        {lanCSharp, L"char", L"F = '\\0';", L"F = '\\0';", L"F;", pmNone},
        {lanCSharp, L"Int", L"F = new Int();", L"F = ;", L"F;", pmNone},
    };
    for (auto& c : cases) {
        EXPECT_EQ(GetConstructionCode(c.Language, L"F", c.Type), c.Construction);
        EXPECT_EQ(GetDefaultValueCode(c.Language, L"F", c.Type), c.DefaultValue);
        EXPECT_EQ(GetDestructionCode(c.Language, L"F", c.Type), c.Destruction);
        EXPECT_EQ(GetParameterModifier(c.Language, c.Type), c.Modifier);
    }
}

TEST(CreationalTemplates, FreeObjectsAlone) {
    TOwnFolders folders;
    const std::wstring source =
        L"unit Types;\r\ninterface\r\ntype\r\n  TColor = (Red, Green);\r\n  TPlace = record X: Byte; end;\r\n"
        L"  TOldShape = object end;\r\n  TSize = class end;\r\n  TCursor = class end;\r\n"
        L"  TShape = class end;\r\n  IShape = interface end;\r\n  TRun = procedure of object;\r\n"
        L"  TNames = array of string;\r\n  TMyShape = TShape;\r\n  TMyNames = type TNames;\r\n"
        L"implementation\r\nend.\r\n";
    struct THostText : TModuleTexts {
        explicit THostText(const std::wstring& text) : Text(text) {}
        const std::wstring& Text;
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return Text; }
    } host{source};
    TChromeModuleExplorer explorer;
    explorer.Explore(source);
    auto code = [&](const wchar_t* type) {
        return GetDestructionCode(lanPascal, L"F", type, explorer.ModuleItem.get());
    };
    for (auto* type :
         {L"Integer", L"string",       L"Variant",  L"TDateTime",       L"TColor",        L"TPlace",
          L"TRun",    L"TNames",       L"TMyNames", L"array of TShape", L"set of TColor", L"^TPlace",
          L"0..9",    L"string[7]",    L"TRect",    L"TGUID",           L"TMethod",       L"Classes.TAlignment",
          L"TBytes",  L"TNotifyEvent", L"HWND",     L"TOldShape"})
        EXPECT_EQ(code(type), L"") << Utf8(type);
    for (auto* type : {L"TShape", L"TMyShape", L"TSize", L"TCursor", L"TElsewhere"})
        EXPECT_EQ(code(type), L"FreeAndNil(F);") << Utf8(type);
    for (auto* type : {L"IShape", L"IElsewhere"})
        EXPECT_EQ(code(type), L"F := nil;") << Utf8(type);
    EXPECT_EQ(code(L"PChar"), L"StrDispose(F);");
}

TEST(CreationalTemplates, AreTheUsersAsSoonAsThereIsOneLine) {
    TOwnFolders folders;
    TTypePresetStore presets;
    presets.SetPresets(lanPascal, {L"integer"});
    GetConstructionCode(lanPascal, L"F", L"TOrder");

    TUtf8IniFile file(SharedDataDir() + L"CreationalWizard.txt");
    EXPECT_EQ(file.ReadSection(L"Object Pascal.construction").front(), L"integer");
    file.EraseSection(L"Object Pascal.construction");
    file.WriteString(L"Object Pascal.construction", L"TOrder", L"<!membername!> := NewOrder;");
    file.UpdateFile();
    EXPECT_EQ(GetConstructionCode(lanPascal, L"F", L"tOrder"), L"F := NewOrder;");
    EXPECT_EQ(GetConstructionCode(lanPascal, L"F", L"integer"), L"");

    file.DeleteKey(L"Object Pascal.construction", L"TOrder");
    file.UpdateFile();
    EXPECT_EQ(GetConstructionCode(lanPascal, L"F", L"integer"), L"F := 0;");
}

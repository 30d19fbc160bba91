#include "refactoring/templates/TypeNames.h"
#include "refactoring/templates/IndexerTemplates.h"
#include "refactoring/templates/TypePresetsForm.h"
#include "rtl/text/TextFile.h"
#include "sourcemodel/services/DataTypes.h"
#include "support/OwnFolders.h"
#include "support/User.h"
#include <gtest/gtest.h>

TEST(TypeNames, FollowThePresetsOfTheUser) {
    TTypePresetStore presets;
    EXPECT_EQ(DataTypeName(lanPascal, 0), L"Integer");
    presets.SetPresets(lanPascal, {L"integer", L" string", L"Integer", L"", L"other...", L"void"});
    EXPECT_EQ(presets.GetPresets(lanPascal), (TLines{L"integer", L"string"}));
    EXPECT_EQ(DataTypeName(lanPascal, 0), L"integer");
    EXPECT_EQ(DataTypeName(lanCSharp, 0), L"int");
    EXPECT_EQ(GetTypeNames(lanPascal), (TLines{L"integer", L"string"}));
    presets.SavePresets();
    {
        TTypePresetStore next;
        EXPECT_EQ(DataTypeName(lanPascal, 0), L"Integer");
        next.LoadPresets();
        EXPECT_EQ(next.GetPresets(lanPascal), presets.GetPresets(lanPascal));
        EXPECT_EQ(next.GetPresets(lanCSharp), TTypePresetStore::DefaultPresets(lanCSharp));
    }
    EXPECT_EQ(DataTypeName(lanPascal, 0), L"integer");
    TRegistryStore(L"Software\\Loomwright\\Shared\\PredefinedTypes").EraseSection(L"");
}

TEST(TypeNames, TellWhatCannotBeReadOrKept) {
    struct TErrors : TPrompts {
        TLines Seen;
        void ShowError(const std::wstring& text) override { Seen.push_back(text); }
    } errors;
    struct TLockedStore : TMemoryStore {
        void WriteString(const std::wstring& section, const std::wstring& ident, const std::wstring& value) override {
            if (ident == L"Object Pascal") throw EError(L"Locked");
            TMemoryStore::WriteString(section, ident, value);
        }
    };
    auto locked = std::make_unique<TLockedStore>();
    auto& values = locked->Sections[L""];
    values[L"Object Pascal"] = L"Integer,\"TMap<string, ";
    values[L"C#"] = L"int,Order";
    TTypePresetStore presets;
    presets.Store = std::move(locked);
    presets.SetPresets(lanPascal, {L"TOld"});

    presets.LoadPresets();
    EXPECT_EQ(errors.Seen, TLines{L"Error loading Object Pascal Type Presets: \r\nA closing quotation mark is missing."
                                  L"\r\nRestored default presets."});
    EXPECT_EQ(presets.GetPresets(lanPascal), TTypePresetStore::DefaultPresets(lanPascal));
    EXPECT_EQ(presets.GetPresets(lanCSharp), (TLines{L"int", L"Order"}));

    presets.SetPresets(lanCSharp, {L"Order"});
    presets.SavePresets();
    EXPECT_EQ(errors.Seen.back(), L"Locked");
    EXPECT_EQ(values[L"C#"], L"Order");
}

TEST(TypeNames, AreEditedAsLines) {
    TUser user;
    TLWTypePresetsForm form(lanCSharp, {L"int", L"Order"});
    user.Uses(form, [&] {
        EXPECT_EQ(form.Language.Text, L"Language: C#");
        EXPECT_EQ(form.Count.Text, L"2 types");
        user.Type(form.Names, L"Order\r\n\r\n order\r\nvoid");
        EXPECT_EQ(form.Count.Text, L"4 types");
        user.Click(form.Ok);
    });
    EXPECT_EQ(form.TypeNames(), TLines{L"Order"});
    user.Uses(form, [&] {
        user.Click(form.Defaults);
        EXPECT_EQ(form.Count.Text, L"14 types");
        user.Click(form.Cancel);
    });
}

TEST(IndexerTemplates, AreReadFromTheFirstCommentsOfTheirFiles) {
    TOwnFolders folders;
    MakeFolders(IndexersFolder());
    auto write = [&](const wchar_t* name, const std::wstring& text) {
        TTextFile file;
        file.Text = text;
        file.Save(TPath(IndexersFolder()) / name);
    };
    write(L"b.cs", L"class A {}\r\n//LW#:getter=x");
    write(L"a.cs", L"//lw#:Description=A \\list\r\n/* //LW#:setter=x */\r\n// LW#:setter=x\r\n"
                   L"//LW#:Getter=a;\\N\\Lb = '\\\\';\r\nclass A {} //LW#:dtor=x");
    write(L"c.pas", L"//LW#:ctor=F := T.Create;\r\n//LW#:dtor=F.Free;\r\nunit c;");
    write(L"d.pas", L"//LW#:getter=Result := 0;");
    auto indexers = LoadIndexerTemplates(lanCSharp);
    ASSERT_EQ(indexers.size(), 2u);
    EXPECT_EQ(indexers[0].Description, L"A \\list");
    EXPECT_EQ(indexers[0].GetterCode, L"a;\r\nb = '\\';");
    EXPECT_EQ(indexers[0].SetterCode + indexers[0].DtorCode, L"");
    EXPECT_TRUE(indexers[1].FileName.ends_with(L"b.cs"));
    EXPECT_EQ(indexers[1].GetterCode, L"");
    indexers = LoadIndexerTemplates(lanPascal);
    EXPECT_EQ(indexers.at(0).DtorCode, L"F.Free;");
    EXPECT_TRUE(indexers.at(1).FileName.empty());   // no members come with it
}

#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/SnippetCombo.h"
#include "rtl/text/TextFile.h"
#include "shared/EditorFactory.h"
#include "shared/files/Paths.h"
#include "support/OwnFolders.h"
#include "support/User.h"
#include <gtest/gtest.h>

class Snippets : public testing::Test {
protected:
    TOwnFolders Folders;
    TUser User;
    TCodeSnippetStores Stores;
    TCodeSnippetStore& Pascal = Stores.GetStore(lanPascal);
    TCodeSnippetType& Getters = *Pascal.FindSnippetType(L"Property-Getter");

    const TPath File = ProductAppDataDir() + L"PascalCodeSnippets.xml";
    void WriteFile(const std::wstring& content) {
        TTextFile file;
        file.Text = L"<?xml version=\"1.0\"?>\r\n<!DOCTYPE LW-code-snippets>\r\n<code-snippets>" + content +
                    L"</code-snippets>\r\n";
        file.Save(File);
    }
};

TEST_F(Snippets, AreFoundByTheirNames) {
    EXPECT_EQ(Pascal.SnippetTypes().size(), 3u);
    EXPECT_EQ(Stores.GetStore(lanUndefined).GetSnippetCode(L"PROPERTY-GETTER", L"read code"),
              L"Result := <!FieldName!>;");
    EXPECT_EQ(CodeSnippets(lanCSharp).GetSnippetCode(SetterSnippets, L"Write Code"), L"<!FieldName!> = value;");
    try {
        Pascal.GetSnippetCode(GetterSnippets, L"Mine");
        FAIL();
    } catch (const EZERavuvException& error) {
        EXPECT_EQ(error.Message(), L"Code snippet property-getter :: Mine not found");
    }
}

TEST_F(Snippets, TakeFromTheirFileWhatTheUserMade) {
    WriteFile(L"<snippet-type name='property-getter'>"
              L"<code-snippet name='Mine' code='A;\\N\\LB;' state='custom'/>"
              L"<code-snippet name='read code' code='Mine;' state='override'/>"
              L"<code-snippet name='Unknown' code='x' state='predefined'/>"
              L"<code-snippet code='unnamed' state='custom'/></snippet-type>"
              L"<snippet-type name='property-setter'>"
              L"<code-snippet name='Ext. Write Code' code='x' state='predefined'/>"
              L"<code-snippet name='Write Code' code='x' state='custom'/></snippet-type>"
              L"<snippet-type name='unknown'/>");
    Pascal.Load();
    EXPECT_EQ(Getters.GetSnippetNames(), (TLines{L"Mine", L"Read Code"}));
    EXPECT_EQ(Pascal.GetSnippetCode(GetterSnippets, L"Mine"), L"A;\r\nB;");
    EXPECT_EQ(Pascal.GetSnippetCode(GetterSnippets, L"Read Code"), L"Mine;");
    EXPECT_EQ(Pascal.GetSnippetCode(SetterSnippets, L"Write Code"), L"<!FieldName!> := <!WriteParam!>;");
    EXPECT_EQ(Pascal.FindSnippetType(SetterSnippets)->GetSnippetNames(), (TLines{L"Ext. Write Code", L"Write Code"}));

    Getters.MoveSnippet(0, 1);
    Pascal.Save();
    TCodeSnippetStores next;
    next.GetStore(lanPascal).Load();
    auto& getters = *next.GetStore(lanPascal).FindSnippetType(GetterSnippets);
    EXPECT_EQ(getters.GetSnippetNames(), (TLines{L"Read Code", L"Mine"}));
    EXPECT_TRUE(getters.Snippets()[0]->IsOverridden());
    EXPECT_EQ(getters.Snippets()[1]->State, ssCustom);

    RemoveFile(File);
    next.GetStore(lanPascal).Save();   // nothing has changed
    EXPECT_FALSE(FileExists(File));
    EXPECT_EQ(User.Errors, TLines());
}

TEST_F(Snippets, KeepWhatAnotherHostHasSaved) {
    auto code = [](TCodeSnippetStores& stores, const wchar_t* name) -> std::wstring& {
        return stores.GetStore(lanPascal).FindSnippetType(SetterSnippets)->FindSnippet(name)->Code;
    };
    TCodeSnippetStores idle, other, next;
    for (auto* stores : {&Stores, &idle, &other})
        stores->GetStore(lanPascal).Load();
    for (auto& [stores, name] : {std::pair(&Stores, L"Write Code"), {&other, L"Ext. Write Code"}}) {
        code(*stores, name) = name;
        stores->GetStore(lanPascal).FindSnippetType(SetterSnippets)->FindSnippet(name)->SetOverridden(true);
        stores->GetStore(lanPascal).Save();
    }
    idle.GetStore(lanPascal).Save();
    next.GetStore(lanPascal).Load();
    for (auto* name : {L"Write Code", L"Ext. Write Code"})
        EXPECT_EQ(code(next, name), name);
}

TEST_F(Snippets, KeepAFileThatTheyCannotRead) {
    WriteFile(L"<snippet-type>");
    Pascal.Load();
    ASSERT_EQ(User.Errors.size(), 1u);
    EXPECT_TRUE(User.Errors[0].starts_with(L"Error loading code snippets from " + File.wstring() + L"\r\n"));
    EXPECT_TRUE(User.Errors[0].ends_with(L".bad"));
    Pascal.Save();
    EXPECT_TRUE(FileExists(TPath(File) += ".bad"));

    WriteFile(L"");
    TFile locked(File, TFileMode::Write);
    EXPECT_THROW(Pascal.Load(), EInOutError);   // whoever loads it must not save it then
}

TEST_F(Snippets, NeedANameOfTheirOwn) {
    EditorFactory().RegisterEditor(ekCodeSnippet, [](TEditable& object) {
        static_cast<TCodeSnippet&>(object).Name = L"Mine";
        return true;
    });
    auto& mine = *Getters.CopySnippet(*Getters.Snippets()[0]);
    EXPECT_EQ(mine.Code, L"Result := <!FieldName!>;");
    EXPECT_THROW(Getters.RenameSnippet(mine, L" "), EZERavuvException);
    EXPECT_THROW(Getters.RenameSnippet(mine, L"READ code"), EZERavuvException);
    Getters.RenameSnippet(mine, L"mine");
    mine.SetOverridden(true);
    EXPECT_EQ(mine.State, ssCustom);
    Getters.DeleteSnippet(mine);
    EXPECT_EQ(Getters.GetSnippetNames(), TLines{L"Read Code"});
    EditorFactory().UnregisterEditor(ekCodeSnippet);
}

TEST_F(Snippets, AreOfferedInACombo) {
    TForm form{L"Property"};
    TSnippetCombo combo(form, L"Code", lanPascal, GetterSnippets);
    TSnippetCombo unknown(form, L"Other", lanPascal, L"unknown");
    form.Layout = Column(combo, unknown);
    bool edited = false;
    EditorFactory().RegisterEditor(ekCodeSnippetType, [&](TEditable&) {
        edited = true;
        return true;
    });
    User.Uses(form, [&] {
        EXPECT_EQ(*combo.Items, (TLines{L"<none>", L"Read Code", L"<edit snippets...>"}));
        EXPECT_EQ(combo.GetSnippetName(), L"");
        User.Select(combo, 1);
        EXPECT_EQ(combo.GetSnippetName(), L"Read Code");
        {
            TBackgroundSnippet first(lanPascal, GetterSnippets, L"Extracted Code", L"A;\r\n");
            TBackgroundSnippet second(lanPascal, GetterSnippets, L"Extracted Code", L"B;");
            EXPECT_EQ(second.GetName(), L"Extracted Code (1)");
            EXPECT_EQ(Pascal.GetSnippetCode(GetterSnippets, first.GetName()), L"A;");
            EXPECT_EQ(combo.GetSnippetName(), L"Read Code");
            combo.SelectSnippet(L"extracted code");
            EXPECT_EQ(combo.GetSnippetName(), L"Extracted Code");
        }
        EXPECT_EQ(combo.GetSnippetName(), L"");
        User.Select(combo, 1);
        User.Select(combo, 2);
        EXPECT_TRUE(edited);
        EXPECT_EQ(combo.GetSnippetName(), L"Read Code");
        combo.Opened();
        combo.Select(2);
        unknown.Enter();   // by Tab, from the open list
        EXPECT_EQ(combo.GetSnippetName(), L"Read Code");
        User.Select(combo, 0);
        combo.Select(2);   // by the End key, while the list is closed
        unknown.Enter();
        EXPECT_EQ(combo.GetSnippetName(), L"");
        EXPECT_TRUE(unknown.Items->empty());
        form.Close(mrCancel);
    });
    EditorFactory().UnregisterEditor(ekCodeSnippetType);
}

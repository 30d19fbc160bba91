#include "dialogs/creational/CreationalWizardForm.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "support/User.h"
#include <gtest/gtest.h>

// A class, and a user who says in the dialog how its members begin and end.
class CreationalWizard : public testing::Test {
protected:
    void Uses(TSourceLanguageKind language, const std::wstring& source,
              std::function<void(TLWQCreationalWizardForm&)> script) {
        Host.Text = source;
        Explorer = NewExplorer(language);
        Explorer->Explore(source);
        auto& type = dynamic_cast<TClassItem&>(*Explorer->ModuleItem->FindItemByName(L"TA", ClassKinds));
        Data.emplace(&type, Designer);
        Desktop->User = [=, this](TForm& form) {
            script(dynamic_cast<TLWQCreationalWizardForm&>(form));
            User.Key(form, kEnter);
            if (!form.ModalResult) form.ModalResult = mrCancel;
        };
        EXPECT_TRUE(EditCreationalCode(*Data));
    }
    struct THost : TModuleTexts {
        std::wstring Text;
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return Text; }
    } Host;
    TUser User;
    TDesignerInterface Designer;
    std::unique_ptr<TModuleExplorer> Explorer;
    std::optional<TCreationalWizardData> Data;
};

TEST_F(CreationalWizard, WritesStatementsByKeys) {
    Uses(lanPascal,
         L"unit U;\r\ninterface\r\ntype\r\n  TA = class(TObject)\r\n    A, B: TList;\r\n    Name: string;\r\n"
         L"    property Size: Integer read FSize write FSize default 5;\r\n  end;\r\nimplementation\r\nend.\r\n",
         [&](auto& form) {
             EXPECT_EQ(form.ListView.RowCount(), 4);
             EXPECT_TRUE(form.ListView.IsFocused());
             User.Key(form, kCtrl | 'C');
             User.Key(form, kCtrl | 'D');
             User.Key(form, kDown);
             User.Key(form, kDelete);       // B
             User.Key(form, kCtrl | 'A');   // Name
             User.Key(form, kCtrl | kUp);
             form.AllDefaultValuesAction.Execute();
         });
    EXPECT_EQ(Data->GetConstructionCode(), L"Name := AName;\r\nA := TList.Create();\r\nSize := 5;\r\n");
    EXPECT_EQ(Data->GetDestructionCode(), L"FreeAndNil(A);\r\n");
    EXPECT_TRUE(Data->IsNewConstructor());
    EXPECT_EQ(Data->Members[0].ParamModifier, pmConst);
}

TEST_F(CreationalWizard, GivesTheConstructorOfAStructParameters) {
    Uses(lanCSharp, L"struct TA { int size; }", [&](auto& form) {
        User.Key(form, kEnter);
        EXPECT_EQ(User.Errors.back(), L"The constructor of a struct must have parameters");
        form.AggregateAction.Execute();
    });
    EXPECT_TRUE(Data->Members[0].IsConstructorParam());
}

TEST_F(CreationalWizard, MakesNoTwinOfAConstructor) {
    Uses(lanCSharp, L"class TA { TA() { } TA(int y) { } int x; }", [&](auto& form) {
        form.AggregateAction.Execute();
        User.Key(form, kEnter);
        EXPECT_EQ(User.Errors.back(), L"TA has a constructor with these parameters already");
        form.ResetAction.Execute();
    });
}

TEST_F(CreationalWizard, AnotherConstructorBeginsAnew) {
    Uses(lanCSharp, L"class TA { class TB { TB() { } } static TA() { } public TA(int x) { } List<int> list; }",
         [&](auto& form) {
             EXPECT_EQ(form.Fields.ConstructorCombo.Items->size(), 3u);   // none, the one for objects, and a new one
             EXPECT_EQ(form.Fields.DestructorCombo.ItemIndex, 0);
             User.Click(form.Fields.ConstructorParamBox);
             User.Type(form.Fields.ParamNameEdit, L"items");
             EXPECT_EQ(*form.Fields.ConstructorCodeEdit.Text, L"list = items;");
             User.Select(form.Fields.ConstructorCombo, 2);
             EXPECT_EQ(*form.Fields.ConstructorCodeEdit.Text, L"");
             User.Type(form.Fields.ConstructorCodeEdit, L"list = null;");
         });
    EXPECT_EQ(Data->GetConstructionCode(), L"list = null;\r\n");
    EXPECT_FALSE(Data->Members[0].IsConstructorParam());
}

TEST_F(CreationalWizard, NamesTheMemberThatAParameterHides) {
    Uses(lanCSharp, L"class TA { TA() { int size = 1; } int part; int size; }", [&](auto& form) {
        User.Click(form.Fields.ConstructorParamBox);
        User.Type(form.Fields.ParamNameEdit, L"part");
        EXPECT_EQ(*form.Fields.ConstructorCodeEdit.Text, L"this.part = part;");
        User.Key(form, kDown);
        form.ListView.Select(1);
        form.CompositionAction.Execute();
        EXPECT_EQ(*form.Fields.ConstructorCodeEdit.Text, L"this.size = 0;");
    });
    EXPECT_EQ(Data->GetConstructionCode(), L"this.part = part;\r\nthis.size = 0;\r\n");
}

TEST_F(CreationalWizard, OffersWhatCanBeWritten) {
    Uses(lanPascal,
         L"unit U;\r\ninterface\r\ntype\r\n  TA = class(TObject)\r\n    constructor Create;\r\n"
         L"    property Size: Integer read FSize;\r\n    property Width: Integer read FWidth write FWidth;\r\n"
         L"    property Items[I: Integer]: Integer read GetItem write SetItem;\r\n  end;\r\nimplementation\r\nend.\r\n",
         [&](auto& form) {
             EXPECT_EQ(form.ListView.RowCount(), 1);
             User.Select(form.Fields.ConstructorCombo, 2);   // a new one, as there is one already
             User.Key(form, kEnter);
             EXPECT_EQ(User.Errors.back(), L"TA has a constructor with these parameters already");
             form.AggregateAction.Execute();
         });
    EXPECT_TRUE(Data->IsNewConstructor());
}

#include "dialogs/parameters/ParamWizardForm.h"
#include "support/User.h"
#include <gtest/gtest.h>

class ParamWizard : public testing::Test {
protected:
    void Uses(std::function<void()> script) {
        Form.emplace(Data);
        User.Uses(*Form, [&] {
            script();
            User.Click(Form->Ok);
            if (!Form->ModalResult) Form->ModalResult = mrCancel;
        });
        if (Form->ModalResult == mrOk) Form->Store(Data);
    }
    TUser User;
    TParamWizardData Data{L"a, b: Integer; const c: string", lanPascal};
    std::optional<TLWParamWizardForm> Form;
};

TEST_F(ParamWizard, AddsAndArranges) {
    Data.ParamName = L"Name";
    Data.ParamType = L"string";
    Uses([&] {
        auto& wizard = Form->Wizard;
        EXPECT_EQ(wizard.ListView.RowCount(), 4);
        EXPECT_TRUE(wizard.NameEdit.IsFocused());
        User.Key(*Form, kCtrl | kUp);
        User.Key(*Form, kCtrl | kInsert);
        EXPECT_EQ(*wizard.NameEdit.Text, L"NewParam");
        User.Key(*Form, kCtrl | 'D');
        EXPECT_EQ(*wizard.NameEdit.Text, L"NewParam1");
        User.Key(*Form, kCtrl | kDelete);
    });
    EXPECT_EQ(Data.ParamText, L"a, b: Integer; Name: string; const c: string; NewParam: Integer");
}

TEST_F(ParamWizard, SuggestsATypeBehindAColon) {
    Data.Mode = pwRename;
    Data.ParamName = L"b";
    Uses([&] {
        User.Type(Form->Wizard.NameEdit, L"List:");
        EXPECT_EQ(*Form->Wizard.NameEdit.Text, L"List");
    });
    EXPECT_EQ(Data.ParamText, L"a: Integer; List: TList; const c: string");
    EXPECT_EQ(Data.Renames, (TDictionary{{L"b", L"List"}}));
}

TEST_F(ParamWizard, OffersWhatWasEnteredBefore) {
    ParamHistory(lanPascal) = {L"what is ( this?", L"Total: Integer", L"const Title: string = 'x'"};
    Uses([&] {
        User.Type(Form->Wizard.NameEdit, L"T");
        User.Key(*Form, kDown);   // from the latest one to the one before
        User.Key(*Form, kEnter);
    });
    EXPECT_EQ(Data.ParamText, L"a, b: Integer; const c: string; const Title: string = 'x'");
}

TEST_F(ParamWizard, DoesNotRenameInACircle) {
    Data.Mode = pwRename;
    Data.ParamName = L"a";
    Uses([&] {
        auto& wizard = Form->Wizard;
        User.Type(wizard.NameEdit, L"b");
        User.Select(wizard.ListView, 1);
        User.Type(wizard.NameEdit, L"a");
        User.Click(Form->Ok);
        EXPECT_EQ(Form->ModalResult, mrNone);
        EXPECT_FALSE(*wizard.RenameBox.Checked);
    });
    EXPECT_EQ(Data.ParamText, L"b, a: Integer; const c: string");
    EXPECT_TRUE(Data.Renames.empty());
}

TEST_F(ParamWizard, LeavesUntypedParametersUntyped) {
    Data = TParamWizardData(L"var Buffer", lanPascal);
    Data.Mode = pwRename;
    Uses([&] { User.Key(*Form, kCtrl | 'D'); });
    EXPECT_EQ(Data.ParamText, L"var Buffer, Buffer1");
}

TEST_F(ParamWizard, AcceptsTheNamesThatItWasGiven) {
    Data = TParamWizardData(L"Max: Integer; var Result: Integer", lanPascal);
    Data.Mode = pwRename;
    Uses([&] { User.Type(Form->Wizard.NameEdit, L"Most"); });
    EXPECT_EQ(Data.ParamText, L"Most: Integer; var Result: Integer");
    Uses([&] { User.Type(Form->Wizard.NameEdit, L"Self"); });
    EXPECT_EQ(User.Errors, (TLines{L"\"Self\" is not a valid identifier"}));
}

TEST_F(ParamWizard, RefusesWhatWouldEndTheList) {
    for (auto* typed : {L"Integer)", L"Integer]", L"Integer // x", L"string = 'x"})
        Uses([&] { User.Type(Form->Wizard.TypeEdit, typed); });
    EXPECT_EQ(User.Errors.size(), 4u);
    EXPECT_EQ(Data.ParamText, L"a, b: Integer; const c: string");
}

TEST_F(ParamWizard, KnowsTheLanguageOfTheClipboard) {
    Uses([&] {
        auto& list = Form->Wizard.ListView;
        list.Enter();
        User.Key(*Form, kCtrl | 'A');
        User.Key(*Form, kCtrl | 'C');
    });
    EXPECT_EQ(Clipboard().Text(), L"a, b: Integer; const c: string; NewParam: Integer");
    Data = TParamWizardData(L"int x = 1, params int[] more", lanCSharp);
    Data.Mode = pwRename;
    Uses([&] {
        Form->Wizard.ListView.Enter();
        User.Key(*Form, kCtrl | 'V');
        EXPECT_EQ(User.Errors.back(), L"Cannot convert Object Pascal parameters to C#");
    });
    EXPECT_EQ(Data.ParamText, L"int x = 1, params int[] more");
    Data = TParamWizardData(L"string x = \"\x416\"", lanCSharp);   // no letter of our code page
    Data.Mode = pwRename;
    Uses([&] {
        Form->Wizard.ListView.Enter();
        User.Key(*Form, kCtrl | 'C');
        User.Key(*Form, kCtrl | 'V');
    });
    EXPECT_EQ(Data.ParamText, L"string x = \"\x416\", string x1 = \"\x416\"");

    struct : TPrompts {
        TAnswer Ask(const TQuestion&) override { return Answer; }
        TAnswer Answer = TAnswer::Cancel;
    } prompts;
    Clipboard().SetText(L"int y");   // copied in the editor
    Data = TParamWizardData(L"int x", lanCSharp);
    Data.Mode = pwRename;
    Uses([&] {
        Form->Wizard.ListView.Enter();
        User.Key(*Form, kCtrl | 'V');
        EXPECT_EQ(Form->Wizard.ListView.RowCount(), 1);
        prompts.Answer = TAnswer::Ok;
        User.Key(*Form, kCtrl | 'V');
    });
    EXPECT_EQ(Data.ParamText, L"int x, int y");
}

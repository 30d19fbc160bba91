#include "dialogs/members/ProcedureForm.h"
#include "dialogs/DirectiveWords.h"
#include "engine/EditData.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "support/User.h"
#include <gtest/gtest.h>

TEST(DirectiveWords, ChangeOnlyWhatIsChosen) {
    struct {
        const wchar_t *Words, *Word;
        bool Present;
        const wchar_t* Changed;
    } cases[] = {
        {L"", L"overload", true, L"overload;"},
        {L"OverLoad; stdcall;", L"overload", true, L"OverLoad; stdcall;"},
        {L"overload; stdcall;", L"overload", false, L"stdcall;"},
        {L"stdcall; deprecated 'a; b';", L"deprecated", false, L"stdcall;"},
        {L"deprecated 'use B';", L"stdcall", true, L"stdcall; deprecated 'use B';"},
        {L"stdcall;", L"platform", true, L"stdcall; platform;"},
    };
    for (auto& [words, word, present, changed] : cases) {
        std::wstring result = words;
        SetDirectiveWord(result, word, present);
        EXPECT_EQ(result, changed);
    }
}

// The first routine of a unit, as its command hands it to the dialog.
class ProcedureForm : public testing::Test {
protected:
    void Load(const std::wstring& declaration) {
        Explorer = NewExplorer(lanPascal);
        Explorer->Explore(L"unit U;\r\ninterface\r\n" + declaration + L"\r\nimplementation\r\nend.\r\n");
        std::vector<TCodeItem*> found;
        Explorer->ModuleItem->CollectItems(found, ckProcedure, true);
        Item = std::make_unique<TProcedureInfoItem>();
        Item->DetachedOwner = Explorer->ModuleItem.get();
        Item->Assign(*found.at(0));
        Item->ShowPublic = true;
    }
    // Uses the dialog and says how the declaration reads then.
    std::wstring Edited(std::function<void(TLWProcedureEditorForm&)> script) {
        Desktop->User = [&](TForm& form) {
            script(dynamic_cast<TLWProcedureEditorForm&>(form));
            User.Key(form, kEnter);
            if (!form.ModalResult) form.ModalResult = mrCancel;
        };
        IsConfirmed = EditInForm<TLWProcedureEditorForm, TProcData>(*Item);
        return Item->GetDeclaration();
    }
    TUser User;
    std::unique_ptr<TModuleExplorer> Explorer;
    std::unique_ptr<TProcedureInfoItem> Item;
    bool IsConfirmed = false;
};

TEST_F(ProcedureForm, LeavesARoutineAsItIs) {
    for (std::wstring declaration : {
             L"procedure Run;",
             L"function  Get(a: Integer; b: Integer; const C : string = 'x'): Integer; pascal; export;",
             L"method Go;",
             L"procedure Old(var Data; [In] X: Integer); overload; stdcall; deprecated 'use; New';",
             L"function Beep(Freq: DWORD): BOOL; stdcall; external kernel32 name 'Beep';",
             L"procedure Many(First,\r\n  Second: Integer);",
         }) {
        Load(declaration);
        const auto before = Item->GetDeclaration();
        EXPECT_EQ(Edited([](auto&) {}), before);
        EXPECT_TRUE(IsConfirmed);
        EXPECT_TRUE(Item->ParamRenames.empty());
    }
}

TEST_F(ProcedureForm, WritesWhatTheUserChose) {
    Load(L"procedure Run(a: Integer; b: Integer); deprecated;");
    EXPECT_EQ(Edited([&](auto& form) {
                  User.Type(form.TypeEdit, L"Boolean");
                  EXPECT_EQ(form.MethodKindGroup.ItemIndex, 1);
                  User.Select(form.CallConvBox, ccStdCall);
                  User.Click(form.OverloadBox);
              }),
              L"function Run(a: Integer; b: Integer): Boolean; overload; stdcall; deprecated;");
    EXPECT_EQ(Edited([&](auto& form) {
                  User.Click(*form.MethodKindGroup.Buttons[0]);
                  User.Click(form.ExternalBox);
                  User.Click(form.OverloadBox);
              }),
              L"procedure Run(a: Integer; b: Integer); external dllname; stdcall; deprecated;");
    Load(L"function Size: Integer;");
    EXPECT_EQ(Edited([&](auto& form) {
                  User.Type(form.TypeEdit, L"void");
                  User.Click(form.OverloadBox);
              }),
              L"procedure Size; overload;");
}

TEST_F(ProcedureForm, RenamesAParameterInItsWizard) {
    Load(L"procedure Run(a: Integer; b: Integer; c: Integer);");
    EXPECT_EQ(Edited([&](auto& form) {
                  auto& wizard = form.Parameters.ParamWizard;
                  EXPECT_FALSE(*form.Parameters.ParametersEdit.Enabled);
                  User.Select(wizard.ListView, 1);
                  User.Type(wizard.NameEdit, L"Count");
                  User.Type(wizard.DefaultEdit, L"");
              }),
              L"procedure Run(a: Integer; Count: Integer; c: Integer);");
    EXPECT_EQ(Item->ParamRenames, (TDictionary{{L"b", L"Count"}}));
}

TEST_F(ProcedureForm, RefusesWhatIsWrong) {
    Load(L"function Get(a, b: Integer): Integer;");
    Edited([&](auto& form) {
        auto& wizard = form.Parameters.ParamWizard;
        auto refuses = [&](const wchar_t* message) {
            User.Click(form.Ok);
            EXPECT_EQ(User.Errors.empty() ? L"" : User.Errors.back(), message);
            EXPECT_EQ(form.ModalResult, mrNone);
        };
        User.Type(wizard.NameEdit, L"b");
        refuses(L"Duplicate parameter name b not allowed");
        User.Type(wizard.NameEdit, L"1st");
        refuses(L"\"1st\" is not a valid identifier");
        User.Type(wizard.NameEdit, L"a");
        User.Type(form.NameEdit, L"no name");
        refuses(L"\"no name\" is not a valid identifier");
        User.Type(form.NameEdit, L"Got");
    });
    EXPECT_TRUE(IsConfirmed);
    EXPECT_EQ(Item->GetDeclaration(), L"function Got(a, b: Integer): Integer;");
}

#include "refactoring/csharp/CSharpImportEditor.h"
#include "refactoring/csharp/CSharpInterfaceWizard.h"
#include "refactoring/dialogs/FieldToPropertyForm.h"
#include "refactoring/dialogs/InterfaceWizardForm.h"
#include "refactoring/dialogs/PastePrototypeForm.h"
#include "refactoring/dialogs/RenameScopeForm.h"
#include "support/KeptOptions.h"
#include "support/User.h"
#include <gtest/gtest.h>

TEST(RefactoringDialogs, RememberTheChoicesOfEachLanguage) {
    TUser user;
    TFieldToPropertyOptions pascal, csharp;
    csharp.Language = lanCSharp;
    for (bool isSecond : {false, true}) {
        TFieldToPropertyOptionsForm form(pascal);
        EXPECT_EQ(form.WriteAccess.ItemIndex, isSecond ? rwNone : rwField);
        EXPECT_EQ(form.RippleRename.Checked, isSecond);
        user.Uses(form, [&] {
            form.WriteAccess.Select(rwNone);
            user.Click(form.RippleRename);
            if (!isSecond) user.Click(form.MakeDefault);
            user.Click(form.Ok);
        });
        EXPECT_EQ(pascal.WriteAccess, rwNone);
        EXPECT_EQ(pascal.RippleRenameField, !isSecond);
    }
    const TFieldToPropertyOptionsForm form(csharp);
    EXPECT_EQ(form.WriteAccess.ItemIndex, rwMethod);
    EXPECT_FALSE(form.ReadAccess.Buttons[rwField]->Enabled);
}

TEST(RefactoringDialogs, SayWhereAndHow) {
    TUser user;
    TRenameScopeData scope;
    scope.RenameScope = mrsClass;
    TLWQPascalRRScopeForm rename(scope);   // of a routine, which has no class
    user.Uses(rename, [&] { user.Click(rename.Ok); });
    EXPECT_EQ(scope.RenameScope, mrsModule);

    TPastePrototypeSettings settings;
    TLWQPastePrototypeForm paste(settings);
    user.Uses(paste, [&] {
        user.Click(paste.InheritedCall);
        user.Click(paste.Ok);
    });
    EXPECT_EQ(settings.Options, (TSet<TPasteOption>{paClearImplementations, paInheritedCall}));
    EXPECT_FALSE(settings.GetOverrideVisibility());
}

TEST(RefactoringDialogs, ShowHowAnInterfaceWillBeImplemented) {
    TUser user;
    TCSharpModuleEditor owner(nullptr, nullptr);
    const TKeptOptions kept(owner.Options);
    owner.Options.ExplicitlyImplementInterfaces = true;
    TCSharpImportEditor text(
        {L"class Order { public void Pay(int sum) { } }", L"interface IPayable { void Pay(); int Total { get; } }"},
        owner);
    auto& interface = dynamic_cast<TClassItem&>(*text.GetModule().FindItemByName(L"IPayable", ckInterface));
    TCSharpInterfaceWizard wizard(text, owner, text.FirstType(), interface);
    wizard.BuildMaps();
    TLWQInterfaceWizardForm form(wizard);
    TListView::TRow corrected{L"Pay()", L"Pay(int sum)", L"Correct signature"};
    corrected.Picture = TPicture::Edit;
    EXPECT_EQ(form.Members.Rows->at(0), corrected);
    EXPECT_EQ(form.Members.Rows->at(1)[2], L"Implement explicitly mapped");
    user.Uses(form, [&] {
        user.Click(*form.Mode.Buttons[0]);
        EXPECT_EQ(form.Members.Rows->at(1)[2], L"Implement implicitly mapped");
        user.Select(form.ShowDialog, idsShowNever);
        user.Click(form.Cancel);
    });
    form.StoreOptions();
    EXPECT_EQ(owner.Options.InterfaceWizardStyle, idsShowNever);
}

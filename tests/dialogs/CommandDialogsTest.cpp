#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/commands/RearrangeForms.h"
#include "dialogs/commands/RenameLocalForm.h"
#include "dialogs/commands/UseUnitsForm.h"
#include "engine/IDEServices.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/services/TypeHistories.h"
#include "support/User.h"
#include <gtest/gtest.h>

// Somebody uses the next dialog, and confirms it.
template <class T> static void NextUser(TUser& user, std::function<void(T&)> script) {
    Desktop->User = [&user, script](TForm& form) {
        auto& dialog = dynamic_cast<T&>(form);
        script(dialog);
        if (!form.ModalResult) user.Click(dialog.Ok);
        if (!form.ModalResult) form.ModalResult = mrCancel;
    };
}

TEST(LocalVarForm, GivesATypeAndAValue) {
    TUser user;
    TypeNamesHistory(lanPascal).clear();   // of other tests
    TLocalVarData data{.Name = L"List", .TypeName = L"Integer", .HasName = true, .CanInitialize = true};
    NextUser<TLWLocalVarEditorForm>(user, [&](auto& form) {
        EXPECT_TRUE(form.TypeEdit.IsFocused());
        user.Type(form.TypeEdit, L"");
        user.Click(form.Ok);
        EXPECT_EQ(user.Errors.back(), L"Identifier name and type name must be defined");
        user.Type(form.TypeEdit, L"TList");
        user.Click(form.InitializerBox);
    });
    ASSERT_TRUE(EditLocalVar(data));
    EXPECT_EQ(data.TypeName, L"TList");
    EXPECT_EQ(data.InitText, L"List := TList.Create();");
}

static const wchar_t Source[] = L"unit U;\r\ninterface\r\ntype\r\n"
                                L"  TA = class\r\n  public\r\n    procedure B;\r\n    procedure A;\r\n  end;\r\n"
                                L"implementation\r\nprocedure TA.B;\r\nbegin\r\nend;\r\n"
                                L"procedure TA.A;\r\nbegin\r\nend;\r\nend.\r\n";

TEST(RenameLocalForm, OffersWhatIsAroundTheRoutine) {
    TUser user;
    auto explorer = NewExplorer(lanPascal);
    explorer->Explore(Source);
    std::vector<TCodeItem*> methods;
    explorer->ModuleItem->CollectItems(methods, ckMethodImpl, true);
    TLWQRenameLocalData data;
    data.Item = methods.at(0);
    data.DefaultScope = explorer->ModuleItem.get();
    data.Text = L"i";
    NextUser<TLWQRenameLocalForm>(user, [&](auto& form) {
        EXPECT_EQ(form.ScopeCombo.Items->size(), 3u);
        EXPECT_EQ(form.ScopeCombo.ItemIndex, 2);
        user.Select(form.ScopeCombo, 0);
        user.Type(form.ReplaceCombo, L"no name");
        user.Click(form.Ok);
        EXPECT_EQ(user.Errors.size(), 1u);
        user.Type(form.ReplaceCombo, L"Count");
    });
    ASSERT_TRUE(EditRenameLocal(data));
    EXPECT_EQ(data.NewName, L"Count");
    EXPECT_EQ(data.Scope, methods[0]);   // and not its declaration
}

TEST(UseUnitsForm, FindsUnitsOfTheProject) {
    struct : TUseUnitsServices {
        TLines GetProjectFiles() override { return {L"C:\\P\\Orders.pas", L"C:\\P\\Readme.txt", L"C:\\P\\Stock.pas"}; }
    } host;
    TUser user;
    std::wstring units;
    bool interfaceSide = false;
    NextUser<TLWQUseUnitsForm>(user, [&](auto& form) {
        EXPECT_EQ(form.ListBox.RowCount(), 2);
        user.Type(form.ModulesEdit, L"st");
        EXPECT_EQ(*form.ModulesEdit.Text, L"stock");
        EXPECT_EQ(*form.FileLbl.Text, L"C:\\P\\Stock.pas");
        user.Key(form, kAlt | kUp);
    });
    ASSERT_TRUE(ExecuteUseUnitsDialog(units, interfaceSide));
    EXPECT_EQ(units, L"stock");
    EXPECT_TRUE(interfaceSide);
}

TEST(RearrangeForm, BodiesFollowTheirDeclarations) {
    TUser user;
    auto explorer = NewExplorer(lanPascal);
    explorer->Explore(Source);
    auto* type = explorer->ModuleItem->FindItemByName(L"TA", ckClass);
    TItemList members, bodies;
    type->CollectChildren(members, ckMethod);
    explorer->ModuleItem->CollectItems(bodies, ckMethodImpl, true);
    TSet<TRearrangePart> parts;
    NextUser<TLWRearrangeForm>(user, [&](auto& form) {
        user.Select(form.Interface.List, 1);
        user.Key(form, kCtrl | kUp);
        EXPECT_EQ(form.Interface.Items()[0]->Name, L"A");
        form.Implementation.List.Menu[0].Action->Execute();   // "Use Interface Order"
    });
    ASSERT_TRUE(EditOrder(*type, members, bodies, parts));
    EXPECT_EQ(members[0]->Name, L"A");
    EXPECT_EQ(bodies[0]->Name, L"A");
    EXPECT_EQ(parts, (TSet<TRearrangePart>{rpMembers, rpImplementations}));
}

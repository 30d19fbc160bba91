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

    data.Text = methods[0]->Name;
    data.DefaultScope = &static_cast<TProcItem*>(methods[0])->DeclOrSelf();
    const TLWQRenameLocalForm form(data);
    EXPECT_EQ(form.ScopeCombo.ItemIndex, 1);   // its own name is used in the whole class

    data.Text = L"";   // only blanks are selected
    EXPECT_THROW(EditRenameLocal(data), EZERavuvException);
    data.SelectionScope = std::make_unique<TSelectionScopeItem>();
    EXPECT_THROW(EditRenameLocal(data), EZERavuvException);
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
    EXPECT_EQ(units, L"Stock");
    EXPECT_TRUE(interfaceSide);
}

// Notes which texts are drawn, and where.
struct TDrawnTexts : TCanvas {
    explicit TDrawnTexts(const TPaintedControl& control) { control.Paint(*this); }
    std::vector<std::pair<std::wstring, TRect>> Texts;
    void Text(TRect place, std::wstring_view text, const TFont&, TColor) override { Texts.emplace_back(text, place); }
    void Fill(TRect, TColor) override {}
    void Picture(TPoint, TPicture, bool) override {}
    void Behind(TRect) override {}
    void Wrapped(TRect, std::wstring_view, const TFont&, TColor) override {}
};

TEST(UseUnitsForm, ShowsNamesInColumns) {
    struct : TUseUnitsServices {
        TLines GetProjectFiles() override {
            TLines files;
            for (int unit = 100; unit < 200; unit++)
                files.push_back(L"C:\\P\\U" + std::to_wstring(unit) + L".pas");
            return files;
        }
    } host;
    TUser user;
    UsedUnitsHistory().clear();   // of other tests
    auto choose = [&](TUnitList& list, size_t entry) {
        list.Happened(list.OnMenu);
        list.Menu.at(entry).Action->Execute();
        list.Happened(list.OnMenu);
        EXPECT_TRUE(list.Menu.at(entry).Action->Checked);
    };
    auto click = [&](TUnitList& list, int row) {
        const TRect cell = list.LabelRect(row);
        EXPECT_TRUE((TRect{0, 0, list.Area.Width, list.Area.Height}.Holds(MiddleOf(cell)))) << row;
        user.Click(list, MiddleOf(cell));
        EXPECT_EQ(list.ItemIndex, row);
        EXPECT_EQ(list.LabelRect(row), cell);   // nothing has moved
    };
    std::wstring units;
    bool interfaceSide = false;
    NextUser<TLWQUseUnitsForm>(user, [&](auto& form) {
        auto& list = form.ListBox;
        const int lines = list.Area.Height / list.RowHeight();
        const auto single = TDrawnTexts(list).Texts;
        EXPECT_EQ(single.at(1).first, L"C:\\P\\U100.pas");
        EXPECT_EQ(single[1].second.Left - single[0].second.Left,
                  Desktop->Measure(L"U100", list.Font).Width + Desktop->Scaled(8));
        choose(list, 2);
        const auto columns = TDrawnTexts(list).Texts;
        ASSERT_EQ(columns.size(), size_t(3 * lines));
        EXPECT_EQ(columns[size_t(lines)].first, list.LabelOf(lines));
        EXPECT_EQ(columns[size_t(lines)].second, list.TextRect(lines));
        for (int row : {0, lines - 1, lines, 3 * lines - 1})
            click(list, row);
        user.Key(form, kLeft);
        EXPECT_EQ(list.ItemIndex, 2 * lines - 1);

        user.Key(form, kEnd);
        EXPECT_EQ(list.Top % lines, 0);
        click(list, 99);
        list.DoubleClick(MiddleOf(list.LabelRect(100)));   // where no name is
        EXPECT_EQ(list.ItemIndex, 99);
        click(list, list.Top);
        user.Key(form, kUp);   // into the column before
        EXPECT_EQ(list.LabelRect(list.ItemIndex).Left, 0);
        EXPECT_EQ(list.LabelRect(list.ItemIndex).Top, (lines - 1) * list.RowHeight());
    });
    ASSERT_TRUE(ExecuteUseUnitsDialog(units, interfaceSide));
    NextUser<TLWQUseUnitsForm>(user, [&](auto& form) {
        EXPECT_EQ(form.ListBox.Across, 3);   // as it was left
        choose(form.ListBox, 0);
        form.Close(mrCancel);
    });
    EXPECT_FALSE(ExecuteUseUnitsDialog(units, interfaceSide));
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

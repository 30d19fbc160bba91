/*
 * Operates the template editor and the form that asks for template parameters the way a user
 * would, through clicks, keys and dragging. User.Uses shows a form, runs the given steps on it and
 * returns its modal result. What Ok has saved is then checked through a new TEmbraceSnippetsStore
 * instead of the form's own data.
 */
#include "refactoring/templates/CodeSnippets.h"
#include "session/MainOptions.h"
#include "support/OwnFolders.h"
#include "support/User.h"
#include "wizards/templates/TemplateEditorForm.h"
#include "wizards/templates/TemplateParamsForm.h"
#include <gtest/gtest.h>

class TemplateForms : public testing::Test {
protected:
    TOwnFolders Folders;
    TUser User;

    // Rows move as templates are added, renamed or dragged, so they are looked up by label each
    // time. A label that is not listed gives -1.
    static int RowOf(const TLWSnippetEditorForm& form, const wchar_t* name) {
        for (int row = 0; row < form.List.RowCount(); row++)
            if (form.List.LabelOf(row) == name) return row;
        return -1;
    }
};

TEST_F(TemplateForms, EditTheTreeOfTemplates) {
    TLWSnippetEditorForm form(tsSurround);
    EXPECT_EQ(form.List.RowCount(), 1 + 4 + 28);
    const int result = User.Uses(form, [&] {
        EXPECT_FALSE(form.Rename.Enabled || form.Delete.Enabled || form.Prefix.Enabled);
        // The selected folder receives the new template, which is why it is found as "try.my own"
        // later. Its label is edited in place, so the text control with the focus is the one to
        // type into.
        User.Click(form.List, RowOf(form, L"try"));
        form.AddSnippet.Execute();
        EXPECT_TRUE(form.List.IsEditing());
        User.Type(dynamic_cast<TTextControl&>(*form.Focused), L"mine");
        User.Key(form, kEnter);
        User.Type(form.Prefix, L"a");
        form.InsertCursor.Execute();
        User.Select(form.Style, stsSingleLine);
        EXPECT_FALSE(form.Indent.Enabled);
        EXPECT_TRUE(form.WordSelect.Visible);
        User.Click(form.WordSelect);
        form.Rename.Execute();
        // The blanks around the name are cut off when it is accepted.
        User.Type(dynamic_cast<TTextControl&>(*form.Focused), L" my own ");
        User.Key(form, kEnter);
        // The seven moves have to end at index 0 and still inside the folder try.
        for (int i = 0; i < 7; i++)
            form.MoveUp.Execute();
        // Leaves the template before Ok, so its edited fields have to be kept when another row is
        // selected.
        User.Click(form.List, RowOf(form, L"namespace"));
        User.Click(form.Ok);
    });
    EXPECT_EQ(result, mrOk);
    const TEmbraceSnippetsStore store(tsSurround);
    auto* mine = store.FindTemplate(L"try.my own", lanCSharp);
    ASSERT_TRUE(mine);
    EXPECT_EQ(mine->Index(), 0u);
    EXPECT_EQ(mine->Data.Prefix, L"a>|<\r\n");
    EXPECT_EQ(mine->Data.Indent, 0);
    EXPECT_TRUE(mine->Data.WordSelect);
}

TEST_F(TemplateForms, AskForOneParameterAfterTheOther) {
    TDictionary params;
    params.Add(L"item", L"of the loop");
    params.Add(L"list", L"that is read");
    TLWTemplateMacroForm form(params);
    const int result = User.Uses(form, [&] {
        // Enter accepts a value and goes on to edit the next one. After the last value it closes
        // the form with mrOk, without a click on a button.
        for (auto* value : {L"order", L"orders"}) {
            ASSERT_TRUE(form.List.IsEditing());
            User.Type(dynamic_cast<TTextControl&>(*form.Focused), value);
            User.Key(form, kEnter);
        }
    });
    EXPECT_EQ(result, mrOk);
    params = form.GetParameters();
    EXPECT_EQ(params[0].Value, L"order");
    EXPECT_EQ(params[1].Value, L"orders");
}

TEST_F(TemplateForms, KeepTemplatesWithFaultsOpen) {
    TLWSnippetEditorForm form(tsSurround);
    const int result = User.Uses(form, [&] {
        const int row = RowOf(form, L"try except");
        User.Click(form.List, row);
        User.Select(form.Style, stsMultiLine);
        // The selection has to stay on the faulty template, so the click on the next row changes
        // nothing.
        User.Click(form.List, row + 1);
        EXPECT_EQ(form.List.ItemIndex, row);
        User.Click(form.Ok);
        EXPECT_EQ(User.Errors, TLines{L"Multiple snippet lines not allowed in single line template"});
        // The lists are compared as a whole, so an old message would make the next comparison
        // fail.
        User.Errors.clear();
        User.Type(form.Prefix, L"");
        User.Type(form.Postfix, L"");
        User.Click(form.Ok);
        EXPECT_EQ(User.Errors, TLines{L"No prefix or postfix snippet code defined"});
        User.Errors.clear();
        User.Click(form.Cancel);
    });
    EXPECT_EQ(result, mrCancel);
    EXPECT_TRUE(TEmbraceSnippetsStore(tsSurround).FindTemplate(L"try.try except", lanPascal));
}

TEST_F(TemplateForms, DragTemplatesIntoFolders) {
    TLWSnippetEditorForm form(tsSurround);
    const auto drag = [&](const wchar_t* name, const wchar_t* target) {
        // Gives the middle of a label at the time of the call, so each drag works with the rows as
        // the previous one left them.
        const auto placeOf = [&](const wchar_t* label) { return MiddleOf(form.List.TextRect(RowOf(form, label))); };
        User.Drag(form.List, placeOf(name), placeOf(target));
    };
    User.Uses(form, [&] {
        // Dropped on a folder, a template goes inside as its first entry: try is row 1, so this
        // one is row 2. Dropped on another template, it goes in front of that one and into the
        // same folder.
        drag(L"try except", L"try");
        EXPECT_EQ(RowOf(form, L"try except"), 2);
        drag(L"begin end", L"try finally");
        EXPECT_EQ(RowOf(form, L"begin end"), RowOf(form, L"try finally") - 1);
        drag(L"try", L"try finally");   // into itself
        EXPECT_EQ(RowOf(form, L"try"), 1);
        User.Click(form.Ok);
    });
    EXPECT_TRUE(TEmbraceSnippetsStore(tsSurround).FindTemplate(L"try.begin end", lanPascal));
}

#include "controls/TypeNameEdit.h"
#include "sourcemodel/services/DataTypes.h"
#include "support/User.h"
#include <gtest/gtest.h>

class TypeNameEdit : public testing::Test, public TTypeNames {
protected:
    const TLines& GetTypeNames(TSourceLanguageKind) override { return Offered; }
    void Uses(std::function<void()> script) {
        Form.Layout = Column(Edit, Other);
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    TLines Offered{L"String", L"TStream", L"Integer", L"TStrings", L"tstream", L"TObject"};
    TDialog Form{L"Form"};
    TTypeNameEdit Edit{Form, L"&Type:"};
    TEdit Other{Form, L"&Other:"};
    TUser User;
};

TEST_F(TypeNameEdit, CompletesAndTakesNamesFromItsList) {
    Uses([&] {
        User.Type(Edit, L"ts");
        EXPECT_EQ(*Edit.Text, L"tstream");
        EXPECT_TRUE(Edit.DroppedDown());
        User.Key(Form, kDown);
        User.Key(Form, kEnter);
        EXPECT_EQ(*Edit.Text, L"TStrings");
        EXPECT_FALSE(Edit.DroppedDown());
        EXPECT_EQ(Form.ModalResult, mrNone);

        User.Type(Edit, L"");
        User.Key(Form, kDown);
        User.Key(Form, kSpace);
        EXPECT_EQ(*Edit.Text, L"Integer");   // the first one of all

        User.Type(Edit, L"int");
        User.Key(Form, kEnter);
        EXPECT_EQ(*Edit.Text, L"Integer");   // as it is spelled

        User.Type(Edit, L"t");
        User.Key(Form, kEscape);
        User.Key(Form, kCtrl | kDown);   // opens the list at its end
        User.Key(Form, kEnter);
        EXPECT_EQ(*Edit.Text, L"TStrings");

        User.Type(Edit, L"New");   // no such name
        User.Key(Form, kEscape);
        EXPECT_EQ(*Edit.Text, L"New");
        EXPECT_EQ(Form.ModalResult, mrNone);   // only the list was closed
    });
}

TEST_F(TypeNameEdit, ClosesItsListWhenTheFocusGoes) {
    Uses([&] {
        User.Type(Edit, L"T");
        User.Key(Form, kTab);
        EXPECT_FALSE(Edit.DroppedDown());
        Edit.Enter();
        User.Key(Form, kDown);
        EXPECT_TRUE(Edit.DroppedDown());
        Other.Enter();
        EXPECT_FALSE(Edit.DroppedDown());
    });
}

TEST_F(TypeNameEdit, KnowsItsLanguage) {
    Uses([&] {
        Edit.RunWizard();
        EXPECT_EQ(*Edit.Text, L"System.object");
        Edit.SetLanguage(lanCSharp);
        Edit.AllowsVoid = true;
        User.Type(Edit, L"vo");
        EXPECT_EQ(*Edit.Text, L"void");
        User.Type(Edit, L"str");   // has another case
        EXPECT_EQ(*Edit.Text, L"str");
        Edit.Suggest = [] { return L"int"; };
        Edit.RunWizard();
        EXPECT_EQ(DataTypeName(lanCSharp, Edit.GetDataType()), L"int");
    });
}

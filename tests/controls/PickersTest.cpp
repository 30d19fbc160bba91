#include "controls/CallConventions.h"
#include "controls/Visibilities.h"
#include "support/User.h"
#include <gtest/gtest.h>

static std::wstring ItemsOf(const TVisibilityCombo& combo) {
    std::wstring all;
    for (auto& item : *combo.Items)
        all += (all.empty() ? L"" : L", ") + item;
    return all;
}

TEST(VisibilityCombo, OffersWhatItsLanguageAllows) {
    TForm form(L"Form");
    TVisibilityCombo combo(form, L"Visibility");
    EXPECT_EQ(combo.Items->size(), 7u);
    EXPECT_EQ(combo.GetVisibility(), scDefault);
    combo.SetVisibility(scProtected);
    EXPECT_EQ(*combo.Text, L"assembly or protected");

    combo.SetEnabledVisibilities({scPrivate, scPublic, scAutomated});   // the language has no automated one
    EXPECT_EQ(ItemsOf(combo), L"assembly, public");
    EXPECT_EQ(combo.GetVisibility(), scPrivate);   // the nearest one
    combo.SetLanguage(CSharp());
    EXPECT_EQ(ItemsOf(combo), L"internal, public");
    EXPECT_EQ(*combo.Text, L"internal");
    combo.SetVisibility(scPublished);
    EXPECT_EQ(combo.GetVisibility(), scPublic);
    combo.SetEnabledVisibilities({});
    EXPECT_EQ(combo.GetVisibility(), scDefault);
}

TEST(VisibilityCombo, KeepsItsOtherEntry) {
    TForm form(L"Form");
    TVisibilityCombo combo(form, L"Visibility", L"unchanged");
    EXPECT_EQ(combo.ItemIndex, 0);
    combo.SetLanguage(CSharp());
    EXPECT_EQ(*combo.Text, L"unchanged");
    EXPECT_EQ(combo.GetVisibility(), scDefault);
    combo.SetVisibility(scPublic);
    EXPECT_EQ(*combo.Text, L"public");
    EXPECT_EQ(combo.GetVisibility(), scPublic);
}

TEST(VisibilitySelector, IsUsedWhileItsLanguageChanges) {
    TUser user;
    TForm form(L"Form");
    TVisibilitySelector selector(form, L"&Visibility");
    form.Layout = Column(selector);
    selector.EnableVisibilities({scDefault, scPrivate, scPublic});
    user.Uses(form, [&] {
        selector.SetVisibility(scPrivate);
        user.Key(form, kAlt | 'V');
        user.Key(form, kDown);   // over the disabled ones
        EXPECT_EQ(selector.GetVisibility(), scPublic);
        selector.SetLanguage(CSharp());
        EXPECT_EQ(selector.Buttons.size(), 6u);
        EXPECT_EQ(selector.GetVisibility(), scPublic);
        EXPECT_FALSE(selector.Buttons[1]->Enabled);
        for (auto& fault : Faults(form))
            ADD_FAILURE() << Utf8(fault);
        CSharp().Notify();
        EXPECT_EQ(selector.GetVisibility(), scPublic);
        form.Close(mrCancel);
    });
}

TEST(CallConventions, AreInTheirOrder) {
    TForm form(L"Form");
    TCallConventionSelector selector(form, L"Calling convention");
    EXPECT_EQ(selector.GetCallConvention(), ccDefault);
    selector.SetCallConvention(ccSafeCall);
    EXPECT_EQ(*selector.Text, L"safecall");
}

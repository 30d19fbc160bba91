#include "controls/FilterBars.h"
#include "support/User.h"
#include <gtest/gtest.h>

class FilterBars : public testing::Test {
protected:
    void Uses(TFilterBar& bar, std::function<void()> script) {
        Form.Layout = Column(bar);
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    TForm Form{L"Filters"};
    TUser User;
};

TEST_F(FilterBars, ShowTheKindsThatTheUserWants) {
    TCodeItemFilter bar(Form, ClassKinds);
    EXPECT_EQ(bar.Need().Width, 161);
    bar.SetVisibleKinds(ClassKinds + ckMethod);
    EXPECT_EQ(bar.Need().Width, 185);
    int changes = 0;
    bar.OnChange = [&] { changes++; };
    Uses(bar, [&] {
        bar.SetKinds({ckClass, ckMethod, ckField});
        EXPECT_EQ(bar.Kinds(), (TCodeItems{ckClass, ckMethod}));
        User.Click(bar, bar.Filter(1));
        EXPECT_EQ(bar.Kinds(), (TCodeItems{ckClass, ckInterface, ckMethod}));
        User.Click(bar, MiddleOf(bar.PlaceOf(bar.Filter(2))), kCtrl);
        EXPECT_EQ(bar.Kinds(), TCodeItems{ckRecord});
        User.Click(bar, bar.ShowAll);
        EXPECT_EQ(bar.Kinds(), ClassKinds + ckMethod);
        EXPECT_EQ(changes, 3);
        EXPECT_EQ(bar.Filter(0).Hint, L"@Classes|Show Classes");
    });
}

TEST_F(FilterBars, LinkVisibilitiesThatHaveNoButton) {
    TScopeFilter bar(Form);
    bar.SetScopes(scPrivate);
    EXPECT_EQ(bar.Scopes(), (TVisibilities{scPrivate, scProtected, scPublished, scAutomated}));
    bar.SetScopes(scPublic);
    EXPECT_EQ(bar.Scopes(), (TVisibilities{scPublic, scAutomated}));
    bar.Vertical = true;
    EXPECT_EQ(bar.Need().Width, 20);
    TScopeFilter reversed(Form, true);
    reversed.SetScopes(scPublic);
    EXPECT_EQ(reversed.Scopes(), bar.Scopes());
}

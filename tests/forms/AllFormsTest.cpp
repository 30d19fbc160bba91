#include "forms/AllForms.h"
#include "support/User.h"
#include <gtest/gtest.h>

class AllFormsTest : public testing::TestWithParam<int> {
protected:
    ~AllFormsTest() { Desktop->Dpi = Before; }
    const int Before = Desktop->Dpi;
};

// On each of its pages, and as small as it can be.
static void LookAt(TForm& form) {
    auto look = [&](const std::wstring& where) {
        for (auto& fault : Faults(form))
            ADD_FAILURE() << Utf8(form.Text + where + L": " + fault);
    };
    look(L"");
    for (auto* control : form.All())
        if (auto* pages = dynamic_cast<TPageControl*>(control))
            for (int page = 0; page < int(pages->Pages.size()); page++) {
                pages->Select(page);
                look(L", " + pages->Page()->Text);
            }
}

TEST_P(AllFormsTest, HaveNoFaults) {
    Desktop->Dpi = GetParam();
    TUser user;
    for (auto& entry : AllForms()) {
        SCOPED_TRACE(entry.Name);
        auto form = entry.Make();
        Desktop->User = [](TForm& shown) {
            LookAt(shown);
            shown.ModalResult = mrCancel;
        };
        form->ShowModal();
    }
}

// 768 pixels at 125 %, without the task bar
struct TLowScreen : TDesktop {
    TLowScreen() {
        Desktop = this;
        Dpi = 120;
    }
    ~TLowScreen() override { Desktop = Former; }
    std::vector<TRect> WorkAreas() const override { return {{0, 0, 1024, 718}}; }
    TDesktop* const Former = Desktop;
};

TEST(AllForms, ShowTheirButtonsOnALowScreen) {
    const TLowScreen screen;
    const int titleAndBorders = 45, belowButtons = 14;
    TUser user;
    for (auto& entry : AllForms()) {
        Desktop->User = [&](TForm& shown) {
            EXPECT_LE(titleAndBorders + shown.Bounds->Height - belowButtons, screen.WorkAreas()[0].Height)
                << entry.Name;
            shown.ModalResult = mrCancel;
        };
        entry.Make()->ShowModal();
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, AllFormsTest, testing::Values(96, 144));

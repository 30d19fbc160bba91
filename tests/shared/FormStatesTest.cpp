#include "shared/settings/FormStates.h"
#include <gtest/gtest.h>

static void PrintTo(const TRect& r, std::ostream* out) {
    *out << r.Left << ',' << r.Top << ' ' << r.Width << 'x' << r.Height;
}

TEST(FormStates, PlaceFormsOnTheScreensThatExist) {
    const std::vector<TRect> screens{{0, 0, 1000, 700}, {1000, 100, 800, 500}};
    const TRect form{50, 60, 300, 200};
    struct {
        const char* Case;
        TRect Saved;
        bool WasSizeable, IsSizeable;
        std::optional<TRect> Restored;
    } cases[] = {
        {"as it was", {10, 20, 400, 300}, true, true, TRect{10, 20, 400, 300}},
        {"on the second screen", {1100, 150, 400, 300}, true, true, TRect{1100, 150, 400, 300}},
        {"half outside, cut", {-100, 20, 400, 300}, true, true, TRect{0, 20, 300, 300}},
        {"half outside, fixed", {-100, 650, 400, 300}, false, false, TRect{0, 500, 300, 200}},
        {"fixed since then", {10, 20, 400, 300}, true, false, TRect{10, 20, 300, 200}},
        {"sizeable since then", {10, 20, 400, 300}, false, true, TRect{10, 20, 300, 200}},
        {"hardly visible", {1770, 150, 400, 300}, true, true, std::nullopt},
        {"on a screen that is gone", {3000, 20, 400, 300}, true, true, std::nullopt},
    };
    for (auto& c : cases) {
        TFormStateStore store;
        EXPECT_EQ(store.RestoreForm(L"TForm", form, c.IsSizeable, screens), std::nullopt);
        store.SaveForm(L"TForm", c.Saved, c.WasSizeable);
        EXPECT_EQ(store.RestoreForm(L"tform", form, c.IsSizeable, screens), c.Restored) << c.Case;
    }
}

// The user has chosen another resolution since then.
TEST(FormStates, KeepWhatCouldBeSeenInAForm) {
    const std::vector<TRect> screen{{0, 0, 1000, 700}};
    TMemoryStore settings;
    {
        TFormStateStore store;
        store.SaveForm(L"TForm", {10, 20, 600, 300}, true, 144);
        store.SaveToStore(settings);
    }
    TFormStateStore store;
    store.LoadFromStore(settings);
    EXPECT_EQ(store.RestoreForm(L"TForm", {}, true, screen, 96), (TRect{10, 20, 400, 200}));
    EXPECT_EQ(store.RestoreForm(L"TForm", {}, true, screen, 288),
              (TRect{10, 20, 990, 600}));   // no larger than the screen

    settings.WriteString(L"TForm", L"PixelsPerInch", L"");   // written by a former version
    store.LoadFromStore(settings);
    EXPECT_EQ(store.RestoreForm(L"TForm", {}, true, screen, 96), (TRect{10, 20, 600, 300}));
}

struct TSplitForm : TPersistent {
    int Split = 100;
    bool Sorted = false;
    std::vector<TPublished> Published() override { return Publish<&TSplitForm::Split, &TSplitForm::Sorted>(this); }
};

TEST(FormStates, KeepSettingsUntilTheyAreGone) {
    TMemoryStore settings;
    TFormStateStore store;
    TSplitForm form;
    form.Split = 250;
    store.SaveForm(L"TSplitForm", {1, 2, 3, 4}, false);
    store.SaveProperties(L"TSplitForm", form, {L"Split", L"Unknown"});
    store.CustomState(L"TSplitForm").Add(L"Query", L"a=b");
    store.CustomState(L"TSplitForm").Add(L"Width", L"99");   // would be taken for the form's size
    store.CustomState(L"TNewForm").Add(L"Query", L"c");
    store.SaveToStore(settings);
    EXPECT_EQ(settings.ReadSection(L"TSplitForm"), (TLines{L"Left", L"Query", L"Split", L"Top"}));

    TFormStateStore again;
    again.LoadFromStore(settings);
    EXPECT_EQ(again.RestoreForm(L"TNewForm", {0, 0, 300, 200}, true, {{0, 0, 1000, 700}}), std::nullopt);
    TSplitForm other;
    again.RestoreProperties(L"TSplitForm", other, {L"Split", L"Sorted"});
    EXPECT_EQ(other.Split, 250);
    EXPECT_EQ(again.CustomState(L"TSplitForm").Value(L"Query"), L"a=b");
    EXPECT_EQ(again.CustomState(L"SplitForm").Value(L"Split"), L"250");   // as version 2 kept it

    again.CustomState(L"TSplitForm").clear();
    again.SaveToStore(settings);
    EXPECT_EQ(settings.ReadSection(L"TSplitForm"), (TLines{L"Left", L"Top"}));
}

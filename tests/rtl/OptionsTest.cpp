#include "rtl/settings/Options.h"
#include "rtl/system/Services.h"
#include <gtest/gtest.h>

enum TSearchBarSource : uint8_t { sbsContents, sbsDetails, sbsEditor };
enum TContentsDisplayMode : uint8_t { dmCode, dmSorted, dmHierarchy };
enum TContentsDisplayOption : uint8_t {
    cdShowModuleName,
    cdShowLocation,
    cdDefaultFont,
    cdShowType,
    cdQualifyNestedClasses
};
enum TDetailsSortOption : uint8_t {
    dsoGroupAccess,
    dsoAccessLast,
    dsoMsgHandlersLast,
    dsoGroupCSFields,
    dsoGroupDispatchMethods
};
enum TLWQToolbar : uint8_t { mtContentsTools, mtMemberTools, mtMemberFilters, mtEntityInsight, mtDocTools };

enum TOrvelOptChange : uint8_t {
    mcContDispMode,
    mcContDispOpts,
    mcRebuildContents,
    mcToolbars,
    mcDocPane,
    mcDetSorting,
    mcDetDispOpts,
    mcMemberFilter,
    mcDesignerRestrictions,
    mcRefreshGUI,
    mcLayout,
    mcFont,
    mcImageStyle,
    mcSynchronization
};

using TColor = int;
constexpr TColor Rgb(int r, int g, int b) { return r | g << 8 | b << 16; }

// How the explorer shows things and keeps up with the editor.
class TORVELOptions : public TOptionSet<TOrvelOptChange> {
public:
    OPTION(int, AddMethodBookmark, 9);
    OPTION(TSet<TSearchBarSource>, AutoClearSearchBar, {sbsContents, sbsEditor});
    OPTION(TSet<TContentsDisplayOption>, ClassesDisplayOptions, {cdDefaultFont, cdShowType, cdQualifyNestedClasses},
           mcContDispOpts, With(cdShowType));
    OPTION(TColor, ContainerColor, Rgb(235, 235, 250), mcDetDispOpts);
    OPTION(TContentsDisplayMode, ContentsDisplayMode, dmHierarchy, mcContDispMode);
    OPTION(int, EntityTrackInterval, 200, mcSynchronization, Between(10, 2000));
    OPTION(std::wstring, FontName, L"Verdana", mcFont);
    OPTION(int, FontSize, 10, mcFont);
    OPTION(TSet<TLWQToolbar>, HiddenToolbars, {}, mcToolbars);
    OPTION(int, Layout, 0, mcLayout);
    OPTION(TSet<TDetailsSortOption>, MemberSortOptions, {dsoGroupAccess, dsoGroupCSFields, dsoGroupDispatchMethods},
           mcDetSorting, AccessOnce);

    std::vector<TPublished> Published() override;   // and what others keep

    void HideToolbar(TLWQToolbar toolbar) { HiddenToolbars = HiddenToolbars + toolbar; }
    void ShowToolbar(TLWQToolbar toolbar) { HiddenToolbars = HiddenToolbars - toolbar; }

private:
    // What is grouped cannot come last as well
    static TSet<TDetailsSortOption> AccessOnce(TSet<TDetailsSortOption> value) {
        return value.Has(dsoGroupAccess) ? value - dsoAccessLast : value;
    }
};

int SurroundMRUSize = 3;   // belongs to the surround-with handler

std::vector<TPublished> TORVELOptions::Published() {
    auto all = TOptionSet::Published();
    all.push_back(Property(
        L"SurroundMRUSize", [] { return SurroundMRUSize; }, [](int size) { SurroundMRUSize = Between(0, 9)(size); }));
    return all;
}

struct TErrors : TPrompts {
    TLines Shown;
    void ShowError(const std::wstring& text) override { Shown.push_back(text); }
};

class MainOptionSet : public testing::Test {
protected:
    using TChanges = TORVELOptions::TChanges;
    TErrors Errors;
    TMemoryStore Store;
    TORVELOptions Options;
    std::vector<TChanges> Heard;
    TORVELOptions::TObserver Observer{Options, [this](TChanges changes) { Heard.push_back(changes); }};
};

TEST_F(MainOptionSet, IsLoadedChangedAndSaved) {
    Store.Sections[L"Options"] = {{L"FontSize", L"12"},
                                  {L"ContentsDisplayMode", L"dmSorted"},
                                  {L"HiddenToolbars", L"[mtDocTools, mtGone]"}};
    Options.Update([&] { LoadProperties(Options, Store, L"Options"); });
    EXPECT_EQ(Options.FontSize, 12);
    EXPECT_EQ(Options.ContentsDisplayMode, dmSorted);
    EXPECT_EQ(Options.FontName, L"Verdana");

    Options.Update([&] {
        Options.FontName = L"Tahoma";
        Options.FontSize = 9;
        Options.Update([&] { Options.HideToolbar(mtMemberTools); });
        Options.ContainerColor = Rgb(1, 2, 3);
    });
    EXPECT_EQ(Heard,
              (std::vector<TChanges>{{mcFont, mcContDispMode, mcToolbars}, {mcFont, mcToolbars, mcDetDispOpts}}));

    SaveProperties(Options, Store, L"Options");
    std::map<std::wstring, std::wstring, TNoCase> saved = {
        {L"AddMethodBookmark", L"9"},
        {L"AutoClearSearchBar", L"[sbsContents,sbsEditor]"},
        {L"ClassesDisplayOptions", L"[cdDefaultFont,cdShowType,cdQualifyNestedClasses]"},
        {L"ContainerColor", L"197121"},
        {L"ContentsDisplayMode", L"dmSorted"},
        {L"EntityTrackInterval", L"200"},
        {L"FontName", L"Tahoma"},
        {L"FontSize", L"9"},
        {L"HiddenToolbars", L"[mtMemberTools,mtDocTools]"},
        {L"Layout", L"0"},
        {L"MemberSortOptions", L"[dsoGroupAccess,dsoGroupCSFields,dsoGroupDispatchMethods]"},
        {L"SurroundMRUSize", L"3"},
    };
    EXPECT_EQ(Store.Sections[L"Options"], saved);
}

TEST_F(MainOptionSet, KeepsItsRules) {
    const struct {
        const wchar_t *Name, *Set, *Kept;
        TChanges Told;
    } cases[] = {
        {L"EntityTrackInterval", L"5", L"10", mcSynchronization},
        {L"EntityTrackInterval", L"5000", L"2000", mcSynchronization},
        {L"EntityTrackInterval", L"2001", L"2000", {}},
        {L"SurroundMRUSize", L"11", L"9", {}},
        {L"ClassesDisplayOptions", L"[]", L"[cdShowType]", mcContDispOpts},
        {L"MemberSortOptions", L"[dsoGroupAccess,dsoAccessLast]", L"[dsoGroupAccess]", mcDetSorting},
        {L"MemberSortOptions", L"dsoAccessLast", L"[dsoAccessLast]", mcDetSorting},
        {L"ContentsDisplayMode", L"dmGone", L"dmHierarchy", {}},
        {L"ContainerColor", L"$FF", L"255", mcDetDispOpts},
        {L"AddMethodBookmark", L"1", L"1", {}},
    };
    for (auto& c : cases) {
        Heard.clear();
        std::wstring kept;
        EXPECT_TRUE(SetPropertyText(Options, c.Name, c.Set));
        EXPECT_TRUE(GetPropertyText(Options, c.Name, kept));
        EXPECT_EQ(kept, c.Kept) << Utf8(c.Name);
        EXPECT_EQ(Heard, c.Told ? std::vector{c.Told} : std::vector<TChanges>()) << Utf8(c.Name);
    }
    EXPECT_EQ(Errors.Shown, TLines());
}

TEST_F(MainOptionSet, ReportsABadValueAndLoadsTheRest) {
    Store.Sections[L"Options"] = {{L"FontSize", L"big"}, {L"Layout", L"1"}};
    LoadProperties(Options, Store, L"Options");
    EXPECT_EQ(Errors.Shown, TLines{L"'big' is not a valid integer value\rbig is not a valid value for FontSize"});
    EXPECT_EQ(Options.FontSize, 10);
    EXPECT_EQ(Options.Layout, 1);
}

TEST_F(MainOptionSet, TellsWhatChangedBeforeAnError) {
    EXPECT_THROW(Options.Update([&] {
        Options.Layout = 1;
        throw EAbort();
    }),
                 EAbort);
    EXPECT_EQ(Heard, std::vector<TChanges>{mcLayout});
}

TEST_F(MainOptionSet, SavesOnlyWhatIsStored) {
    struct TPreferences : TOptionSet<TOrvelOptChange> {
        OPTION(bool, ApplyPropCats, false, TStoredIf{[] { return false; }});
        OPTION(std::wstring, ClassPrefix, L"T");
    } preferences;
    SaveProperties(preferences, Store, L"Pascal");
    EXPECT_EQ(Store.ReadSection(L"Pascal"), TLines{L"ClassPrefix"});
}

TEST(Observers, ComeAndGoWhileTold) {
    using TNews = TSubject<int>;
    auto news = std::make_unique<TNews>();
    std::string heard;
    std::unique_ptr<TNews::TObserver> victim, guest, brief;
    TNews::TObserver killer(*news, [&](int) {
        heard += 'k';
        guest = std::make_unique<TNews::TObserver>(*news, [&](int) { heard += 'g'; });
        victim.reset();   // last, or the guest could stand where the victim did, and be told in its place
    });
    victim = std::make_unique<TNews::TObserver>(*news, [&](int) { heard += 'v'; });
    brief = std::make_unique<TNews::TObserver>(*news, [&heard, &brief](int) {
        brief.reset();
        heard += 'b';
    });
    TNews::TObserver idle(*news, [&](int) { heard += 'i'; });
    TNews::TObserver last(*news, [&](int) {
        heard += 'l';
        news.reset();
    });
    idle.Enabled = false;
    news->Notify(1);
    EXPECT_EQ(heard, "kbl");
}   // the observers outlive what they observed

TEST(Observers, HearOfItWhenOthersFail) {
    TSubject<> news;
    int heard = 0;
    TSubject<>::TObserver first(news, [] { throw EError(L"first"); });
    TSubject<>::TObserver second(news, [] { throw EError(L"second"); });
    TSubject<>::TObserver last(news, [&] { heard++; });
    try {
        news.Notify();
        ADD_FAILURE() << "nobody is told of the error";
    } catch (const EError& error) {
        EXPECT_STREQ(error.what(), "first");
    }
    EXPECT_EQ(heard, 1);
}

// Plain objects publish plain fields.
struct TItem : TPersistent {
    std::wstring Name = L"Foo";
    int LineNr = -1;
    int ChildCount() const { return 2; }
    std::vector<TPublished> Published() override {
        return Publish<&TItem::Name, &TItem::LineNr, &TItem::ChildCount>(this);
    }
};
struct TFieldItem : TItem {
    int FontSize = 7;
    std::vector<TPublished> Published() override { return Publish<&TFieldItem::FontSize>(this, TItem::Published()); }
};

TEST_F(MainOptionSet, IsCopiedByNameToOtherObjects) {
    TFieldItem item;
    CopyProperties(Options, item);
    EXPECT_EQ(item.FontSize, 10);
    TLines all;
    for (auto& property : PropertiesOf(item))
        all.push_back(property.Name + L"=" + property.Get());
    EXPECT_EQ(all, (TLines{L"ChildCount=2", L"FontSize=10", L"LineNr=-1", L"Name=Foo"}));
    EXPECT_TRUE(SetPropertyText(item, L"ChildCount", L"3"));
    EXPECT_EQ(item.ChildCount(), 2);
}

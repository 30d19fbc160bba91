/*
 * Tests which values the options accept, what they turn the others into, and what their observers
 * are told. Each case sets a property as text, reads it back and compares the messages heard. The
 * documentation options are changed in their own test, but it is an observer of the main options
 * that hears of it.
 */
#include "rtl/settings/Registry.h"
#include "session/DocumentationOptions.h"
#include "support/KeptOptions.h"
#include <gtest/gtest.h>

using TChanges = TORVELOptions::TChanges;

TEST(MainOptions, KeepTheirRules) {
    TKeptOptions kept(MainOptions());
    std::vector<TChanges> heard;
    auto& options = MainOptions();
    TORVELOptionsObserver observer(options, [&](TChanges changes) { heard.push_back(changes); });
    // The cases share one options object, so their order counts: 10001 is cut to 10000 and told,
    // while 10002 ends at the same 10000 and tells nothing.
    const struct {
        const wchar_t *Name, *Set, *Kept;
        TChanges Told;
    } cases[] = {
        {L"EntityTrackInterval", L"5", L"10", mcSynchronization},
        {L"GeneralSyncDelay", L"10001", L"10000", mcSynchronization},
        {L"GeneralSyncDelay", L"10002", L"10000", {}},
        {L"SurroundMRUSize", L"11", L"9", {}},
        {L"ClassesDisplayOptions", L"[]", L"[cdShowType]", mcContDispOpts},
        {L"MemberSortOptions", L"[dsoGroupAccess,dsoAccessLast]", L"[dsoGroupAccess]", mcDetSorting},
        {L"ModuleSubItems", L"[ckUses,ckClass]", L"[ckUses]", mcContDispMode},
        {L"ContainerColor", L"255", L"255", mcDetDispOpts},
        {L"TBXThemeName", L"Office XP", L"Office XP", {}},
    };
    for (auto& c : cases) {
        heard.clear();
        std::wstring now;
        EXPECT_TRUE(SetPropertyText(options, c.Name, c.Set)) << Utf8(c.Name);
        EXPECT_TRUE(GetPropertyText(options, c.Name, now));
        EXPECT_EQ(now, c.Kept) << Utf8(c.Name);
        // An empty Told stands for no message at all, not for one without flags.
        EXPECT_EQ(heard, c.Told ? std::vector{c.Told} : std::vector<TChanges>()) << Utf8(c.Name);
    }
}

TEST(DocumentationOptions, TellTheObserversOfTheMainOnes) {
    std::vector<TChanges> heard;
    TORVELOptionsObserver observer(MainOptions(), [&](TChanges changes) { heard.push_back(changes); });
    auto& options = DocumentationOptions();
    auto& profile = options.GetProfile(lanCSharp);
    MainOptions().Update([&] {
        options.Update([&] {
            options.WordWrap = true;
            profile.OneLinerMode = olmAfterDoc;
        });
        // The updates are nested, and nothing is told until the outer one ends; then two changes
        // make one message.
        EXPECT_TRUE(heard.empty());
    });
    EXPECT_EQ(heard, std::vector<TChanges>{mcDocPane});
    profile.DocSignature = L"  ";
    EXPECT_EQ(profile.DocSignature, L"///");
    profile.OneLinerSignature = L" //! ";

    TRegistryStore store(L"Software\\Loomwright\\DocumentationTest");
    options.SaveTo(store, L"Docs");
    // Changed after saving, so that the //! seen below can only come from the store.
    profile.OneLinerSignature = L"";
    EXPECT_EQ(profile.OneLinerSignature, L"//1");
    options.LoadFrom(store, L"Docs");
    EXPECT_EQ(profile.OneLinerSignature, L"//!");
    EXPECT_EQ(store.ReadString(L"Docs\\Profiles\\C#", L"OneLinerMode"), L"olmAfterDoc");
    store.EraseSection(L"");
}

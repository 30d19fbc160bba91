#include "product/SettingsStore.h"
#include "session/MainOptions.h"
#include "shared/settings/InputHistories.h"
#include "shared/spelling/SpellCheckers.h"
#include "sourcemodel/services/Preferences.h"
#include "sourcemodel/services/TypeHistories.h"
#include <gtest/gtest.h>

class SettingsStore : public testing::Test {
protected:
    SettingsStore() { Registry.EraseSection(L""); }
    ~SettingsStore() override { Registry.EraseSection(L""); }
    TRegistryStore Registry{L"Software\\Loomwright\\SettingsTest\\3.0"};
    TLWQSettingsStore Store{L"Software\\Loomwright\\SettingsTest\\3.0", L"VS2005"};
};

TEST_F(SettingsStore, KeepsEachGroupWhereItsHostsFindIt) {
    Registry.WriteString(L"Options", L"FontSize", L"12");
    Registry.WriteString(L"Pascal\\Preferences\\VS2005", L"ClassPrefix", L"C");
    Registry.WriteString(L"Pascal\\Preferences\\VS2008", L"ClassPrefix", L"X");
    EXPECT_EQ(Store.LoadSettings(), TLines());
    EXPECT_EQ(MainOptions().FontSize, 12);
    EXPECT_EQ(PreferencesOf(lanPascal).ClassPrefix, L"C");

    MainOptions().FontSize = 10;
    PreferencesOf(lanPascal).ClassPrefix = L"T";
    Store.SaveSettings();
    EXPECT_EQ(Registry.ReadString(L"Options", L"FontSize"), L"10");
    EXPECT_EQ(Registry.ReadString(L"IdentifierSearch", L"FeedbackStyle"), L"sfsContext");
    EXPECT_EQ(Registry.ReadString(L"SearchBar", L"SubStrings"), L"True");
    EXPECT_EQ(Registry.ReadString(L"Pascal\\Preferences\\VS2005", L"ClassPrefix"), L"T");
    EXPECT_EQ(Registry.ReadString(L"Pascal\\Preferences\\VS2008", L"ClassPrefix"), L"X");
}

TEST_F(SettingsStore, LeavesWhatAnotherHostHasChangedMeanwhile) {
    TRegistryStore histories(Store.RootKey + L"\\Histories");
    histories.WriteStrings(L"Search", {L"ours"});
    Registry.WriteString(L"Options", L"FontSize", L"12");
    Registry.WriteString(L"Options", L"FontName", L"Arial");
    Registry.WriteString(L"Options", L"GeneralSyncDelay", L"soon");
    EXPECT_EQ(Store.LoadSettings().size(), 1u);
    histories.WriteStrings(L"Search", {L"theirs", L"ours"});
    Registry.WriteString(L"Options", L"FontSize", L"15");
    MainOptions().FontName = L"Tahoma";
    Store.SaveSettings();
    EXPECT_EQ(Registry.ReadString(L"Options", L"FontSize"), L"15");
    EXPECT_EQ(Registry.ReadString(L"Options", L"FontName"), L"Tahoma");
    EXPECT_EQ(histories.ReadStrings(L"Search"), (TLines{L"theirs", L"ours"}));
    EXPECT_EQ(Registry.ReadInteger(L"Options", L"GeneralSyncDelay", -1), MainOptions().GeneralSyncDelay);

    HistoryManager().GetHistory(L"Search") = {L"new"};
    Store.SaveSettings();
    EXPECT_EQ(histories.ReadStrings(L"Search"), TLines{L"new"});
    MainOptions().FontSize = 8;
    MainOptions().FontName = L"";
    HistoryManager().Clear();
}

TEST_F(SettingsStore, SharesTheSpellingOptionsInTheProductLine) {
    TRegistryStore shared(OrvelRegistryKeyOfVersion(9));
    Store.LoadSettings();
    SpellChecker().Options.IgnoreUpcase = true;
    Store.SaveSettings();
    SpellChecker().Options.IgnoreUpcase = false;
    EXPECT_EQ(shared.ReadString(L"Spelling", L"IgnoreUpcase"), L"True");
    Store.LoadSettings();
    EXPECT_TRUE(SpellChecker().Options.IgnoreUpcase);
    shared.EraseSection(L"Spelling");
    SpellChecker().Options = {};
}

TEST_F(SettingsStore, SavesNothingOverWhatItCouldNotRead) {
    std::wstring saved;
    auto add = [&](const wchar_t* name, bool fails) {
        Store.AddGroup(
            name,
            [=] {
                if (fails) throw EError(L"locked");
            },
            [&saved, name] { saved += name; });
    };
    add(L"A", false);
    add(L"B", true);
    add(L"C", false);
    EXPECT_EQ(Store.LoadSettings(), TLines{L"B: locked"});
    Store.SaveSettings();
    EXPECT_EQ(saved, L"AC");
}

TEST_F(SettingsStore, TakesOverFormerHistories) {
    TypeNamesHistory(lanPascal).clear();
    TRegistryStore(Store.RootKey + L"\\Histories").WriteStrings(L"DataName", {L"TFoo", L"TBar"});
    Store.LoadSettings();
    EXPECT_EQ(TypeNamesHistory(lanPascal), (TLines{L"TFoo", L"TBar"}));
    EXPECT_TRUE(HistoryManager().GetHistory(L"DataName").empty());
    HistoryManager().Clear();
}

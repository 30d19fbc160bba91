#include "sourcemodel/services/Preferences.h"
#include "rtl/system/Errors.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/SortingOpts.h"
#include <gtest/gtest.h>

TEST(DataTypes, AreKnownByTheirNames) {
    EXPECT_EQ(DataTypeOfName(lanPascal, L"integer"), 0);
    EXPECT_EQ(DataTypeOfName(lanPascal, L"Class"), dtUserDefined);
    EXPECT_EQ(DataTypeOfName(lanPascal, L""), dtVoid);
    EXPECT_EQ(DataTypeOfName(lanCSharp, L"Int"), dtUserDefined);
    EXPECT_EQ(DataTypeOfName(lanCSharp, L"ulong"), 8);
    EXPECT_EQ(TypeKey(lanPascal, L"Integer"), TypeKey(lanCSharp, L"int"));
    EXPECT_EQ(TypeKey(lanPascal, L"TFoo"), L"UTFoo");
    EXPECT_THROW(CheckPublishableType(false, dtPointer), EZERavuvException);
    EXPECT_THROW(CheckPublishableType(true, 0), EZERavuvException);
    EXPECT_NO_THROW(CheckPublishableType(true, dtUserDefined));
    EXPECT_THROW(CheckAutomatableType(1), EZERavuvException);
}

TEST(Preferences, MakeNames) {
    auto& pascal = PreferencesOf(lanPascal);
    EXPECT_EQ(pascal.StateFieldName(L"Count"), L"FCount");
    EXPECT_EQ(pascal.StateFieldName(L"&end"), L"Fend");
    for (auto* name : {L"Found", L"F\u00E4hre", L"F1"})
        EXPECT_EQ(pascal.StripStateFieldPrefix(name), name);
    EXPECT_EQ(pascal.StripStateFieldPrefix(L"FCount"), L"Count");
    EXPECT_EQ(pascal.FieldParamName(L"FCount"), L"ACount");
    EXPECT_EQ(pascal.FieldParamName(L"Fault"), L"AFault");
    EXPECT_EQ(pascal.FieldParamName(L"&End"), L"AEnd");
    TPreferences csharp(lanCSharp);
    EXPECT_EQ(csharp.StateFieldName(L"IList.Count"), L"count");
    for (std::wstring taken : {L"size", L"Value", L"Checked", L"Object"})
        EXPECT_EQ(csharp.StateFieldName(taken), L"_" + std::wstring(1, taken[0] | 32) + taken.substr(1));
    EXPECT_EQ(csharp.StateFieldName(L"@event"), L"_event");
    for (auto* name : {L"count", L"_count", L"m_count", L"@count"})
        EXPECT_EQ(csharp.FieldParamName(name), L"ACount");
    EXPECT_EQ(csharp.FieldParamName(L"_1"), L"A_1");
    csharp.StateFieldPrefix = L"_";
    csharp.StateFieldCase = sfcUnchanged;
    EXPECT_EQ(csharp.StripStateFieldPrefix(L"_count"), L"Count");
    csharp.StateFieldPrefix.clear();
    csharp.StateFieldCase = sfcUpperCase;
    EXPECT_EQ(csharp.StateFieldName(L"Count"), L"COUNT");
}

TEST(Preferences, AreStoredByNameWhereTheyCount) {
    TPreferences preferences(lanPascal);
    std::wstring text;
    EXPECT_TRUE(GetPropertyText(preferences, L"_AutoModuleNameFmt", text));
    EXPECT_EQ(text, L"[Class]s");
    SetPropertyText(preferences, L"_AutoModuleNameFmt", L"Mod[Class]");
    EXPECT_EQ(preferences.AutoModuleNameFormat, L"Mod%s");
    SetPropertyText(preferences, L"EmptyInterfaceRoot", L"False");
    EXPECT_EQ(preferences.InterfaceRoot, irIInterface);

    auto stored = [&](const wchar_t* name) {
        TMemoryStore store;
        SaveProperties(preferences, store, L"Pascal");
        return store.Find(L"Pascal", name).has_value();
    };
    EXPECT_TRUE(stored(L"AutoModuleNameFormat"));
    EXPECT_FALSE(stored(L"EventhandlerVisibility"));
    EXPECT_FALSE(stored(L"_AutoModuleNameFmt"));
    preferences.SetHostMode(true);
    EXPECT_FALSE(stored(L"AutoModuleNameFormat"));
    EXPECT_TRUE(stored(L"EventhandlerVisibility"));
    EXPECT_EQ(preferences.DefaultWriteAccess, rwMethod);
}

TEST(SortingOptions, TellOfAnotherOrderOnce) {
    std::vector<TSourceLanguageKind> heard;
    TSortingOptionsObserver observer([&](auto language) { heard.push_back(language); });
    auto& options = PascalSortingOptions();
    options.ClassImplSortMode = moKind;   // as it was
    options.UsesWrapWidth = 5;
    EXPECT_EQ(options.UsesWrapWidth, 20);
    EXPECT_TRUE(heard.empty());
    options.Update([&] {
        options.ClassImplSortMode = moName;
        options.RegionPosition = rspRegionsBottom;
    });
    CSharpSortingOptions().SortMode = moName;
    EXPECT_EQ(heard, (std::vector{lanPascal, lanCSharp}));
}

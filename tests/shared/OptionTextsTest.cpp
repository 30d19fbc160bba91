/*
 * Saves a set of options as texts in the registry, spoils one of them and loads them again. The
 * options are stored under their names, enum values and sets included. The prompts object has to
 * exist before loading, as it catches the error shown there.
 */
#include "rtl/settings/Options.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"
#include "shared/EngineDefs.h"
#include <gtest/gtest.h>

enum TFormatChange : uint8_t { fcAny };
struct TFormatOptions : TOptionSet<TFormatChange> {
    OPTION(int, Indent, 2);
    OPTION(TSet<TVisibility>, Scopes, {scPrivate, scPublic});
    OPTION(bool, UseTabs, true);
};

TEST(OptionTexts, AreStoredByNameAndSurviveABadOne) {
    struct : TPrompts {
        TLines Shown;
        void ShowError(const std::wstring& text) override { Shown.push_back(text); }
    } errors;
    TRegistryStore store(L"Software\\Loomwright\\Test\\Options");
    TFormatOptions options;
    SaveProperties(options, store, L"Format");
    EXPECT_EQ(store.ReadString(L"Format", L"Indent"), L"2");
    EXPECT_EQ(store.ReadString(L"Format", L"Scopes"), L"[scPrivate,scPublic]");
    EXPECT_EQ(store.ReadString(L"Format", L"UseTabs"), L"True");

    // Indent keeps its 2 and reports one error, while the options after it are still read. The
    // text [] is valid and empties the set.
    store.WriteString(L"Format", L"Indent", L"two");
    store.WriteString(L"Format", L"Scopes", L"[]");
    store.WriteString(L"Format", L"UseTabs", L"False");
    LoadProperties(options, store, L"Format");
    ASSERT_EQ(errors.Shown.size(), 1u);
    EXPECT_TRUE(errors.Shown[0].ends_with(L"two is not a valid value for Indent"));
    EXPECT_EQ(options.Indent, 2);
    EXPECT_EQ(options.Scopes, TSet<TVisibility>());
    EXPECT_FALSE(options.UseTabs);
    store.EraseSection(L"");
}

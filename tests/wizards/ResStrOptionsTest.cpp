/*
 * Checks how literals turn into names, how the options guard and store their values, and which
 * lines and strings the scan filter leaves out. A name is a prefix followed by the words of the
 * literal, with characters mapped and the length limited. The settings are changed step by step,
 * so later expectations in a test depend on the assignments before them.
 */
#include "wizards/strings/ResStrOptions.h"
#include "shared/files/Paths.h"
#include "support/OwnFolders.h"
#include <gtest/gtest.h>

TEST(ResStrOptions, NamesLiterals) {
    TOwnFolders folders;
    TResStrOptions options;
    auto name = [&](const wchar_t* source) { return options.MakeIdentifier(source, stConst, L"My.Unit"); };
    EXPECT_EQ(name(L"'Hello world'"), L"SHelloWorld");
    // A format specifier such as %-10s vanishes as a whole, not just its percent sign. Below, the
    // doubled quote in 'it''s' ends a word, which gives It and S.
    EXPECT_EQ(name(L"'File %-10s not found'"), L"SFileNotFound");
    EXPECT_EQ(name(L"'Error: 100%'"), L"SError100");
    EXPECT_EQ(name(L"'it''s'#13#10'Größe'"), L"SItSGröße");
    EXPECT_EQ(name(L"42"), L"S42");
    EXPECT_EQ(name(L"Width * 2"), L"SWidth2");

    options.MaxIdentLength = 12;
    // The limit counts UTF-16 units without the prefix: AVeryLongMes has 12. A surrogate pair
    // takes two and is kept or dropped whole, so it has no room after VeryLongest (11) but fits
    // after VeryLonges (10).
    EXPECT_EQ(name(L"'A very long message text'"), L"SAVeryLongMes");
    EXPECT_EQ(name(L"'A very long \xD835\xDC9C'"), L"SAVeryLong\xD835\xDC9C");
    EXPECT_EQ(name(L"'Very longest\xD835\xDC9C'"), L"SVeryLongest");
    EXPECT_EQ(name(L"'Very longes\xD835\xDC9C'"), L"SVeryLonges\xD835\xDC9C");
    EXPECT_EQ(name(L"'Very longest1'"), L"SVeryLongest1");

    options.MaxIdentLength = 32;
    options.PrefixModuleName = true;
    EXPECT_EQ(name(L"'Hello'"), L"SMy_Unit_Hello");
    options.WordConcatStr = L"_";
    options.IdentCase = icUppercase;
    options.ConstPrefix = L"c";
    // The prefix keeps its case while the rest is put in upper case. The doubled underscore is the
    // one behind the module name plus WordConcatStr.
    EXPECT_EQ(name(L"'Hello ärger'"), L"cMY_UNIT__HELLO_ÄRGER");
}

TEST(ResStrOptions, ReplacesCharactersAsTheUserWants) {
    TOwnFolders folders;
    TResStrOptions options;
    options.LoadCharMap();
    EXPECT_EQ(options.MapChar(L'Ä'), L"AE");
    EXPECT_EQ(options.MapChar(L'&'), L"");

    // The key of two characters and the empty value do not keep the later € from being read. In
    // 'Tom & Jerry 5€' the & stands alone and becomes a word, while Euro stays joined to the 5.
    SaveBytes(SharedDataDir() + L"SharedSettings.ini", "[ResStrWizardCharMap]\r\n&=And\r\nab=c\r\nx=\r\n€=Euro\r\n");
    options.LoadCharMap();
    EXPECT_EQ(options.MakeIdentifier(L"'Tom & Jerry'", stConst), L"STomAndJerry");
    options.WordConcatStr = L"_";
    EXPECT_EQ(options.MakeIdentifier(L"'Tom & Jerry 5€'", stConst), L"STom_And_Jerry_5Euro");
}

TEST(ResStrOptions, RefusesWhatWouldBreakNames) {
    TResStrOptions options;
    // Each of these values would lead to invalid identifiers. The old value stays, and no
    // exception tells of it.
    for (auto [name, wrong] : {std::pair(L"IdentPrefix", L"1"), {L"ConstPrefix", L"a b"}, {L"WordConcatStr", L"-"}}) {
        std::wstring before, after;
        GetPropertyText(options, name, before);
        SetPropertyText(options, name, wrong);
        GetPropertyText(options, name, after);
        EXPECT_EQ(before, after) << Utf8(name);
    }
    options.DefaultStringScope = risLocal;
    EXPECT_EQ(options.DefaultStringScope, risModuleInterface);
    options.DefaultConversion = stResourceString;
    EXPECT_EQ(options.DefaultConversion, stConst);

    options.ScanFilter.MinStringLength = 4;   // is stored with the others
    TMemoryStore store;
    SaveProperties(options, store, L"ResStrWizard");
    TResStrOptions loaded;
    LoadProperties(loaded, store, L"ResStrWizard");
    EXPECT_EQ(loaded.ScanFilter.MinStringLength, 4);
    EXPECT_EQ(*loaded.ScanFilter.LineFilter, *options.ScanFilter.LineFilter);
}

TEST(StringScanFilter, RejectsLinesAndStrings) {
    TStringScanFilter filter;
    EXPECT_TRUE(filter.LineRejected(L"  Assert(x, 'not so');"));
    EXPECT_TRUE(filter.LineRejected(L"s := 'x'; // Do not localize"));
    EXPECT_FALSE(filter.LineRejected(L"s := 'skip strings in';"));
    filter.CaseSensitive = true;
    EXPECT_FALSE(filter.LineRejected(L"  Assert(x, 'not so');"));

    EXPECT_TRUE(filter.StringRejected(L"'%-10s: %d.'"));
    EXPECT_TRUE(filter.StringRejected(L"'x'"));
    EXPECT_FALSE(filter.StringRejected(L"'да'"));
    // The pattern is matched against the literal with its quotes, and has no effect until
    // UseStringFilter is on.
    filter.StringFilter = L"^'[a-z.]+'$";
    EXPECT_FALSE(filter.StringRejected(L"'user.name'"));
    filter.UseStringFilter = true;
    EXPECT_TRUE(filter.StringRejected(L"'user.name'"));
    EXPECT_FALSE(filter.StringRejected(L"'User name'"));
}

TEST(StringScanFilter, RejectsNothingByAPatternThatFails) {
    TStringScanFilter filter;
    filter.LineFilter = L"(a";
    EXPECT_FALSE(filter.LineRejected(L"(a"));
    filter.LineFilter = L"(a*)*b";
    EXPECT_TRUE(filter.LineRejected(L"aab"));
    // Without a b, the nested repeats can split the letters in a vast number of ways. The search
    // has to end all the same, and count as no match.
    EXPECT_FALSE(filter.LineRejected(std::wstring(1000, L'a')));
    filter.LineFilter = L" ";   // is no pattern
    EXPECT_EQ(*filter.LineFilter, L"(a*)*b");
    EXPECT_THROW(TRegularExpression(L"(a", true), EZERavuvException);
}

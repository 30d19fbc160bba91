/*
 * Checks how a file name leads to a language and its explorer, and how options are set and read as
 * text through their property names.
 */
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <gtest/gtest.h>

TEST(ExplorerOptions, KnowTheFilesOfALanguage) {
    EXPECT_EQ(LanguageOfFile(L"Unit1.PAS"), lanPascal);
    EXPECT_EQ(LanguageOfFile(L"a.b\\c.cs"), lanCSharp);
    // Only the last part of the path counts, so a dot in a folder name gives no extension.
    EXPECT_EQ(LanguageOfFile(L"a.cs\\c"), lanUndefined);
    EXPECT_THROW(NewExplorerForFile(L"readme.txt"), EAbort);

    TModuleExplorerOptions options(L"");
    // Stars, dots, blanks and empty entries are dropped, leaving a plain list with semicolons.
    EXPECT_TRUE(SetPropertyText(options, L"FileExtensions", L"*.pas; .inc,dpr,"));
    EXPECT_EQ(options.GetFileExtensions(), L"pas;inc;dpr");
    EXPECT_TRUE(options.HasExtension(L"INC"));
}

TEST(ExplorerOptions, OfCSharpAreThoseOfTheLanguage) {
    auto& options = ExplorerOptions(lanCSharp);
    EXPECT_TRUE(SetPropertyText(options, L"LanguageMode", L"clmCSharp1"));
    EXPECT_EQ(CSharpSyntaxVersion(), 1);
    // The options change the language object that everyone shares, so the mode must not stay at
    // version 1.
    SetPropertyText(options, L"LanguageMode", L"clmCSharp4");
    std::wstring order;
    EXPECT_TRUE(GetPropertyText(options, L"ModifiersOrder", order));
    EXPECT_TRUE(order.starts_with(L"internal protected"));
}

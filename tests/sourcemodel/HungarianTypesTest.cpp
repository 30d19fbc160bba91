/*
 * Loads the lookup file twice, first when it is absent and then with a user's own entries, and
 * checks both the file and the lookups.
 */
#include "sourcemodel/services/HungarianTypes.h"
#include "rtl/text/TextFile.h"
#include <gtest/gtest.h>

TEST(HungarianTypes, AreReadFromTheUsersFile) {
    TPath file = std::filesystem::temp_directory_path() / "HungarianTypeLookup.txt";
    // A file left by an earlier run would hide that loading creates the default one.
    RemoveFile(file);
    LoadHungarianLookups(file);
    std::wstring name = L"szName", type;
    EXPECT_FALSE(HungarianTypeOf(lanPascal, name, type));
    std::string defaults = "[Object Pascal]\r\n[Object Pascal.Params]\r\nReplacePrefix=False\r\nReplaceWith=A\r\n\r\n"
                           "[C#]\r\n[C#.Params]\r\nReplacePrefix=False\r\nReplaceWith=A\r\n\r\n";
    EXPECT_EQ(LoadBytes(file), defaults);

    // Section names ignore case, and the longer prefix sz must win over s. Loading must not
    // rewrite this file.
    std::string own = "; \xC3\xA9 mine\n[object pascal]\nsz=PChar\ns = String\n[Object "
                      "Pascal.Params]\nReplacePrefix=True\nReplaceWith=A\n"
                      "[C#]\ns=string\n[C#.Params]\nReplacePrefix=False\nReplaceWith=\n";
    SaveBytes(file, own);
    LoadHungarianLookups(file);
    EXPECT_EQ(LoadBytes(file), own);
    EXPECT_TRUE(HungarianTypeOf(lanPascal, name, type));
    EXPECT_EQ(type, L"PChar");
    // ReplacePrefix is on for Pascal parameters, so s gives way to A.
    name = L"sName";
    EXPECT_TRUE(LookupHungarianType(lanPascal, name, type, true));
    EXPECT_EQ(name + L": " + type, L"AName: String");
    // In C# the prefix has to match in case.
    EXPECT_FALSE(HungarianTypeOf(lanCSharp, L"SName", type));
}

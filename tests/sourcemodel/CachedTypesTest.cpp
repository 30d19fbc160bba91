/*
 * Fills lists of types and of file locations with names that differ in case or path and checks
 * which entries remain.
 */
#include "sourcemodel/services/CachedTypes.h"
#include <gtest/gtest.h>

TEST(CachedTypes, AreFoundByNameAndKind) {
    TCachedTypeList types(false);
    types.Assign({{L"TFoo", ckClass}, {L"IBar", ckInterface}, {L"tfoo", ckRecord}});
    // The first of two equal names wins, so the record is dropped.
    EXPECT_EQ(types.Items().size(), 2u);
    EXPECT_TRUE(types.HasTypeOfKinds(L"tfoo", ckClass));
    EXPECT_FALSE(types.HasTypeOfKinds(L"TFoo", ckInterface));

    TTypeLocationList locations;
    for (auto file : {L"C:\\a\\Unit1.pas", L"D:\\b\\unit1.pas", L"My.Unit2.pas"})
        locations.push_back({{}, file});
    // The second pass gets shortened names and must not take ".Unit2" for an extension.
    for (int again = 0; again < 2; again++) {
        locations.RemoveDuplicateModules(true);
        ASSERT_EQ(locations.size(), 2u);
        EXPECT_EQ(locations[0].FileName, L"Unit1");
        EXPECT_EQ(locations[1].FileName, L"My.Unit2");
    }
}

#include "shared/EngineDefs.h"
#include <gtest/gtest.h>

TEST(EngineDefs, KeepTheirPlaces) {
    EXPECT_EQ(int(ckMethodImpl), 31);
    EXPECT_EQ(int(prNotify), 15);
    EXPECT_EQ(int(pdEmpty), 18);
    EXPECT_TRUE(ClassKinds.Has(ckRecordHelper));
    EXPECT_FALSE(EntityKinds.Has(ckModule));
}

TEST(EngineDefs, HaveWordsInEachLanguage) {
    EXPECT_EQ(ChromeVisibilityToText(scPublished), L"assembly and protected");
    EXPECT_EQ(ChromeVisibilityToText(scAutomated), L"public");
    EXPECT_EQ(CSharpVisibilityToText(scPublished), L"public");
    EXPECT_EQ(ChromeMethodKindToText(mkDestructor), L"finalizer");
    TBindingKind kind = bkAbstract;
    EXPECT_TRUE(TextToBindingKind(L"VIRTUAL", kind));
    EXPECT_EQ(kind, bkVirtual);
    EXPECT_FALSE(TextToBindingKind(L"Abstract", kind));
    EXPECT_EQ(ProductRegistryKeyOfVersion(2), L"Software\\Loomwright\\LWQVS\\2.0");
}

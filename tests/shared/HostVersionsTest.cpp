/*
 * Checks that the whole file name, in any case and folder, and the major version together decide
 * the host, so mydevenv.exe is none.
 */
#include "shared/files/HostVersions.h"
#include <gtest/gtest.h>

TEST(HostVersions, AreKnownByProgramAndVersion) {
    EXPECT_EQ(HostKindOf(L"C:\\Program Files\\IDE\\DEVENV.EXE", 9), hkVS2008);
    EXPECT_EQ(HostKindOf(L"devenv.exe", 7), hkVS2003);
    EXPECT_EQ(HostKindOf(L"devenv.exe", 11), std::nullopt);
    EXPECT_EQ(HostKindOf(L"mydevenv.exe", 9), std::nullopt);
    EXPECT_EQ(HostVersionName(hkVS2010), L"VS2010");
    EXPECT_EQ(HostRegistryRoot(hkVS2003), L"Software\\Microsoft\\VisualStudio\\7.1");
}

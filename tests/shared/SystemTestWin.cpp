/*
 * Tries the Windows services on the real system: programs, folders, clipboard and version
 * resources. Programs() and the other functions reach the TWindowsServices object, so a test makes
 * one before it calls them.
 */
#include "rtl/system/WindowsServices.h"
#include "shared/files/FileUtil.h"
#include "shared/files/VersionRes.h"
#include <windows.h>
#include <gtest/gtest.h>

static std::wstring SystemFile(const wchar_t* name) {
    wchar_t folder[MAX_PATH];
    GetSystemDirectoryW(folder, MAX_PATH);
    return EnsureTrailingBackslash(folder) + name;
}

TEST(System, RunsProgramsByTheirFullPath) {
    using namespace std::chrono_literals;
    TWindowsServices services(L"Test");
    EXPECT_EQ(Programs().RunAndWait(SystemFile(L"cmd.exe"), L"/c exit", 20s), 0);
    EXPECT_EQ(Programs().RunAndWait(SystemFile(L"cmd.exe"), L"/c exit 3", 20s), 3);
    EXPECT_TRUE(Programs().Run(SystemFile(L"cmd.exe"), L"/c exit"));
    // A bare name is refused, although Windows itself would search for it.
    EXPECT_FALSE(Programs().Run(L"cmd.exe", L"/c exit"));
    EXPECT_FALSE(Programs().RunAndWait(L"cmd.exe", L"/c exit", 20s));
    EXPECT_FALSE(Programs().RunAndWait(SystemFile(L"none.exe"), L"", 20s));
    // The ping lasts about two seconds, far beyond the limit of 1 ms, and a timeout gives no exit
    // code.
    EXPECT_FALSE(Programs().RunAndWait(SystemFile(L"cmd.exe"), L"/c ping -n 3 127.0.0.1", 1ms));
    EXPECT_TRUE(SameText(ExtractFileName(Folders().ThisModule()), L"shared_tests.exe"));
    EXPECT_TRUE(FolderExists(Folders().AppData()) && FolderExists(Folders().LocalAppData()));
}

TEST(System, SharesItsClipboard) {
    TWindowsServices services(L"Test");
    Clipboard().SetText(L"\x416\r\n");
    EXPECT_EQ(Clipboard().Text(), L"\x416\r\n");
    EXPECT_FALSE(Clipboard().Data(L"Our format"));
    Clipboard().SetText(L"text", {{L"Our format", std::string("a\0b", 3)}, {L"Another", "c"}});
    EXPECT_EQ(Clipboard().Text(), L"text");
    // Windows may hand back a larger memory block than was asked for, so the first three bytes are
    // compared, the zero among them.
    EXPECT_EQ(Clipboard().Data(L"Our format")->substr(0, 3), std::string("a\0b", 3));
}

TEST(System, KnowsVersions) {
    TVersionRes version(SystemFile(L"kernel32.dll"));
    EXPECT_GE(version.File.Major, 5);
    EXPECT_NE(version.GetFileDescription(), L"");
    EXPECT_EQ(version.GetStringValue(L"None"), L"");
    // The test program has no version resource, which makes the constructor throw. A missing
    // string in an existing resource just gives an empty text.
    EXPECT_THROW(TVersionRes(Folders().ThisModule()), ENoVersionResource);
}

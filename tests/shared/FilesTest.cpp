#include "rtl/settings/Registry.h"
#include "rtl/system/Services.h"
#include "shared/EngineDefs.h"
#include "shared/files/AddinRegistration.h"
#include "shared/files/DirectoryScanner.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/settings/SettingsCopier.h"
#include "shared/TestRegistry.h"
#include "shared/text/StoredText.h"
#include <gtest/gtest.h>

TEST(FileUtil, TakesNamesApart) {
    const struct {
        const wchar_t *Path, *Folder, *NameOnly, *Ext;
    } cases[] = {{L"C:\\a.b\\Unit1.Main.pas", L"C:\\a.b\\", L"Unit1.Main", L".pas"},
                 {L"a.b/Unit1", L"a.b/", L"Unit1", L""},
                 {L"x.cs", L"", L"x", L".cs"}};
    for (auto& c : cases) {
        EXPECT_EQ(ExtractFilePath(c.Path), c.Folder);
        EXPECT_EQ(ExtractFileNameOnly(c.Path), c.NameOnly);
        EXPECT_EQ(ExtractFileExt(c.Path), c.Ext);
        EXPECT_EQ(ExtractFilePath(c.Path) + ExtractFileName(c.Path), c.Path);
    }
    EXPECT_EQ(EnsureTrailingBackslash(L"") + EnsureTrailingBackslash(L"a") + EnsureTrailingBackslash(L"b\\"),
              L"a\\b\\");
    EXPECT_TRUE(IsAbsolutePath(L"c:x") && IsAbsolutePath(L"\\\\server\\x") && !IsAbsolutePath(L"\\x"));
}

// A user with folders and a registry of his own.
class UserFiles : public testing::Test, public TFolders, public TPrompts {
protected:
    std::wstring AppData() override { return Root + L"\\Roaming"; }
    std::wstring LocalAppData() override { return HasLocal ? Root + L"\\Local" : std::wstring(); }
    std::wstring ProgramFiles() override { return Root + L"\\Programs"; }
    void ShowError(const std::wstring& text) override { Shown.push_back(text); }
    TAnswer Ask(const TQuestion& question) override {
        Shown.push_back(question.Text);
        return Answer;
    }

    void Write(const std::wstring& name, std::string_view bytes = "") {
        MakeFolders(ExtractFilePath(Root + name));
        SaveBytes(Root + name, bytes);
    }

    const std::wstring Root = [] {
        static int count;
        auto root = std::filesystem::temp_directory_path() / ("user-files-" + std::to_string(count++));
        std::filesystem::remove_all(root);
        return root.wstring();
    }();
    TTestRegistry Registry;
    bool HasLocal = true;
    TLines Shown;
    TAnswer Answer = TAnswer::Yes;
};

TEST_F(UserFiles, LieInTheProductsFolders) {
    EXPECT_EQ(ProductAppDataDir(), Root + L"\\Roaming\\LoomwrightTools\\Source Atlas VS\\3.0\\");
    EXPECT_TRUE(FolderExists(ProductLocalAppDataDir()));
    HasLocal = false;
    EXPECT_EQ(ProductLocalAppDataDir(), ProductAppDataDir());
    EXPECT_EQ(SharedDataDir(), Root + L"\\Roaming\\LoomwrightTools\\Shared\\");
    TRegistryStore shared(L"Software\\Loomwright\\Shared");
    EXPECT_EQ(shared.ReadString(L"", L"RootDir"), SharedDataDir());
    shared.WriteString(L"", L"RootDir", Root + L"\\mine");
    EXPECT_EQ(SharedTemplatesDir(), Root + L"\\mine\\Templates");
    EXPECT_TRUE(FolderExists(SharedTemplatesDir()));
    shared.WriteString(L"", L"RootDir", Root + L"\\PROGRAMS\\x");
    EXPECT_EQ(SharedDataDir(), Root + L"\\Roaming\\LoomwrightTools\\Shared\\");
    EXPECT_EQ(Shown, TLines());

    Write(L"\\taken");
    shared.WriteString(L"", L"RootDir", Root + L"\\taken");
    for (int i = 0; i < 2; i++)
        EXPECT_EQ(SharedDataDir(), Root + L"\\taken\\");
    EXPECT_EQ(Shown, TLines{L"Unable to create Loomwright Tools Shared Directory:\r\n" + Root + L"\\taken\\"});
}

TEST_F(UserFiles, AreTakenOverFromThePreviousVersion) {
    TRegistryStore old(ProductRegistryKeyOfVersion(2)), current(ProductRegistryKeyOfVersion(3));
    TLWQVSSettingsCopier::Execute();
    EXPECT_EQ(Shown, TLines());   // there is nothing to take over

    old.WriteString(L"", L"Name", L"\x416 caf\xE9");
    old.WriteString(L"VS2005\\Options", L"Font", L"Arial");
    old.WriteNumber(L"VS2005", L"DocMRUSize", 9);
    Write(L"\\Local\\LoomwrightTools\\Source Atlas VS\\2.0\\a.xml", "a");
    Write(L"\\Local\\LoomwrightTools\\Source Atlas VS\\2.0\\sub\\b.xml");
    Write(L"\\Roaming\\LoomwrightTools\\Source Atlas VS\\2.0\\c.xml");
    MakeFolders(AppDataVersionFolder(3));

    Answer = TAnswer::No;
    TLWQVSSettingsCopier::Execute();
    EXPECT_FALSE(current.Exists() || FolderExists(LocalAppDataVersionFolder(3)));
    Answer = TAnswer::Yes;
    TLWQVSSettingsCopier::Execute();
    EXPECT_EQ(current.ReadString(L"", L"Name"), L"\x416 caf\xE9");
    EXPECT_EQ(current.ReadString(L"VS2005\\Options", L"Font"), L"Arial");
    EXPECT_EQ(current.Find(L"VS2005", L"DocMRUSize"), std::nullopt);
    EXPECT_EQ(old.ReadInteger(L"VS2005", L"DocMRUSize", 0), 9);
    EXPECT_EQ(LoadBytes(LocalAppDataVersionFolder(3) + L"\\a.xml"), "a");
    EXPECT_FALSE(FolderExists(LocalAppDataVersionFolder(3) + L"\\sub"));
    EXPECT_FALSE(FileExists(AppDataVersionFolder(3) + L"\\c.xml"));   // that folder was there
    TLWQVSSettingsCopier::Execute();
    EXPECT_EQ(Shown, (TLines{L"Use Source Atlas VS v2 settings?", L"Use Source Atlas VS v2 settings?"}));
}

TEST_F(UserFiles, LoseTheAddinOfOneHost) {
    auto folder = Root + L"\\Roaming\\Microsoft\\MSEnvShared\\Addins\\";
    for (auto name : {L"LWQVS2005.Addin", L"LWQVS2008.Addin"})
        Write(folder.substr(Root.size()) + name);
    RemoveAddinRegistration(hkVS2005);
    EXPECT_TRUE(!FileExists(folder + L"LWQVS2005.Addin") && FileExists(folder + L"LWQVS2008.Addin"));

    TRegistryStore addins(L"Software\\Microsoft\\VisualStudio\\7.1\\AddIns");
    addins.WriteString(L"LWQ.VS2003", L"x", L"1");
    addins.WriteString(L"Other", L"x", L"1");
    RemoveAddinRegistration(hkVS2003);
    EXPECT_EQ(addins.ReadSections(), TLines{L"Other"});
}

TEST_F(UserFiles, AreFoundByExtension) {
    for (auto name :
         {L"\\src\\A.PAS", L"\\src\\c.pp", L"\\src\\x.pas\\b.pas", L"\\src\\.git\\d.pas", L"\\src\\skip\\e.pas"})
        Write(name);
    TLines found;
    TDirectoryScanner scanner;
    scanner.Extension = L".pas";
    scanner.OnFile = [&](auto& path) { return found.push_back(path.substr(Root.size())), true; };
    scanner.OnSkipFolder = [](auto& path) { return path.ends_with(L"skip"); };
    scanner.Scan(Root + L"\\src");
    std::sort(found.begin(), found.end());
    EXPECT_EQ(found, (TLines{L"\\src\\A.PAS", L"\\src\\x.pas\\b.pas"}));

    found.clear();
    scanner.Extension.clear();
    scanner.Recursive = false;
    scanner.OnFile = [&](auto& path) { return found.push_back(path), false; };
    scanner.Scan(Root + L"\\src\\");
    EXPECT_EQ(found.size(), 1u);
}

TEST_F(UserFiles, AreWrittenAsStreams) {
    MakeFolders(Root);
    auto name = Root + L"\\report.txt";
    TBufTextFile(name, omCreate, teUtf8).WriteLine(L"\xE9");
    EXPECT_EQ(LoadBytes(name), "\xEF\xBB\xBF\xC3\xA9\r\n");
    TBufTextFile(name, omAppend).Write(L"end");
    {
        TBufTextFile file(name, omRead);
        EXPECT_EQ(file.ReadLine(), L"\xE9");
        EXPECT_EQ(file.ReadLine(), L"end");
        EXPECT_TRUE(file.Eof());
        EXPECT_THROW(file.ReadLine(), EInOutError);
        EXPECT_THROW(file.Write(L"x"), EInOutError);
    }
    try {
        TBufTextFile file(name, omCreate);
        file.WriteLine(L"half");
        throw EAbort();
    } catch (const EAbort&) {}
    EXPECT_EQ(LoadBytes(name), "\xEF\xBB\xBF\xC3\xA9\r\nend");   // nothing replaces it but a whole one
    EXPECT_THROW(TBufTextFile(Root + L"\\none", omRead), EFOpenError);

    AppendToLogFile(Root + L"\\log", L"a\n");
    AppendToLogFile(Root + L"\\log", L"b\n");
    EXPECT_EQ(LoadBytes(Root + L"\\log"), "a\nb\n");
    EXPECT_THROW(AppendToLogFile(Root, L"x"), EFOpenError);
}

TEST(ClipboardStream, ChangesTheClipboardOnlyWithText) {
    TClipboard clipboard;
    clipboard.SetText(L"a");
    TClipbrdTextStream(omCreate).Close();
    EXPECT_EQ(clipboard.Text(), L"a");
    {
        TClipbrdTextStream text(omAppend);
        text.WriteLine(L"b");
        text.Write(L"c");
        text.Write(L"d");
    }
    EXPECT_EQ(clipboard.Text(), L"a\r\nb\r\ncd\r\n");
    TClipbrdTextStream text(omRead);
    EXPECT_EQ(text.ReadLine(), L"a");
    EXPECT_THROW(text.WriteLine(L"x"), EInOutError);
}

TEST(HostVersions, AreKnownByTheHostsProgram) {
    EXPECT_EQ(HostKindOf(L"C:\\VS\\DEVENV.EXE", 9), hkVS2008);
    EXPECT_EQ(HostKindOf(L"devenv.exe", 11), std::nullopt);
    EXPECT_EQ(HostKindOf(L"notepad.exe", 9), std::nullopt);
    EXPECT_EQ(HostVersionName(hkVS2010) + HostRegistryRoot(hkVS2010), L"VS2010Software\\Microsoft\\VisualStudio\\10.0");
}

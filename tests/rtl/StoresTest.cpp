#include "rtl/settings/IniFile.h"
#include "rtl/settings/Registry.h"
#include <gtest/gtest.h>

static const auto IniName = std::filesystem::temp_directory_path() / "settings-example.ini";

// Every store keeps the same promises.
struct TKind {
    const char* Name;
    std::unique_ptr<TStore> (*Make)();
};
class Stores : public testing::TestWithParam<TKind> {};

TEST_P(Stores, KeepSettings) {
    std::filesystem::remove(IniName);
    auto store = GetParam().Make();
    store->EraseSection(L"Options");
    store->EraseSection(L"History");
    EXPECT_EQ(store->ReadString(L"Options", L"Font", L"Arial"), L"Arial");
    store->WriteString(L"Options", L"Font", L"Tahoma \u017E");
    store->WriteString(L"Options", L"Size", L"12");
    store->WriteString(L"options", L"FONT", L"Verdana");
    EXPECT_EQ(store->ReadString(L"Options", L"Font"), L"Verdana");
    EXPECT_EQ(store->ReadInteger(L"Options", L"Size", 1), 12);
    EXPECT_EQ(store->ReadInteger(L"Options", L"Font", 1), 1);
    store->WriteNumber(L"Options", L"Size", -7);
    EXPECT_EQ(store->ReadString(L"Options", L"Size"), L"-7");
    EXPECT_EQ(store->ReadSection(L"Options"), (TLines{L"Font", L"Size"}));
    store->DeleteKey(L"Options", L"Font");
    EXPECT_EQ(store->Find(L"Options", L"Font"), std::nullopt);

    store->WriteStrings(L"History", {L"a", L"b", L"c"});
    store->WriteStrings(L"History", {L"x", L""});
    EXPECT_EQ(store->ReadStrings(L"History"), (TLines{L"x", L""}));
    EXPECT_EQ(store->ReadSection(L"History").size(), 3u);
    store->WriteString(L"History", L"Count", L"2000000000");
    EXPECT_EQ(store->ReadStrings(L"History"), (TLines{L"x", L"", L""}));
    store->EraseSection(L"Options");
    EXPECT_EQ(store->ReadSections(), TLines{L"History"});
}

INSTANTIATE_TEST_SUITE_P(
    , Stores,
    testing::Values(
#ifdef _WIN32
        TKind{"Registry", [] { return std::unique_ptr<TStore>(new TRegistryStore(L"Software\\Loomwright\\Test")); }},
#endif
        TKind{"Memory", [] { return std::unique_ptr<TStore>(new TMemoryStore); }},
        TKind{"IniFile", [] { return std::unique_ptr<TStore>(new TUtf8IniFile(IniName)); }}),
    [](auto& info) { return info.param.Name; });

TEST(IniFile, IsReadableForOthersWhenItIsNew) {
    const struct {
        const wchar_t* Value;
        std::string_view Bytes;
    } cases[] = {{L"\u00E9", "[One]\r\na=\xE9\r\n"}, {L"\u0416", "\xEF\xBB\xBF[One]\r\na=\xD0\x96\r\n"}};
    for (auto& c : cases) {
        std::filesystem::remove(IniName);
        TUtf8IniFile ini(IniName);
        ini.WriteString(L"One", L"a", c.Value);
        ini.UpdateFile();
        EXPECT_EQ(LoadBytes(IniName), c.Bytes);
    }
}

TEST(IniFile, ChangesOnlyWhatIsWritten) {
    TTextFile::Decode("\xEF\xBB\xBF; mine\n[One]\n;a=0\n b = 1\n\n[Two]\nc=\xC3\xA9\n").Save(IniName);
    TUtf8IniFile ini(IniName);
    EXPECT_EQ(ini.ReadString(L"one", L"B"), L"1");
    EXPECT_EQ(ini.ReadString(L"Two", L"c"), L"\u00E9");
    ini.WriteString(L"One", L"b", L"2");
    ini.WriteString(L"One", L"a", L"3");
    ini.WriteString(L"Three", L"d", L"4");
    ini.UpdateFile();
    EXPECT_EQ(TTextFile::Load(IniName).Encode(),
              "\xEF\xBB\xBF; mine\n[One]\n;a=0\n b =2\na=3\n\n[Two]\nc=\xC3\xA9\n\n[Three]\nd=4\n");
    SaveBytes(IniName, "a=1");   // no section, no line end
    ini.Reload();
    ini.UpdateFile();
    EXPECT_EQ(LoadBytes(IniName), "a=1");
    EXPECT_THROW(ini.WriteString(L"One", L"a", L"1\n[Two]"), EInvalidOperation);
    SaveBytes(IniName, {"\xFE\xFF\0a", 4});
    EXPECT_THROW(TUtf8IniFile{IniName}, EUnsupportedTextEncoding);
}

TEST(RegistryReader, ReadsWhatTheStoreHas) {
    const std::wstring key = L"Software\\Loomwright\\ReaderTest";
    TRegistryStore store(key);
    const std::wstring longText(5000, L'x');
    store.WriteString(L"Options", L"Text", longText);
    store.WriteString(L"Options", L"Empty", L"");
    store.WriteNumber(L"Options", L"Number", -7);
    store.WriteString(L"", L"Own", L"here");
    const TRegistryReader reader(key);
    EXPECT_EQ(reader.Find(L"options", L"TEXT"), longText);
    EXPECT_EQ(reader.Find(L"Options", L"Empty"), L"");
    EXPECT_EQ(reader.ReadInteger(L"Options", L"Number", 0), -7);
    EXPECT_EQ(reader.Find(L"", L"Own"), L"here");
    EXPECT_EQ(reader.Find(L"Options", L"Own"), std::nullopt);
    EXPECT_EQ(reader.Find(L"Others", L"Text"), std::nullopt);
    store.EraseSection(L"");
}

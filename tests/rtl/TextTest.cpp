#include "rtl/settings/Values.h"
#include "rtl/system/Services.h"
#include "rtl/system/SharedFiles.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include "rtl/text/RareText.h"
#include "rtl/text/SameLines.h"
#include "rtl/text/Strings.h"
#include "rtl/text/TextFile.h"
#include "rtl/text/Utf8Check.h"
#include <gtest/gtest.h>
#include <thread>
using namespace std::string_literals;

TEST(TextFile, IsWrittenBackAsItWas) {
    const struct {
        std::string Bytes;
        TTextEncoding Encoding;
        std::wstring Text, LineEnd;
    } cases[] = {
        {"", teAnsi, L"", L"\r\n"},
        {"\xFF", teAnsi, L"\xFF", L"\r\n"},
        {"a\nb\r\nc", teAnsi, L"a\nb\r\nc", L"\n"},
        {"\xE9t\xE9\r", teAnsi, L"\xE9t\xE9\r", L"\r"},
        {"\xC3\xA9", teUtf8, L"\xE9", L"\r\n"},   // without a mark
        {"\xEF\xBB\xBF", teUtf8, L"", L"\r\n"},
        {"\xEF\xBB\xBFx\0y"s, teUtf8, L"x\0y"s, L"\r\n"},
        {"\xEF\xBB\xBF\xF0\x9F\x98\x80", teUtf8, L"\xD83D\xDE00", L"\r\n"},
        {"\xFF\xFE", teUtf16LE, L"", L"\r\n"},
        {"\xFF\xFE\xE9\0\n\0"s, teUtf16LE, L"\xE9\n", L"\n"},
    };
    for (auto& c : cases) {
        auto file = TTextFile::Decode(c.Bytes);
        EXPECT_EQ(file.Encoding, c.Encoding) << c.Bytes;
        EXPECT_EQ(file.Text, c.Text) << c.Bytes;
        EXPECT_EQ(file.LineEnd, c.LineEnd) << c.Bytes;
        EXPECT_EQ(file.Encode(), c.Bytes);
    }
    for (auto bytes : {"\xFE\xFF\0a"s, "\xFF\xFE\0\0"s, "\0\0\xFE\xFF"s})
        EXPECT_THROW(TTextFile::Decode(bytes), EUnsupportedTextEncoding);
}

TEST(TextFile, KeepsHalfACharacter) {
    TTextFile file{L"\xD83D"
                   L"a\xDE00"};
    EXPECT_EQ(TTextFile::Decode(file.Encode()).Text, file.Text);
}

// The bytes say it as well as their way through a text and back would.
TEST(Utf8, IsWhatComesBackWhole) {
    const std::string parts[] = {
        "a",        "\x80",     "\xBF",         "\xC1\x81",         "\xC2",         "\xE0",
        "\xE2\x82", "\xED\xA0", "\xED\xB0\x80", "\xF0\x90\x80\x80", "\xF4\x90\x80", "\xF8\x90\x80"};
    for (auto& a : parts)
        for (auto& b : parts)
            for (auto& c : parts)
                EXPECT_EQ(IsUtf8(a + b + c), Utf8(Wide(a + b + c)) == a + b + c) << a + b + c;
}

TEST(TextFile, IsReplacedOnlyByAWholeOne) {
    auto folder = std::filesystem::temp_directory_path() / "rtl-save";
    std::filesystem::remove_all(folder);
    auto name = folder.wstring() + L"\\" + std::wstring(120, 'd') + L"\\" + std::wstring(150, 'f');   // longer than 260
    try {
        TTextFile{}.Save(name);
        ADD_FAILURE();
    } catch (const EFOpenError& error) {
        EXPECT_EQ(error.Message(), L"Cannot write file \"" + name + L"\"");   // not that of the temporary one
    }
    EXPECT_TRUE(MakeFolders(name.substr(0, name.size() - 151)));
    TTextFile{L"\x416"}.Save(name);
    auto file = TTextFile::Load(name);
    {
        TFile reader(name, TFileMode::Read);
        EXPECT_THROW(TFile(name, TFileMode::Write), EFOpenError);
    }
    file.Text += L" caf\xE9\n";
    file.Save(name);
    EXPECT_EQ(LoadBytes(name), "\xEF\xBB\xBF\xD0\x96 caf\xC3\xA9\n");
    TFile(name, TFileMode::Append).Write("x");
    EXPECT_EQ(LoadBytes(name).back(), 'x');
    auto readOnly = folder / "read-only";
    SaveBytes(readOnly, "kept");
    std::filesystem::permissions(readOnly, std::filesystem::perms::owner_read);
    EXPECT_THROW(SaveBytes(readOnly, "x"), EInOutError);
    EXPECT_EQ(LoadBytes(readOnly), "kept");
    std::filesystem::permissions(readOnly, std::filesystem::perms::owner_all);
    EXPECT_TRUE(RemoveFile(name));
    EXPECT_FALSE(FileExists(name));
    EXPECT_TRUE(std::filesystem::is_empty(folder / std::wstring(120, 'd')));   // no temporary file is left
    EXPECT_THROW(LoadBytes(name), EFOpenError);
}

TEST(SharedFiles, AreChangedByOneAtATime) {
    const auto name = std::filesystem::temp_directory_path() / "rtl-shared";
    SaveBytes(name, "");
    auto addLines = [&] {
        for (int i = 0; i < 20; i++) {
            const TSharedFilesLock alone;
            SaveBytes(name, LoadBytes(name) + "x");
        }
    };
    std::thread other(addLines);
    addLines();
    other.join();
    EXPECT_EQ(LoadBytes(name), std::string(40, 'x'));
    RemoveFile(name);
}

TEST(TextFile, StaysAnsiOnlyWhileThatLosesNothing) {
    auto file = TTextFile::Decode("caf\xE9");
    file.Text += L"\xFC";
    EXPECT_EQ(file.Encode(), "caf\xE9\xFC");
    file.Text += L"\x3A9";
    EXPECT_EQ(file.Encode(), "\xEF\xBB\xBF"
                             "caf\xC3\xA9\xC3\xBC\xCE\xA9");
}

TEST(Format, KnowsItsArguments) {
    EXPECT_EQ(Format(L"%s has %d%%", L"x", 5u), L"x has 5%");
    EXPECT_EQ(Format(L"%1:s %0:s %s|%-5d|%5d|%.3d|%x", L"a", L"b", 42, 42, 7, 255), L"b a b|42   |   42|007|FF");
    EXPECT_EQ(Format(L"%s(%:1s Owner)", L"TFoo"), L"TFoo(TFoo Owner)");   // without an index: back to the first
    EXPECT_EQ(Format(L"%1.2f %s", 0.2, std::wstring(L"sec.")), L"0.20 sec.");
    EXPECT_EQ(Format(L"%x %x", -1, int64_t(-1)), L"FFFFFFFF FFFFFFFFFFFFFFFF");
    for (auto fromOutside : {L"%s", L"%d %d", L"%n", L"%", L"%5", L"%9:d", L"%*d", L"%q"})
        EXPECT_THROW(Format(fromOutside, 1), EError) << Utf8(fromOutside);
}

TEST(SameLines, AreKnownWhateverEndsThem) {
    const TLines lines{L"a", L"", L"b"};
    for (auto text : {L"a\r\n\r\nb", L"a\n\nb\n", L"a\r\rb\r\n\r\n"}) {
        EXPECT_TRUE(HasLines(text, lines)) << Utf8(text);
        EXPECT_TRUE(HasLines(text, {L"a", L"", L"b", L"", L""})) << Utf8(text);
        EXPECT_EQ(HashOfLines(text), HashOfLines(L"a\n\nb")) << Utf8(text);
    }
    for (auto text : {L"", L"a\nb", L"a\n\nb\nc", L"a\n\nbb", L"a\n\n", L"\na\n\nb", L"a\n\n\nb"}) {
        EXPECT_FALSE(HasLines(text, lines)) << Utf8(text);
        EXPECT_NE(HashOfLines(text), HashOfLines(L"a\n\nb")) << Utf8(text);
    }
}

TEST(StringList, ReadsLinesAndNames) {
    EXPECT_EQ(SplitLines(L"a\r\n\nb\rc\n"), (TLines{L"a", L"", L"b", L"c"}));
    TStringList list = SplitLines(L"Name=x=y\r\nother\r\n");
    EXPECT_EQ(list.Value(L"NAME"), L"x=y");
    EXPECT_EQ(list.IndexOf(L"OTHER"), 1);
    list.SetCaseSensitive(true);
    EXPECT_EQ(list.IndexOf(L"OTHER"), -1);
    EXPECT_EQ(list.Value(L"NAME"), L"");
    list.SetValue(L"Size", L"3");
    list.SetValue(L"Name", L"");
    list.Add(L"two\nlines");
    EXPECT_EQ(list.Count(), 3);
    EXPECT_EQ(list.Text(), L"other\r\nSize=3\r\ntwo\nlines\r\n");
    EXPECT_THROW(list[3], EStringListError);
}

TEST(StringList, StaysSorted) {
    TStringList list = {L"b=2", L"B", L"a"};
    list.SetSorted(true);
    EXPECT_EQ(list, (TLines{L"a", L"B", L"b=2"}));
    list.Add(L"b");   // is there
    EXPECT_EQ(list.Count(), 3);
    EXPECT_EQ(list.IndexOf(L"b"), 1);
    list.SetValue(L"b", L"3");
    EXPECT_EQ(list.Value(L"B"), L"3");
    list.SetText(L"c\na\nC");
    EXPECT_EQ(list, (TLines{L"a", L"c"}));
}

TEST(Lines, AreWrittenAsCommaText) {
    const struct {
        const wchar_t* Text;
        TLines Lines;
        const wchar_t* Written;
    } cases[] = {
        {L"", {}, L""},
        {L"a, b c", {L"a", L"b", L"c"}, L"a,b,c"},
        {L"\"a b\",\"say \"\"x\"\"\",\"\"", {L"a b", L"say \"x\"", L""}, L"\"a b\",\"say \"\"x\"\"\","},
        {L"a,,b,", {L"a", L"", L"b", L""}, L"a,,b,"},
        {L"\"\"", {L""}, L"\"\""},
        {L"\"open, end", {L"open, end"}, L"\"open, end\""},
    };
    for (auto& c : cases) {
        const auto lines = SplitDelimited(c.Text);
        EXPECT_EQ(lines, c.Lines);
        EXPECT_EQ(JoinDelimited(lines), c.Written);
    }
    EXPECT_EQ(SplitDelimited(L"a b;'c;d'", L';', L'\''), (TLines{L"a", L"b", L"c;d"}));
}

TEST(Lines, AreCleaned) {
    TLines lines{L"", L" a\t", L"  ", L"\xC9", L"\xE9 ", L""};
    TrimRightLines(lines);
    EXPECT_EQ(lines, (TLines{L"", L" a", L"", L"\xC9", L"\xE9", L""}));
    RemoveDuplicateLines(lines);
    EXPECT_EQ(lines, (TLines{L"", L" a", L"\xC9"}));
    RemoveEmptyLines(lines);
    EXPECT_EQ(JoinStrings(lines, L", "), L"a, \xC9");
    EXPECT_EQ(JoinStrings({L" a ", L""}, L";", true), L"a;");
}

TEST(Lines, AreCopiedBetweenTwoPlaces) {
    TLines lines{L"abc def ", L"", L"ghi jkl"};
    EXPECT_EQ(CopyTextBlock(lines, 0, 4, 2, 3), (TLines{L"    def", L"", L"ghi"}));
    EXPECT_EQ(CopyTextBlock(lines, 0, 4, 0, 6), TLines{L"    de"});
    EXPECT_EQ(CopyTextBlock(lines, 0, 9, 2, 0), TLines{L""});
}

TEST(Text, ComparesAndFindsWithoutCase) {
    EXPECT_LT(CompareText(L"abc", L"ABD"), 0);
    EXPECT_FALSE(SameText(L"\xC9", L"\xE9"));
    EXPECT_TRUE(SameLetters(L"\xC9\x416\x178", L"\xE9\x436\xFF"));
    EXPECT_TRUE(StartsText(L"", L"x") && StartsText(L"AB", L"abc") && !StartsText(L"abc", L"ab"));
    EXPECT_EQ(FindText(L"READ", L"x read Read", 3), 7u);
    EXPECT_EQ(FindText(L"", L"x", 1), 1u);
    EXPECT_EQ(FindText(L"x", L"x", 2), std::wstring::npos);
}

TEST(Values, AreReadFromText) {
    const struct {
        const wchar_t* Text;
        std::optional<int64_t> Value;
    } cases[] = {{L" -12 ", -12},
                 {L"$1f", 31},
                 {L"+7", 7},
                 {L"-9223372036854775808", INT64_MIN},
                 {L"9223372036854775808", {}},
                 {L"1f", {}},
                 {L"", {}},
                 {L"$", {}},
                 {L"1 2", {}},
                 {L"-", {}}};
    for (auto& c : cases)
        EXPECT_EQ(TryIntegerOf(c.Text), c.Value) << Utf8(c.Text);
    int number = 5;
    EXPECT_THROW(FromText(L"3000000000", number), EConvertError);
    EXPECT_EQ(number, 5);
    double half = 0;
    FromText(L"0,5", half);
    EXPECT_EQ(ToText(half), L"0.5");
    EXPECT_THROW(FromText(L"0.5x", half), EConvertError);
}

TEST(Services, AreReplacedForAsLongAsTheOtherLives) {
    struct TStill : TClock {
        TTime Now() override { return {}; }
    };
    {
        TStill clock;
        EXPECT_EQ(Clock().Now(), TClock::TTime());
    }
    EXPECT_GT(Clock().Now(), TClock::TTime());
}

TEST(MainThread, DoesWhatOthersPost) {
    TMainThread here;
    std::wstring done;
    std::thread([&] {
        MainThread().Post([&] {
            done += L"a";
            MainThread().Post([&] { done += L"c"; });
        });
        MainThread().Post([&] { done += L"b"; });
    }).join();
    EXPECT_EQ(done, L"");
    here.Run();
    EXPECT_EQ(done, L"ab");
    here.Run();
    EXPECT_EQ(done, L"abc");

    // Work may be the last one to hold something, whose end posts or waits for those who do.
    const auto postAtEnd = [&](void*) { MainThread().Post([&] { done += L"d"; }); };
    MainThread().Post([held = std::shared_ptr<void>(nullptr, postAtEnd)] {});
    here.Run();
    here.Run();
    EXPECT_EQ(done, L"abcd");
}

TEST(RareText, ReadsLikeAnyOther) {
    TRareText text;
    EXPECT_TRUE(text.empty());
    text += L"a";
    const TRareText copy = text;
    text = L"";
    EXPECT_EQ(text, L"");
    EXPECT_EQ(L"<" + copy + L">", L"<a>");
    text = copy;
    text += copy;
    EXPECT_EQ(text, L"aa");
    text = {};
    EXPECT_TRUE(text.empty());
    EXPECT_EQ(sizeof(text), sizeof(void*));
}

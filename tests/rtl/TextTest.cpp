#include "rtl/Format.h"
#include "rtl/Services.h"
#include "rtl/Strings.h"
#include "rtl/TextFile.h"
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
    for (auto fromOutside : {L"%s", L"%d %d", L"%n", L"%", L"%5", L"%9:d", L"%*d", L"%q"})
        EXPECT_THROW(Format(fromOutside, 1), EError) << Utf8(fromOutside);
}

TEST(StringList, ReadsLinesAndNames) {
    EXPECT_EQ(SplitLines(L"a\r\n\nb\rc\n"), (TLines{L"a", L"", L"b", L"c"}));
    TStringList list = SplitLines(L"Name=x=y\r\nother\r\n");
    EXPECT_EQ(list.Value(L"NAME"), L"x=y");
    EXPECT_EQ(list.IndexOf(L"OTHER"), 1);
    list.CaseSensitive = true;
    EXPECT_EQ(list.IndexOf(L"OTHER"), -1);
    list.SetValue(L"Size", L"3");
    list.SetValue(L"Name", L"");
    EXPECT_EQ(JoinLines(list), L"other\r\nSize=3\r\n");
}

TEST(StringList, IsWrittenAsCommaText) {
    const struct {
        const wchar_t* Text;
        TLines Lines;
        const wchar_t* Written;
    } cases[] = {
        {L"", {}, L""},
        {L"a, b c", {L"a", L"b", L"c"}, L"a,b,c"},
        {L"\"a b\",\"say \"\"x\"\"\",\"\"", {L"a b", L"say \"x\"", L""}, L"\"a b\",\"say \"\"x\"\"\",\"\""},
        {L"a,,b,", {L"a", L"", L"b", L""}, L"a,\"\",b,\"\""},
    };
    for (auto& c : cases) {
        TStringList list;
        list.SetCommaText(c.Text);
        EXPECT_EQ(list, c.Lines);
        EXPECT_EQ(list.CommaText(), c.Written);
    }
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
}

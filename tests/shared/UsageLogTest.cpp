/*
 * Counts how often commands are used, by language, and keeps the counts in a text file. The date
 * since when they count is not in the text but is the creation time of the file, so the fixture
 * replaces both file times and clock. Entries have to be registered before a file is loaded, as
 * counts of unknown names are dropped.
 */
#include "shared/settings/UsageLog.h"
#include "rtl/text/TextFile.h"
#include <gtest/gtest.h>

struct UsageLog : testing::Test {
    // File systems differ in what creation times they keep.
    struct : TFileTimes {
        TTime Creation{};
        std::optional<TTime> Created(const TPath&) override { return Creation; }
        bool SetCreated(const TPath&, TTime time) override {
            Creation = time;
            return true;
        }
    } Times;
    struct : TClock {
        TTime Time{std::chrono::hours(1000)};
        TTime Now() override { return Time; }
    } Clock;
    TPath File = std::filesystem::temp_directory_path() / "LWQVSHost.dll.usage";
    // A file left by an earlier run would bring its counts into this one.
    UsageLog() { RemoveFile(File); }
    void TearDown() override { RemoveFile(File); }
};

TEST_F(UsageLog, CountsByLanguageFromOneRunToTheNext) {
    TUsageLogger log(File);
    log.RegisterEntry(L"Edit", L"CutAction", L"Cut");
    // The name is known already in another case, so this one is ignored and the caption stays Cut.
    log.RegisterEntry(L"View", L"cutaction", L"Other");
    log.RegisterEntry(L"Edit", L"Related Classes");
    EXPECT_EQ(log.Entries().size(), 2u);
    EXPECT_EQ(log.Entries()[0].Caption, L"Cut");
    EXPECT_EQ(log.Entries()[1].Caption, L"Related Classes");
    EXPECT_TRUE(log.LogUsage(L"CUTACTION", lanCSharp));
    EXPECT_FALSE(log.LogUsage(L"Unknown", lanPascal));
    log.SaveToFile();
    // One column for each language, with C# in the third.
    EXPECT_EQ(TTextFile::Load(File).Text, L"CutAction=0;0;1\r\nRelated Classes=0;0;0\r\n");

    auto since = Clock.Time;
    Clock.Time += std::chrono::hours(5);
    TUsageLogger next(File);
    next.RegisterEntry(L"Edit", L"CutAction", L"Cut");
    EXPECT_EQ(next.StartDate(), Clock.Time);
    next.LoadFromFile();
    EXPECT_EQ(next.StartDate(), since);
    EXPECT_EQ(next.Entries()[0].Total(), 1);
    next.SaveToFile();
    // Saving writes the file anew, so the old start date has to be set on it again.
    EXPECT_EQ(Times.Creation, since);
    next.RestartCounting();
    EXPECT_EQ(next.Entries()[0].Total(), 0);
    EXPECT_EQ(Times.Creation, Clock.Time);
}

TEST_F(UsageLog, ReadsWhatItCan) {
    TTextFile{L"A=5\r\nB=1;;2;9\r\na=x;3\r\nnothing\r\nGone=7\r\n", teAnsi, false}.Save(File);
    TUsageLogger log(File);
    log.RegisterEntry(L"", L"A");
    log.RegisterEntry(L"", L"B");
    log.LoadFromFile();
    // The two lines for A are combined, with x read as 0. For B, the empty field gives 0 and the
    // fourth is ignored.
    EXPECT_EQ(log.GetReportText(), L"A=5;3;0\r\nB=1;0;2\r\n");
}

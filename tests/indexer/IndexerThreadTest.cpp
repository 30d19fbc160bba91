#include "indexer/index/IndexerThread.h"
#include "indexer/SourceFolder.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include <gtest/gtest.h>

TEST(ScanFilter, KnowsFilesAndFolders) {
    TSourceIndexerScanOptions options;
    options.FileType = L"*.pas; cs,*.designer.vb;*.*;*";
    options.SearchPath = L" C:\\My Sources ;;d:/lib";
    options.ExcludedPath = L"obj;lib/old\\;\\sour;C:\\My Sources\\Copy\\;\\";
    const TScanFilter filter(options);
    EXPECT_EQ(filter.Extensions, (TLines{L".pas", L".cs", L".designer.vb"}));
    EXPECT_EQ(filter.Roots, (TLines{L"C:\\My Sources", L"d:\\lib"}));
    EXPECT_TRUE(filter.IsIndexed(L"C:\\x\\A.PAS") && !filter.IsIndexed(L"C:\\x\\A.vb"));

    auto isExcluded = [&](auto folder) { return filter.IsExcluded(folder, L"C:\\My Sources"); };
    for (auto folder : {L"C:\\My Sources\\BusinessObjects", L"C:\\My Sources\\a\\lib\\OLD", L"c:\\my sources\\copy",
                        L"C:\\My Sources\\Source"})
        EXPECT_TRUE(isExcluded(folder)) << Utf8(folder);
    for (auto folder : {L"C:\\My Sources\\old", L"C:\\My Sources\\a\\Copy", L"C:\\My Sources\\Resources"})
        EXPECT_FALSE(isExcluded(folder)) << Utf8(folder);
}

// A folder with sources, and a host that serves its main thread.
class IndexerThread : public testing::Test, protected TSourceFolder {
protected:
    TMainThread Queue;
    struct : TModuleTexts {
        std::wstring Open, Text;   // this file
        bool IsOpenInHost(const std::wstring& name) override { return name.ends_with(Open); }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return Text; }
    } Host;
    TSourceIndexerScanOptions Options;
    std::optional<TScanResult> Result;
    int Reported = 0;

    IndexerThread() {
        Host.Open = L"none";
        Options.SearchPath = Folder.wstring();
        Options.FileType = L"*.cs";
    }
    TScanListener Listener() {
        return {.OnProgress = [this](int, int, auto&) { Reported++; },
                .OnDone = [this](TScanResult result) { Result = std::move(result); }};
    }
    void Finish() {
        ASSERT_TRUE(Serve(Queue, [this] { return Result.has_value(); }));
    }
    TLines FilesWith(const std::wstring& word) {
        TLines names;
        for (auto file : Result->Index->Search(word, iimExact))
            names.push_back(TPath(Result->Index->Files[file]).filename().wstring());
        for (auto& name : names)
            name.erase(0, name.rfind('\\') + 1);
        return names;
    }
};

TEST_F(IndexerThread, ReadsEachFileOnceAndTheHostsTextBeforeTheDisks) {
    Write("a/One.cs", "one saved");
    Write("a/Two.cs", "two saved");
    Write("obj/Three.cs", "three saved");
    Write("a/Four.txt", "four saved");
    Write("Bad.cs", std::string("\xFE\xFF\0x", 4));
    Host.Open = L"Two.cs";
    Host.Text = L"two typed";
    Options.SearchPath += L";" + (Folder / "a").wstring() + L";" + (Folder / "missing").wstring();
    Options.ExcludedPath = L"obj";
    TSourceIndexerThread scan(Options, Listener());
    Finish();
    EXPECT_TRUE(Result->Complete);
    EXPECT_EQ(Result->Index->Files.size(), 3u);
    EXPECT_EQ(FilesWith(L"saved"), TLines{L"One.cs"});
    EXPECT_EQ(FilesWith(L"typed"), TLines{L"Two.cs"});
    EXPECT_EQ(Reported, 1);
    ASSERT_EQ(Result->Index->Errors.size(), 2u);
    EXPECT_NE(Result->Index->Errors[0].find(L"missing - Folder not found"), std::wstring::npos);
    EXPECT_NE(Result->Index->Errors[1].find(L"Bad.cs - Unsupported text encoding"), std::wstring::npos);
}

// Nobody answers the thread: it waits for the main thread, which waits for it.
TEST_F(IndexerThread, EndsAtOnceWhenAsked) {
    std::string large;
    while (large.size() < 10'000'000)
        large += "some words and more of them\n";
    Write("Large.cs", large);
    Write("Small.cs", "small");
    {
        TSourceIndexerThread scan(Options, Listener());
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    Queue.Run();
    EXPECT_FALSE(Result);

    RemoveFile(Folder / "Large.cs");
    TSourceIndexerThread scan(Options, Listener());
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    scan.Cancel();
    Finish();
    EXPECT_FALSE(Result->Complete);
}

// A host of 32 bits has little memory left after some hours. What fails there must not end it.
// Not for Windows: there the standard library leaves a folder open when it finds no memory, and nobody could remove it.
#include "indexer/index/IndexerThread.h"
#include "indexer/SourceFolder.h"
#include <cstdlib>
#include <gtest/gtest.h>

// Allocations of other threads than the main one, until some fail.
static std::atomic<int> LeftToAllocate = -1, LeftToFail = 0;
static const std::thread::id MainThreadId = std::this_thread::get_id();

static bool Fails() {
    if (LeftToAllocate < 0 || std::this_thread::get_id() == MainThreadId) return false;
    if (LeftToAllocate > 0) {
        LeftToAllocate--;
        return false;
    }
    return LeftToFail > 0 && LeftToFail-- > 0;
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    return Fails() ? nullptr : std::malloc(std::max<size_t>(size, 1));
}
void* operator new(size_t size) {
    if (void* block = operator new(size, std::nothrow)) return block;
    throw std::bad_alloc();
}
void operator delete(void* block) noexcept { std::free(block); }
void operator delete(void* block, size_t) noexcept { std::free(block); }

TEST(LowMemory, EndsAScanButNotTheHost) {
    const TSourceFolder source;
    source.Write("One.cs", "class One { }");
    TSourceIndexerScanOptions options;
    options.SearchPath = source.Folder.wstring() + L";missing";
    options.FileType = L"*.cs";
    TMainThread queue;
    bool hasFailed = true;
    for (int allocation = 0; hasFailed; allocation++) {
        std::optional<TScanResult> result;
        LeftToAllocate = allocation;
        LeftToFail = 2;   // what is done about the first one may fail as well
        const TSourceIndexerThread scan(options, {.OnProgress = [](int, int, auto&) {},
                                                  .OnDone = [&](TScanResult told) { result = std::move(told); }});
        ASSERT_TRUE(Serve(queue, [&] { return result.has_value(); })) << allocation;
        hasFailed = LeftToFail < 2;
        LeftToAllocate = -1;
        const auto found = result->Index->Search(L"One", iimExact);
        EXPECT_EQ(found.size(), result->Index->Files.size() && result->Index->WordCount() ? 1u : 0u) << allocation;
        EXPECT_TRUE(!result->Complete || found.size() == 1) << allocation;
        EXPECT_TRUE(hasFailed || result->Complete);
    }
}

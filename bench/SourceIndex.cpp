// How long the indexer needs for the files below the folder that the environment variable INDEXER_SOURCES names.
#include "indexer/WordIndexBuilder.h"
#include "shared/files/DirectoryScanner.h"
#include "Sources.h"

static const TLines& FilesToIndex() {
    static const TLines files = [] {
        TLines found;
        TDirectoryScanner scanner;
        scanner.OnFile = [&](const std::wstring& path) { return found.push_back(path), true; };
        if (const char* folder = getenv("INDEXER_SOURCES")) scanner.Scan(Wide(folder));
        return found;
    }();
    return files;
}

// The peer: a search for one word that reads the same files.
static double GitGrepSeconds() {
    const std::string command = std::string("git grep --no-index --threads=1 -c -w string -- ") +
                                getenv("INDEXER_SOURCES") + " >/dev/null";
    double best = 1e9;
    for (int run = 0; run < 5; run++) {
        const double start = CpuSeconds(RUSAGE_CHILDREN);
        if (system(command.c_str())) return 0;
        best = std::min(best, CpuSeconds(RUSAGE_CHILDREN) - start);
    }
    return best;
}

static TWordIndex Build() {
    TWordIndexBuilder builder;
    for (size_t file = 0; file < FilesToIndex().size(); file++) {
        try {
            builder.ReadFile(file, TTextFile::Load(FilesToIndex()[file]).Text, lanUndefined);
        } catch (const EError&) {}
    }
    auto index = builder.Finish(false);
    index.Files = FilesToIndex();
    return index;
}

static void BuildIndex(benchmark::State& state) {
    if (FilesToIndex().empty()) return state.SkipWithError("no sources");
    double best = 1e9;
    for (auto _ : state) {
        const double start = CpuSeconds(RUSAGE_SELF);
        benchmark::DoNotOptimize(Build());
        best = std::min(best, CpuSeconds(RUSAGE_SELF) - start);
    }
    state.counters["files"] = double(FilesToIndex().size());
    state.counters["git_greps"] = best / GitGrepSeconds();
}
BENCHMARK(BuildIndex)->Unit(benchmark::kMillisecond);

static void Search(benchmark::State& state) {
    static const TWordIndex index = Build();
    if (!index.WordCount()) return state.SkipWithError("no sources");
    for (auto _ : state)
        benchmark::DoNotOptimize(index.Search(L"str", TIdentifierMatchMode(state.range())));
}
BENCHMARK(Search)->DenseRange(iimExact, iimEndsWith)->Unit(benchmark::kMillisecond);

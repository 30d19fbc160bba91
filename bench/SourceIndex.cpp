// How long the indexer needs for the files below the folder that the environment variable INDEXER_SOURCES names.
#include "indexer/index/WordIndexBuilder.h"
#include "shared/files/DirectoryScanner.h"
#include "Sources.h"
#include <malloc.h>
#include <sys/wait.h>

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
    const std::string command = std::string("git -C ") + getenv("INDEXER_SOURCES") +
                                " grep --no-index --threads=1 -c -w string >/dev/null";
    double best = 1e9;
    for (int run = 0; run < 5; run++) {
        const double start = CpuSeconds(RUSAGE_CHILDREN);
        if (system(command.c_str())) return 0;
        best = std::min(best, CpuSeconds(RUSAGE_CHILDREN) - start);
    }
    return best;
}

// Memory is kept from one run to the next: in virtual machines new pages are so dear that they hide all else.
static void KeepMemory() {
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, INT_MAX);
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

// As the user has it: each page of the memory is a new one.
static double FirstBuildSeconds() {
    double best = 1e9;
    for (int run = 0; run < 5; run++) {
        const double start = CpuSeconds(RUSAGE_CHILDREN);
        if (const pid_t child = fork()) {
            waitpid(child, nullptr, 0);
        } else {
            Build();
            _exit(0);
        }
        best = std::min(best, CpuSeconds(RUSAGE_CHILDREN) - start);
    }
    return best;
}

// In the host, whose letters have two bytes.
static size_t SizeOf(const TWordIndex& index) {
    size_t letters = 0, numbers = 0;
    for (int word = 0; word < index.WordCount(); word++) {
        letters += index.Word(word).size() + 1;
        numbers += 3 + index.FilesOf(word).size();
    }
    for (auto& file : index.Files)
        letters += file.size() + 12;
    return 2 * letters + 4 * numbers;
}

static void BuildIndex(benchmark::State& state) {
    if (FilesToIndex().empty()) return state.SkipWithError("no sources");
    const double first = FirstBuildSeconds();
    KeepMemory();
    double best = 1e9;
    for (auto _ : state) {
        const double start = CpuSeconds(RUSAGE_SELF);
        benchmark::DoNotOptimize(Build());
        best = std::min(best, CpuSeconds(RUSAGE_SELF) - start);
    }
    const TWordIndex index = Build();
    size_t bytes = 0;
    for (auto& file : index.Files)
        bytes += size_t(TimesOf(file)->Size);
    state.counters["files"] = double(index.Files.size());
    state.counters["words"] = index.WordCount();
    state.counters["size_in_sources"] = double(SizeOf(index)) / double(bytes);
    const double gitGrep = GitGrepSeconds();
    state.counters["git_greps"] = best / gitGrep;
    state.counters["git_greps_at_first"] = first / gitGrep;
}
BENCHMARK(BuildIndex)->Unit(benchmark::kMillisecond)->Iterations(5);

static void Search(benchmark::State& state) {
    static const TWordIndex index = Build();
    if (!index.WordCount()) return state.SkipWithError("no sources");
    for (auto _ : state)
        benchmark::DoNotOptimize(index.Search(L"str", TIdentifierMatchMode(state.range())));
}
BENCHMARK(Search)->DenseRange(iimExact, iimEndsWith)->Unit(benchmark::kMillisecond);

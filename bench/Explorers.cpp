/*
 * Measures the parsers for C# and Pascal on real sources. The first two benchmarks hand their work
 * to Measure, which compares it with ctags; they differ only in whether loading the files is part
 * of it. The other two run their own loops, one over a single long text and one over all texts
 * with and without live metrics.
 */
#include "explorer/hints/MetricsHandler.h"
#include "Sources.h"

// From files to finished models.
static void Explore(benchmark::State& state, TSourceLanguageKind language) {
    SetCSharpLanguageMode(clmCSharp5);
    Measure(state, language, [=](const TSources& sources) {
        for (auto& file : sources.Files)
            NewExplorer(language)->Explore(TTextFile::Load(file).Text);
    });
}
BENCHMARK_CAPTURE(Explore, CSharp, lanCSharp)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Explore, Pascal, lanPascal)->Unit(benchmark::kMillisecond);

static void ExploreLoaded(benchmark::State& state, TSourceLanguageKind language) {
    Measure(state, language, [=](const TSources& sources) {
        for (auto& text : sources.Texts)
            NewExplorer(language)->Explore(text);
    });
}
BENCHMARK_CAPTURE(ExploreLoaded, CSharp, lanCSharp)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ExploreLoaded, Pascal, lanPascal)->Unit(benchmark::kMillisecond);

// One module of 20,000 lines.
static void ExploreLongModule(benchmark::State& state, TSourceLanguageKind language) {
    std::wstring text;
    auto& texts = Sources(language).Texts;
    // Whole files are joined until there are 20,000 line ends, so the last one may go beyond that,
    // and with few sources the text stays shorter. The repeated counting happens before the timed
    // loop.
    for (size_t i = 0; i < texts.size() && std::count(text.begin(), text.end(), '\n') < 20'000; i++)
        text += texts[i];
    for (auto _ : state)
        NewExplorer(language)->Explore(text);
}
BENCHMARK_CAPTURE(ExploreLongModule, CSharp, lanCSharp)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ExploreLongModule, Pascal, lanPascal)->Unit(benchmark::kMillisecond);

// How many times as long it takes with the explorer's hints.
static void ExploreWithMetrics(benchmark::State& state, TSourceLanguageKind language) {
    const auto seconds = [&] {
        // Processor time is taken, so that other programs on the machine don't distort the ratio.
        const double start = CpuSeconds(RUSAGE_SELF);
        for (auto& text : Sources(language).Texts)
            NewExplorer(language)->Explore(text);
        return CpuSeconds(RUSAGE_SELF) - start;
    };
    double without = 1e9, with = 1e9;
    for (auto _ : state) {
        without = std::min(without, seconds());
        // The order matters: the object must not exist during the first measurement, and it lives
        // until the end of the iteration, so the second one runs with it. A ratio of 1.2 means
        // that the metrics add a fifth.
        TLiveMetrics metrics;
        with = std::min(with, seconds());
    }
    state.counters["ratio"] = with / without;
}
BENCHMARK_CAPTURE(ExploreWithMetrics, CSharp, lanCSharp)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ExploreWithMetrics, Pascal, lanPascal)->Unit(benchmark::kMillisecond);

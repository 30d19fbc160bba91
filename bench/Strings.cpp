/*
 * Measures string lists, word scanning, text search, decoding and ini files on generated settings.
 * Most benchmarks build their input before the loop, so that only the operation itself is timed,
 * and run with two sizes, the second ten times the first.
 */
#include "rtl/text/Strings.h"
#include "rtl/settings/IniFile.h"
#include "shared/text/WordScanner.h"
#include <benchmark/benchmark.h>

// Lines such as settings hold: Name17=some words, and 4711
static std::wstring Settings(int64_t lines) {
    std::wstring text;
    for (int64_t i = 0; i < lines; i++)
        text += L"Name" + std::to_wstring(i * 7919 % lines) + L"=some words, and " + std::to_wstring(i) + L"\r\n";
    return text;
}

// Each runs over lists of two sizes: what grows by more than ten times takes a step that it shouldn't.
#define LIST_BENCHMARK(name) BENCHMARK(name)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond)

static void LoadAndWriteBack(benchmark::State& state) {
    auto text = Settings(state.range());
    for (auto _ : state) {
        TStringList list;
        list.SetText(text);
        benchmark::DoNotOptimize(list.Text());
    }
}
LIST_BENCHMARK(LoadAndWriteBack);

static void LoadSorted(benchmark::State& state) {
    auto text = Settings(state.range());
    for (auto _ : state) {
        TStringList list;
        // Set before the text, so that loading has to bring the unsorted lines into order.
        list.SetSorted(true);
        list.SetText(text);
        benchmark::DoNotOptimize(list.Count());
    }
}
LIST_BENCHMARK(LoadSorted);

static void FindOneName(benchmark::State& state) {
    TStringList list(SplitLines(Settings(state.range())));
    // No line has this name, so the search can't end early.
    for (auto _ : state)
        benchmark::DoNotOptimize(list.Value(L"None"));
}
LIST_BENCHMARK(FindOneName);

static void SplitWords(benchmark::State& state) {
    auto text = Settings(state.range());
    TWordScanner scanner;
    for (auto _ : state)
        benchmark::DoNotOptimize(scanner.Scan(text));
}
LIST_BENCHMARK(SplitWords);

static void SearchWithoutCase(benchmark::State& state) {
    auto text = Settings(state.range());
    for (auto _ : state)
        benchmark::DoNotOptimize(FindText(L"AND 4712x", text));
}
LIST_BENCHMARK(SearchWithoutCase);

static void DecodeAndEncodeFile(benchmark::State& state) {
    // The one letter outside ASCII stands at the very end, so the bytes can't be taken for plain
    // ASCII before all are seen.
    std::string bytes = Utf8(Settings(state.range()) + L"\xE9");
    for (auto _ : state)
        benchmark::DoNotOptimize(TTextFile::Decode(bytes).Encode());
}
LIST_BENCHMARK(DecodeAndEncodeFile);

static void WriteIniValues(benchmark::State& state) {
    TUtf8IniFile ini("none");
    // Each section holds 100 names: 250 becomes Name50 in S2.
    for (int64_t i = 0; i < state.range(); i++)
        ini.WriteString(L"S" + std::to_wstring(i / 100), L"Name" + std::to_wstring(i % 100), L"x");
    for (auto _ : state)
        ini.WriteString(L"S" + std::to_wstring(state.range() / 200), L"Name50", L"y");
}
BENCHMARK(WriteIniValues)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMicrosecond);

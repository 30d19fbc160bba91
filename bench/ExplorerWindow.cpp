/*
 * Measures how the explorer window follows a front module of generated C#. Both benchmarks create
 * the module, cache, trackers and form, attach a file and run the main thread's queue once, so
 * that the window is filled before the first iteration. Then one compares showing and searching
 * with a plain parse, and the other times a refresh while members are selected.
 */
#include "explorer/ExplorerForm.h"
#include "rtl/text/Format.h"
#include "session/EntityTracker.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <benchmark/benchmark.h>

// A class of 1,000 members on 10,000 lines is in front. The counters tell how many times as long as its parse it takes the
// explorer to show the new model, and to follow one key in the search.
namespace {
struct TLongModule : TModuleTexts {
    std::wstring Text = L"class Orders {\n";
    explicit TLongModule(int members = 1000) {
        // Each member takes ten lines, the blank one included, so 1,000 members make 10,000 lines
        // plus the two of the class.
        for (int i = 0; i < members; i++)
            Text += Format(L"  /// <summary>Ships it.</summary>\n  public void Ship%d(int a, string b)\n  {\n"
                           L"    if (a > 0)\n    {\n      Send(a);\n    }\n    Log(b);\n  }\n\n",
                           i);
        Text += L"}\n";
    }
    bool IsOpenInHost(const std::wstring&) override { return true; }
    std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return Text; }
};
}

// Takes wall time, unlike the benchmarks that count processor time.
static double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

static void FollowParse(benchmark::State& state) {
    TLongModule module;
    TModuleCache cache;
    TTopModuleTracker tracker;
    TCurrentEntityTracker entities;
    TLWExplorerForm form;
    form.Bounds = {0, 0, 300, 800};
    FrontModule().AttachToFile(L"Orders.cs");
    FrontModule().EnsureModuleCurrent();
    MainThread().Run();
    form.FocusMemberSearch(false);
    // A cast to a reference throws if another kind of control has the focus, so the benchmark
    // stops instead of timing the wrong control.
    auto& search = dynamic_cast<TEdit&>(*form.Focused);

    // The least time of all iterations counts, as it is the one least disturbed by other work. The
    // start value is larger than any real time.
    double parsing = 1e9, showing = 1e9, searching = 1e9;
    for (auto _ : state) {
        // This parse is only the yardstick: its model is dropped, and the window gets its own
        // through the refresh below.
        parsing = std::min(parsing, Seconds([&] { NewExplorer(lanCSharp)->Explore(module.Text); }));
        // The request itself isn't timed, only the queue that runs after it.
        FrontModule().RefreshModule();
        showing = std::min(showing, Seconds([] { MainThread().Run(); }));
        // What is sent depends on what the search holds: "9" if it is empty, otherwise an empty
        // string.
        searching = std::min(searching, Seconds([&] { search.Type(search.Text->empty() ? L"9" : L""); }));
    }
    state.counters["show"] = showing / parsing;
    state.counters["search"] = searching / parsing;
}
BENCHMARK(FollowParse)->Unit(benchmark::kMillisecond);

// All members are selected when the text has changed, and stay so.
static void KeepSelection(benchmark::State& state) {
    TLongModule module{int(state.range(0))};
    TModuleCache cache;
    TTopModuleTracker tracker;
    TCurrentEntityTracker entities;
    TLWExplorerForm form;
    FrontModule().AttachToFile(L"Orders.cs");
    FrontModule().EnsureModuleCurrent();
    MainThread().Run();
    for (auto* control : form.All())
        if (auto* members = dynamic_cast<TMembersList*>(control)) members->SelectAll();
    for (auto _ : state) {
        // The refresh is requested while the clock stands still, so only the work of the queue is
        // counted.
        state.PauseTiming();
        FrontModule().RefreshModule();
        state.ResumeTiming();
        MainThread().Run();
    }
}
BENCHMARK(KeepSelection)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);

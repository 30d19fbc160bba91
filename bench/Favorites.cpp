/*
 * Measures how long a store needs to mark the favourites in a freshly parsed module. A first parse
 * gets its marks by hand and is handed to the store; each iteration then parses again and lets the
 * store mark the new model.
 */
#include "session/favorites/Favorites.h"
#include "rtl/text/Format.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <benchmark/benchmark.h>

// After each parse of a module of 10,000 lines its favourites are marked again. The counter tells how many times as long
// the parse takes.
static void MarkFavorites(benchmark::State& state) {
    std::wstring text = L"class Orders {\n";
    for (int i = 0; i < 1000; i++)
        text += Format(
            L"  /// <summary>Ships it.</summary>\n  public void Ship%d(int a, string b)\n  {\n    if (a > 0)\n"
            L"    {\n      Send(a);\n    }\n    Log(b);\n  }\n\n",
            i);
    auto parse = [&] {
        auto explorer = NewExplorer(lanCSharp);
        explorer->Explore(text + L"}\n");
        // The explorer ends with this function, so the model has to be moved out of it.
        return std::move(explorer->ModuleItem);
    };
    auto seconds = [](auto work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    auto module = parse();
    TLWQFavoritesStore store;
    // The reference points into the first model, which the loop below replaces, so it is valid
    // only until then.
    auto& methods = module->AllItems().front()->Children;
    // With 10 of 1,000 methods the step is 100, and 0, 100 up to 900 are marked. The argument must
    // not exceed the number of methods, or the step would be 0 and the loop endless.
    for (size_t i = 0; i < methods.size(); i += methods.size() / size_t(state.range(0)))
        methods[i]->IsFavorite = true;
    store.UpdateModule(L"Orders.cs", *module, true);

    double parsing = 1e9, marking = 1e9;
    for (auto _ : state) {
        parsing = std::min(parsing, seconds([&] { module = parse(); }));
        marking = std::min(marking, seconds([&] { store.ApplyToModule(L"Orders.cs", *module, true); }));
    }
    state.counters["parse"] = parsing / marking;
}
BENCHMARK(MarkFavorites)->Arg(10)->Arg(100)->Unit(benchmark::kMillisecond);

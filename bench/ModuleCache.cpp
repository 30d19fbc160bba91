/*
 * Measures a module cache that is filled from many generated files. The constructor of the host
 * writes the files, lets the cache's thread work through them and notes times and memory on the
 * way; the benchmarks then time look-ups, the change of one module and the storing of type names.
 * Results reach the cache only when this thread pumps them, as a host does when it is idle.
 */
#include "rtl/system/Files.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"
#include <benchmark/benchmark.h>
#include <fstream>
#include <malloc.h>
#include <unistd.h>

// A cache with many modules. The host is idle as soon as it can be.
class TManyModules {
public:
    explicit TManyModules(int64_t count) {
        MakeFolders(Folder);
        for (int64_t i = 0; i < count; i++)
            Files.push_back(Write(i));
        // Taken after the files and their paths exist, so that the difference at the end holds
        // what the cache and its models need, not the list of files.
        size_t before = mallinfo2().uordblks;
        auto start = std::chrono::steady_clock::now();
        Cache.StartThread();
        for (auto& file : Files)
            Cache.FindOrAdd(file);
        // The last file added would be the last in turn. Moving it to the front shows how soon the
        // module that a user looks at is ready while all others wait.
        Cache.MoveToFront(*Cache.FindOrAdd(Files.back()));
        Added = Since(start);
        PumpUntilCurrent(*Cache.FindByFileName(Files.back()));
        // All three times count from the same start, so each includes the ones before it.
        FrontIsCurrent = Since(start);
        for (auto& file : Files)
            PumpUntilCurrent(*Cache.FindByFileName(file));
        AllAreCurrent = Since(start);
        Memory = double(mallinfo2().uordblks - before);
    }
    ~TManyModules() { std::filesystem::remove_all(Folder); }

    // Runs the queue and takes over finished results until the module is current. One such turn is
    // the time for which a host would stand still, and the longest is kept; the yield to the
    // worker isn't counted. Without the worker thread this would not end.
    void PumpUntilCurrent(const TModuleInfo& module) {
        while (!module.IsCurrent()) {
            auto start = std::chrono::steady_clock::now();
            Queue.Run();
            Cache.ApplyPendingResults();
            LongestPause = std::max(LongestPause, Since(start));
            std::this_thread::yield();
        }
    }

    // Declared before the cache, so it exists when the cache is made and is still there when the
    // cache goes.
    TMainThread Queue;
    TModuleCache Cache;
    TModCacheCodeItemModel Model;
    std::vector<std::wstring> Files;
    double Added, FrontIsCurrent, AllAreCurrent, LongestPause = 0, Memory;   // seconds, bytes

private:
    static double Since(std::chrono::steady_clock::time_point start) {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }

    // Names tell where a type comes from: Type42_3 is the type with index 3 in module 42. The base
    // repeats after 100 modules, so modules 42, 142 and 242 all descend from Base42.
    std::wstring Write(int64_t i) const {   // 200 lines, five types
        std::string text = "using System;\nnamespace Company.Product {\n", number = std::to_string(i);
        for (int type = 0; type < 5; type++) {
            text += "  public class Type" + number + "_" + std::to_string(type) + " : Base" + std::to_string(i % 100) +
                    " {\n";
            for (int member = 0; member < 12; member++)
                text += "    /// <summary>What it is for.</summary>\n    private int field" + std::to_string(member) +
                        ";\n    public void Method" + std::to_string(member) +
                        "(string name) { if (name != null) Run(name); }\n";
            text += "  }\n";
        }
        auto path = Folder / ("Module" + number + ".cs");
        std::ofstream(path) << text << "}\n";   // SaveBytes would wait for the disk
        return path.wstring();
    }

    // The process id keeps two runs at the same time from sharing a folder, which the destructor
    // of either would delete.
    const TPath Folder = std::filesystem::temp_directory_path() / ("ModuleCacheBench" + std::to_string(getpid()));
};

// From unknown files to models of all of them; then what one look-up costs, and one changed module.
static void LookUpByName(benchmark::State& state) {
    // The type looked for lies in module 42, so the count must be at least 43. It must be found
    // exactly once.
    TManyModules modules(state.range(0));
    for (auto _ : state)
        if (modules.Model.FindTypes(lanCSharp, L"Type42_3", ckClass, tsByName).size() != 1)
            state.SkipWithError("not found");
    // These figures come from filling the cache in the constructor, not from the loop above.
    state.counters["AddedMs"] = modules.Added * 1e3;
    state.counters["FrontMs"] = modules.FrontIsCurrent * 1e3;
    state.counters["AllMs"] = modules.AllAreCurrent * 1e3;
    state.counters["PauseMs"] = modules.LongestPause * 1e3;
    state.counters["KBEach"] = modules.Memory / 1024 / double(state.range(0));
}
BENCHMARK(LookUpByName)->Arg(50)->Arg(500)->Arg(5000)->Unit(benchmark::kMicrosecond);

static void LookUpDescendants(benchmark::State& state) {
    TManyModules modules(state.range(0));
    // The result grows with the cache: 50 modules have one with this base and thus 5 types, 500
    // have 25, and 5,000 have 250.
    for (auto _ : state)
        benchmark::DoNotOptimize(modules.Model.FindTypes(lanCSharp, L"Base42", ckClass, tsByAncestor));
}
BENCHMARK(LookUpDescendants)->Arg(50)->Arg(500)->Arg(5000)->Unit(benchmark::kMicrosecond);

static void ChangeOneModule(benchmark::State& state) {
    TManyModules modules(state.range(0));
    modules.Cache.ModifiedSyncDelay = 0;
    for (auto _ : state) {
        auto module = modules.Cache.FindOrAdd(modules.Files[0]);
        // The file stays as it is: the mark alone makes the cache treat the module as changed. It
        // is the same module each time, so only the size of the cache differs between the runs.
        modules.Cache.MarkModuleModified(*module);
        modules.Cache.MoveToFront(*module);
        modules.Cache.EnsureModuleCurrent(*module);
        modules.Queue.Run();
    }
}
BENCHMARK(ChangeOneModule)->Arg(50)->Arg(500)->Arg(5000)->Unit(benchmark::kMicrosecond);

// At the end of a run: the more types a module has, the longer, but not much more than that.
static void RememberTypes(benchmark::State& state) {
    TModuleItem module;
    module.SetLanguage(&CSharp());
    // Both numbers are primes, so below 100,003 no name comes twice, and the names arrive
    // unsorted: Type0, Type7919, Type15838, and for 13 Type2944.
    for (int64_t i = 0; i < state.range(0); i++)
        module.Add<TClassItem>().Name = L"Type" + std::to_wstring(i * 7919 % 100'003);
    // Kept over all iterations, so from the second one on the module is already known.
    TKnownModulesCache known;
    for (auto _ : state)
        known.UpdateModule(L"Types.cs", module);
}
BENCHMARK(RememberTypes)->Arg(200)->Arg(2000)->Arg(20'000)->Unit(benchmark::kMillisecond);

/*
 * Measures the check for unsorted members and the sorting itself on generated sources whose order
 * is the reverse of the sorted one. The checks parse once and then only collect hints, since they
 * leave the model as it is; sorting changes the text and has to open it again for each iteration.
 * The sizes are handed to the library for its growth estimate.
 */
#include "explorer/hints/SortingHints.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "sourcemodel/services/SortingOpts.h"
#include "support/ParsedModule.h"
#include <benchmark/benchmark.h>

// The hint "is not sorted" is asked for after each pause in typing: its time must grow with the module, not with its square.

// static readonly Emoji Smile = new Emoji("..."): each value runs code, which may use any other.
static std::wstring ClassOfValues(int count) {
    std::wstring text = L"class Emoji\r\n{\r\n  Emoji(string text) { }\r\n\r\n";
    // Counts down, so that the values stand in reverse: for 3 come E3, E2 and E1.
    for (int i = count; i > 0; i--)
        text += L"  static readonly Emoji E" + std::to_wstring(i) + L" = new Emoji(\"" + std::to_wstring(i) +
                L"\");\r\n";
    return text + L"}\r\n";
}

static std::wstring UnitOfClasses(int count) {
    std::wstring classes, bodies;
    for (int i = 0; i < count; i++) {
        const auto name = L"T" + std::to_wstring(i);
        classes += L"  " + name + L" = class\r\n";
        // Each class gets ten methods from J down to A, so 256 classes have 2,560, with the bodies
        // in the same order as the declarations.
        for (wchar_t method = 'J'; method >= 'A'; method--) {
            classes += std::wstring(L"    procedure ") + method + L";\r\n";
            bodies += L"procedure " + name + L"." + method + L";\r\nbegin\r\nend;\r\n\r\n";
        }
        classes += L"  end;\r\n\r\n";
    }
    return L"unit U;\r\n\r\ninterface\r\n\r\ntype\r\n" + classes + L"implementation\r\n\r\n" + bodies + L"end.\r\n";
}

static void FindUnsorted(benchmark::State& state, TSourceLanguageKind language, const std::wstring& text) {
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    TDesignerInterface designer;
    for (auto _ : state) {
        // A new list for each iteration, or the hints of all iterations would pile up.
        TMessagesItem hints;
        AddSortingHints(hints, *explorer->ModuleItem, designer, TSortingCheck::All);
        benchmark::DoNotOptimize(hints);
    }
    state.SetComplexityN(state.range(0));
}
static void FindUnsortedValues(benchmark::State& state) {
    FindUnsorted(state, lanCSharp, ClassOfValues(int(state.range(0))));
}
static void FindUnsortedClasses(benchmark::State& state) {
    FindUnsorted(state, lanPascal, UnitOfClasses(int(state.range(0))));
}

static void SortValues(benchmark::State& state) {
    const auto text = ClassOfValues(int(state.range(0)));
    TParsedModule<TCSharpModuleEditor> module(lanCSharp, text);
    for (auto _ : state) {
        state.PauseTiming();
        // Without this, the second iteration would meet a class that is sorted already. Opening it
        // is not part of the time.
        module.Open(text);
        state.ResumeTiming();
        module.Editor.SortClasses({module.Module->Children[0].get()});
    }
    state.SetComplexityN(state.range(0));
}

// The sizes are 256, 1024 and 4096. Times that grow fourfold from one to the next are linear,
// sixteenfold ones quadratic.
#define GROWING(name)                                                                                                  \
    BENCHMARK(name)->RangeMultiplier(4)->Range(256, 4096)->Complexity()->Unit(benchmark::kMillisecond)->MinTime(0.01)
GROWING(FindUnsortedValues);
GROWING(FindUnsortedClasses);
GROWING(SortValues);

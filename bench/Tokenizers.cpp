/*
 * Measures the bare tokenizers on the loaded real sources and compares them with ctags through
 * Measure.
 */
#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "sourcemodel/tokens/PascalTokenizer.h"
#include "Sources.h"

template <class T> static void Tokenize(benchmark::State& state) {
    Measure(state, T::Language, [](const TSources& sources) {
        size_t tokens = 0;
        for (auto& text : sources.Texts) {
            T tokenizer(text);
            tokenizer.SeparateNumbers = tokenizer.AllowInvalid = true;
            while (tokenizer.NextToken())
                tokens++;
        }
        // Uses the count, so that the compiler can't drop the loop as having no effect.
        benchmark::DoNotOptimize(tokens);
    });
}
BENCHMARK(Tokenize<TCSharpTokenizer>)->Unit(benchmark::kMillisecond);
BENCHMARK(Tokenize<TPascalTokenizer>)->Unit(benchmark::kMillisecond);

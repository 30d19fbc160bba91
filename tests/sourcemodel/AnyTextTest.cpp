// Texts that are no sources, or not yet: what the fuzzers check, on the inputs that once found something.
#include "../../fuzz/Checks.h"
#include "rtl/text/TextFile.h"
#include <fstream>
#include <gtest/gtest.h>

// The path is relative, so the tests have to run from the directory that holds "fuzz".
static std::vector<std::wstring> Corpus() {
    std::vector<std::wstring> texts;
    for (auto& file : std::filesystem::directory_iterator("fuzz/corpus")) {
        std::ifstream in(file.path(), std::ios::binary);
        texts.push_back(Wide(std::string(std::istreambuf_iterator(in), {})));
    }
    return texts;
}

TEST(AnyText, IsTokenizedToItsEnd) {
    auto texts = Corpus();
    // Without this an empty corpus would pass, since the loops below would check nothing.
    ASSERT_FALSE(texts.empty());
    // Each text is cut at every length, from nothing to the whole, so that comments, strings and
    // pairs of characters also end in their middle.
    for (auto& text : texts)
        for (size_t length = 0; length <= text.size(); length++)
            CheckTokenizers(text.substr(0, length));
}

TEST(AnyText, IsParsedToItsEnd) {
    // The language is not taken from the file: each prefix goes through both explorers, and so
    // each also meets sources of the other language.
    for (auto& text : Corpus())
        for (size_t length = 0; length <= text.size(); length++)
            for (auto language : {lanPascal, lanCSharp})
                CheckExplorer(text.substr(0, length), language);
}

// No time is measured here. A step that goes back over the text for each piece makes the test take
// far too long, which is the sign to look for.
TEST(AnyText, TakesLinearTime) {
    // Most pieces open something that is not closed, so that repeating them piles up nesting,
    // unfinished declarations or searches for an end that does not come.
    for (std::wstring piece : {L"x",
                               L"(",
                               L"a<",
                               L"'",
                               L"{",
                               L"/*",
                               L"\r",
                               L"//",
                               L" ",
                               L"class a{",
                               L"a(",
                               L"}",
                               L"[",
                               L"a=",
                               L"enum a{b,",
                               L"int a;",
                               L"public ",
                               L"#if\n",
                               L"#region\n",
                               L"class a\n",
                               L"begin ",
                               L"implementation\nprocedure a;\n",
                               L"procedure a.b;",
                               L"type a=class ",
                               L"a:record "}) {
        std::wstring text;
        while (text.size() < 50'000)
            text += piece;
        CheckTokens<TCSharpTokenizer>(text, true);
        CheckTokens<TPascalTokenizer>(text, true);
        // The cut may fall within a piece, which is one more unfinished text.
        text.resize(10'000);   // errors are thrown, which takes long under the sanitizers
        for (auto language : {lanPascal, lanCSharp})
            CheckExplorer(text, language);
    }
}

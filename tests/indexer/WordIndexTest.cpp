#include "indexer/index/SourceWords.h"
#include "indexer/index/WordIndexBuilder.h"
#include <gtest/gtest.h>

static TLines WordsOf(const std::wstring& text, TSourceLanguageKind language) {
    TLines words;
    ForEachWord(text, language, [&](std::wstring_view word) { words.emplace_back(word); });
    return words;
}

TEST(SourceWords, AreWholeAndSkipWhatALanguageDoesNotMean) {
    EXPECT_EQ(WordsOf(L"x := 0x1F + @class; // it's Größe_1", lanUndefined),
              (TLines{L"x", L"0x1F", L"class", L"it", L"s", L"Größe_1"}));
    EXPECT_EQ(WordsOf(L"&end := 'no' + 1.5; {no} // no\n{$IFDEF no}", lanPascal), (TLines{L"end", L"1", L"5"}));
    EXPECT_EQ(WordsOf(L"#if no\n@class = \"no\" + 0x1F; /* no */ don't lose this", lanCSharp),
              (TLines{L"class", L"0x1F", L"don", L"t", L"lose", L"this"}));
}

class WordIndex : public testing::Test {
protected:
    TWordIndexBuilder Builder;
    static TWordIndex IndexOf(const TLines& texts, bool caseSensitive) {
        TWordIndexBuilder builder;
        for (size_t file = 0; file < texts.size(); file++)
            builder.ReadFile(file, texts[file], lanUndefined);
        auto index = builder.Finish(caseSensitive);
        index.Files = texts;
        return index;
    }
    using TFound = std::vector<uint32_t>;
};

TEST_F(WordIndex, FindsInEachMode) {
    const TLines texts{L"ab abcd xaby", L"AB Abc _ab", L"abc ABC ac ab_", L"Größe"};
    const struct {
        const wchar_t* Text;
        TIdentifierMatchMode Mode;
        TFound Cased, Uncased;
    } cases[] = {
        {L"ab", iimExact, {0}, {0, 1}},
        {L"ab", iimStartsWidth, {0, 2}, {0, 1, 2}},
        {L"Ab", iimStartsWidth, {1}, {0, 1, 2}},
        {L"ab", iimContains, {1, 0, 2}, {0, 1, 2}},
        {L"ab", iimEndsWith, {1, 0}, {0, 1}},
        {L"bc", iimContains, {1, 2, 0}, {1, 2, 0}},
        {L"GRÖSSE", iimContains, {}, {}},
        {L"GRÖ", iimStartsWidth, {}, {3}},
        {L"zz", iimExact, {}, {}},
        {L"", iimStartsWidth, {}, {}},
    };
    for (bool cased : {true, false}) {
        const auto index = IndexOf(texts, cased);
        for (auto& c : cases)
            EXPECT_EQ(index.Search(c.Text, c.Mode), cased ? c.Cased : c.Uncased) << Utf8(c.Text) << c.Mode << cased;
    }
}

TEST_F(WordIndex, KeepsTheFirstSpellingAndForgetsTheTextBefore) {
    Builder.ReadFile(0, L"Value other", lanUndefined);
    Builder.ReadFile(1, L"VALUE value", lanUndefined);
    Builder.ReadFile(0, L"zero", lanUndefined);
    const auto index = Builder.Finish(false);
    ASSERT_EQ(index.WordCount(), 2);
    EXPECT_EQ(index.Word(0), L"VALUE");
    EXPECT_EQ(index.FilesOf(0).size(), 1u);
    EXPECT_EQ(index.Word(1), L"zero");
}

// Enough words to make the table grow.
TEST_F(WordIndex, HoldsManyWords) {
    constexpr uint32_t count = 110'000;
    std::wstring text;
    for (uint32_t word = 0; word < count; word++)
        text += L" w" + std::to_wstring(word);
    const auto index = IndexOf({L"w17", text}, true);
    EXPECT_EQ(index.WordCount(), count);
    EXPECT_EQ(index.Search(L"w17", iimExact), (TFound{0, 1}));
    for (uint32_t word = 18; word < count; word += 997)
        EXPECT_EQ(index.Search(L"w" + std::to_wstring(word), iimExact), TFound{1});
}

#include "indexer/SourceWords.h"
#include "indexer/WordIndexBuilder.h"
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
    size_t Count = 0;
    void Add(const std::wstring& text) { Builder.ReadFile(Count++, text, lanUndefined); }
    TWordIndex Finish(bool caseSensitive) {
        auto index = Builder.Finish(caseSensitive);
        index.Files.resize(Count);
        return index;
    }
    using TFound = std::vector<uint32_t>;
};

TEST_F(WordIndex, FindsInEachMode) {
    Add(L"ab abcd xaby");     // 0
    Add(L"AB Abc _ab");       // 1
    Add(L"abc ABC ac ab_");   // 2
    Add(L"Größe");            // 3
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
        const auto index = Finish(cased);
        for (auto& c : cases)
            EXPECT_EQ(index.Search(c.Text, c.Mode), cased ? c.Cased : c.Uncased) << Utf8(c.Text) << c.Mode << cased;
    }
}

TEST_F(WordIndex, KeepsTheFirstSpellingAndForgetsTheTextBefore) {
    Add(L"Value other");
    Add(L"VALUE value");
    Builder.ReadFile(0, L"zero", lanUndefined);
    const auto index = Finish(false);
    ASSERT_EQ(index.WordCount(), 2);
    EXPECT_EQ(index.Word(0), L"VALUE");
    EXPECT_EQ(index.FilesOf(0).size(), 1u);
    EXPECT_EQ(index.Word(1), L"zero");
}

// Enough words to make the table grow.
TEST_F(WordIndex, HoldsManyWords) {
    for (int file = 0; file < 40; file++) {
        std::wstring text;
        for (int word = 0; word < 1000; word++)
            text += L" w" + std::to_wstring(file * 1000 + word);
        Add(text + L" all");
    }
    const auto index = Finish(true);
    EXPECT_EQ(index.WordCount(), 40'001);
    EXPECT_EQ(index.Search(L"all", iimExact).size(), 40u);
    for (uint32_t word = 0; word < 40'000; word += 997)
        EXPECT_EQ(index.Search(L"w" + std::to_wstring(word), iimExact), TFound{word / 1000});
}

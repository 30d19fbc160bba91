#include "indexer/index/WordIndexBuilder.h"
#include "indexer/index/SourceWords.h"
#include "rtl/text/Letters.h"
#include <algorithm>
#include <array>

// A number that most other words don't have.
static size_t QuickHash(std::wstring_view word) {
    const size_t letters = (size_t(word.front()) * 31 + size_t(word[word.size() / 2])) * 31 + size_t(word.back());
    return letters + word.size() * 977;
}

// The words of a text without most repetitions: the table of all words is slow to reach.
static std::vector<std::wstring_view> MostlyDifferentWords(const std::wstring& text, TSourceLanguageKind language,
                                                           const std::stop_token& stop) {
    std::vector<std::wstring_view> words;
    std::array<std::wstring_view, 1024> recent;
    ForEachWord(text, language, [&, count = 0](std::wstring_view word) mutable {
        if (++count % 4096 == 0 && stop.stop_requested()) throw EAbort();
        auto& known = recent[QuickHash(word) % recent.size()];
        if (known == word) return;
        known = word;
        words.push_back(word);
    });
    return words;
}

void TWordIndexBuilder::ReadFile(size_t file, const std::wstring& text, TSourceLanguageKind language,
                                 const std::stop_token& stop) {
    const auto words = MostlyDifferentWords(text, language, stop);
    std::vector<uint32_t> found;
    Spellings.AppendNumbers(words, found);
    found.shrink_to_fit();
    if (Files.size() <= file) Files.resize(file + 1);
    Files[file] = std::move(found);
}

// The first letters as a number, which has the same order and mostly decides.
static uint64_t BeginningOf(std::wstring_view word, bool caseSensitive) {
    uint64_t beginning = 0;
    int shift = 64;
    for (wchar_t letter : word.substr(0, 8))
        beginning |= std::min<uint64_t>(caseSensitive ? letter : UpperLetter(letter), 0xFF) << (shift -= 8);
    return beginning;
}

int TWordIndexBuilder::Compare(const TSorted& a, const TSorted& b, const TWordIndex& index) const {
    if (a.Beginning != b.Beginning) return a.Beginning < b.Beginning ? -1 : 1;
    return index.Compare(Spellings.Word(a.Spelling), Spellings.Word(b.Spelling));
}

std::vector<TWordIndexBuilder::TSorted> TWordIndexBuilder::Sorted(const std::vector<uint32_t>& filesWith,
                                                                  const TWordIndex& index) const {
    std::vector<TSorted> sorted;
    sorted.reserve(Spellings.Count());
    for (uint32_t spelling = 0; spelling < Spellings.Count(); spelling++)
        if (filesWith[spelling])
            sorted.push_back({BeginningOf(Spellings.Word(spelling), index.CaseSensitive()), spelling});
    std::ranges::sort(sorted, [&](const TSorted& a, const TSorted& b) {
        const int order = Compare(a, b, index);
        return order ? order < 0 : a.Spelling < b.Spelling;
    });
    return sorted;
}

TWordIndex TWordIndexBuilder::Finish(bool caseSensitive) {
    TWordIndex index;
    index.IsCaseSensitive = caseSensitive;
    std::vector<uint32_t> filesWith(Spellings.Count());
    ForEachFound([&](uint32_t, uint32_t spelling) { filesWith[spelling]++; });

    // The spellings of one word stand together, the first one in front. Each word gets room for the files of them all.
    const auto sorted = Sorted(filesWith, index);
    // Their letters do so, too: a search goes through all of them.
    index.Words.reserve(sorted.size());
    index.Letters.reserve(Spellings.Length());
    std::vector<uint32_t> wordOf(Spellings.Count());
    uint32_t room = 0;
    for (size_t i = 0; i < sorted.size(); i++) {
        const uint32_t spelling = sorted[i].Spelling;
        const bool isNext = i == 0 || Compare(sorted[i - 1], sorted[i], index) != 0;
        if (isNext) {
            index.Words.push_back({uint32_t(index.Letters.size()), room, room});
            index.Letters.append(Spellings.Word(spelling)).push_back('\0');
        }
        wordOf[spelling] = uint32_t(index.Words.size() - 1);
        room += filesWith[spelling];
    }

    index.FileNumbers.resize(room);
    ForEachFound([&](uint32_t file, uint32_t spelling) {
        auto& word = index.Words[wordOf[spelling]];
        const bool known = word.EndOfFiles > word.FirstFile && index.FileNumbers[word.EndOfFiles - 1] == file;
        if (!known) index.FileNumbers[word.EndOfFiles++] = file;
    });
    return index;
}

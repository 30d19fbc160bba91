#include "indexer/WordIndexBuilder.h"
#include "indexer/SourceWords.h"
#include "rtl/text/Letters.h"
#include <algorithm>

static uint32_t HashOf(std::wstring_view word) {
    uint32_t hash = 0;
    for (wchar_t c : word)
        hash = (hash ^ uint32_t(c)) * 0x9E3779B1u;
    return hash ^ hash >> 15;
}

void TWordIndexBuilder::ReadFile(size_t file, const std::wstring& text, TSourceLanguageKind language,
                                 const std::stop_token& stop) {
    const size_t start = Found.size();
    Read++;
    ForEachWord(text, language, [&, words = 0](std::wstring_view word) mutable {
        if (++words % 4096 == 0 && stop.stop_requested()) throw EAbort();
        Add(word);
    });
    if (Files.size() <= file) Files.resize(file + 1);
    Files[file] = {start, Found.size()};
}

void TWordIndexBuilder::Add(std::wstring_view word) {
    const uint32_t number = FindSpelling(word);
    if (std::exchange(Spellings[number].LastRead, Read) != Read) Found.push_back(number);
}

uint32_t TWordIndexBuilder::FindSpelling(std::wstring_view word) {
    const uint32_t hash = HashOf(word);
    size_t i = hash & (Slots.size() - 1);
    for (; Slots[i].Spelling; i = (i + 1) & (Slots.size() - 1))
        if (Slots[i].Hash == hash && IsSpelled(Slots[i].Spelling, word)) return Slots[i].Spelling;

    const auto number = uint32_t(Spellings.size());
    Slots[i] = {hash, number};
    Spellings.push_back({uint32_t(Letters.size()), 0});
    Letters.append(word).push_back('\0');
    if (Spellings.size() > Slots.size() / 4 * 3) Grow();
    return number;
}

bool TWordIndexBuilder::IsSpelled(uint32_t spelling, std::wstring_view word) const {
    const wchar_t* letter = LettersOf(spelling);
    for (wchar_t c : word)
        if (*letter++ != c) return false;
    return !*letter;
}

void TWordIndexBuilder::Grow() {
    std::vector<TSlot> larger(Slots.size() * 2);
    for (auto& slot : Slots) {
        if (!slot.Spelling) continue;
        size_t i = slot.Hash & (larger.size() - 1);
        while (larger[i].Spelling)
            i = (i + 1) & (larger.size() - 1);
        larger[i] = slot;
    }
    Slots = std::move(larger);
}

// The first letters as a number, which has the same order and mostly decides.
static uint64_t BeginningOf(const wchar_t* letter, bool caseSensitive) {
    uint64_t beginning = 0;
    for (int shift = 56; shift >= 0 && *letter; shift -= 8, letter++)
        beginning |= std::min<uint64_t>(caseSensitive ? *letter : UpperLetter(*letter), 0xFF) << shift;
    return beginning;
}

int TWordIndexBuilder::Compare(const TSorted& a, const TSorted& b, const TWordIndex& index) const {
    if (a.Beginning != b.Beginning) return a.Beginning < b.Beginning ? -1 : 1;
    return index.Compare(LettersOf(a.Spelling), LettersOf(b.Spelling));
}

std::vector<TWordIndexBuilder::TSorted> TWordIndexBuilder::Sorted(const std::vector<uint32_t>& filesWith,
                                                                  const TWordIndex& index) const {
    std::vector<TSorted> sorted;
    sorted.reserve(Spellings.size());
    for (uint32_t spelling = 1; spelling < Spellings.size(); spelling++)
        if (filesWith[spelling]) sorted.push_back({BeginningOf(LettersOf(spelling), index.CaseSensitive()), spelling});
    std::ranges::sort(sorted, [&](const TSorted& a, const TSorted& b) {
        const int order = Compare(a, b, index);
        return order ? order < 0 : a.Spelling < b.Spelling;
    });
    return sorted;
}

TWordIndex TWordIndexBuilder::Finish(bool caseSensitive) {
    TWordIndex index;
    index.IsCaseSensitive = caseSensitive;
    std::vector<uint32_t> filesWith(Spellings.size());
    ForEachFound([&](uint32_t, uint32_t spelling) { filesWith[spelling]++; });

    // The spellings of one word stand together, the first one in front. Each word gets room for the files of them all.
    const auto sorted = Sorted(filesWith, index);
    // Their letters do so, too: a search goes through all of them.
    index.Words.reserve(sorted.size());
    index.Letters.reserve(Letters.size());
    std::vector<uint32_t> wordOf(Spellings.size());
    uint32_t room = 0;
    for (size_t i = 0; i < sorted.size(); i++) {
        const uint32_t spelling = sorted[i].Spelling;
        const bool isNext = i == 0 || Compare(sorted[i - 1], sorted[i], index) != 0;
        if (isNext) {
            index.Words.push_back({uint32_t(index.Letters.size()), room, room});
            index.Letters.append(LettersOf(spelling)).push_back('\0');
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

#include "indexer/WordIndexBuilder.h"
#include "indexer/SourceWords.h"
#include "rtl/text/Letters.h"
#include <algorithm>
#include <numeric>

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
    const uint32_t hash = HashOf(word);
    for (size_t i = hash;; i++) {
        TSlot& slot = Slots[i & (Slots.size() - 1)];
        if (!slot.Read)
            slot = {hash, NewSpelling(word), 0};
        else if (slot.Hash != hash || TextOf(slot.Spelling) != word)
            continue;
        if (slot.Read != Read) Found.push_back(slot.Spelling);
        slot.Read = Read;
        break;
    }
    if (Starts.size() > Slots.size() / 2) Grow();
}

uint32_t TWordIndexBuilder::NewSpelling(std::wstring_view word) {
    Letters += word;
    Starts.push_back(uint32_t(Letters.size()));
    return uint32_t(Starts.size() - 2);
}

void TWordIndexBuilder::Grow() {
    std::vector<TSlot> larger(Slots.size() * 2);
    for (auto& slot : Slots) {
        if (!slot.Read) continue;
        size_t i = slot.Hash;
        while (larger[i & (larger.size() - 1)].Read)
            i++;
        larger[i & (larger.size() - 1)] = slot;
    }
    Slots = std::move(larger);
}

std::wstring_view TWordIndexBuilder::TextOf(uint32_t spelling) const {
    return std::wstring_view(Letters).substr(Starts[spelling], Starts[spelling + 1] - Starts[spelling]);
}

// Those that some file still has, in the order of the index.
std::vector<TWordIndexBuilder::TSorted> TWordIndexBuilder::SortedSpellings(const TWordIndex& index) const {
    std::vector<bool> used(Starts.size());
    for (auto& file : Files)
        for (size_t i = file.Start; i < file.End; i++)
            used[Found[i]] = true;

    std::vector<TSorted> sorted;
    for (uint32_t spelling = 0; spelling + 1 < Starts.size(); spelling++)
        if (used[spelling]) sorted.push_back({index.BeginningOf(TextOf(spelling)), spelling});
    std::ranges::sort(sorted, [&](const TSorted& a, const TSorted& b) {
        if (a.Beginning != b.Beginning) return a.Beginning < b.Beginning;
        const int order = index.Compare(TextOf(a.Spelling), TextOf(b.Spelling));
        return order ? order < 0 : a.Spelling < b.Spelling;
    });
    return sorted;
}

TWordIndex TWordIndexBuilder::Finish(bool caseSensitive) {
    TWordIndex index;
    index.IsCaseSensitive = caseSensitive;
    std::vector<uint32_t> wordOf(Starts.size());
    for (auto& [beginning, spelling] : SortedSpellings(index)) {
        const auto text = TextOf(spelling);
        if (!index.WordCount() || index.Compare(index.Word(index.WordCount() - 1), text) != 0) index.AddWord(text);
        wordOf[spelling] = uint32_t(index.WordCount() - 1);
    }

    // First how many files each word has, then which.
    auto forEachPair = [&](auto visit) {
        std::vector<uint32_t> lastFile(size_t(index.WordCount()), UINT32_MAX);
        for (size_t file = 0; file < Files.size(); file++)
            for (size_t i = Files[file].Start; i < Files[file].End; i++) {
                const uint32_t word = wordOf[Found[i]];
                if (std::exchange(lastFile[word], uint32_t(file)) != file) visit(word, uint32_t(file));
            }
    };
    index.FileStarts.assign(size_t(index.WordCount()) + 1, 0);
    forEachPair([&](uint32_t word, uint32_t) { index.FileStarts[word + 1]++; });
    std::partial_sum(index.FileStarts.begin(), index.FileStarts.end(), index.FileStarts.begin());
    index.FileNumbers.resize(index.FileStarts.back());
    auto next = index.FileStarts;
    forEachPair([&](uint32_t word, uint32_t file) { index.FileNumbers[next[word]++] = file; });
    return index;
}

#include "indexer/index/WordIndex.h"
#include "rtl/text/Letters.h"

std::span<const uint32_t> TWordIndex::FilesOf(int word) const {
    auto& [start, first, end] = Words[size_t(word)];
    return std::span(FileNumbers).subspan(first, end - first);
}

int TWordIndex::Compare(std::wstring_view a, std::wstring_view b) const {
    return IsCaseSensitive ? a.compare(b) : CompareLetters(a, b);
}

int TWordIndex::FirstWordFrom(std::wstring_view text) const {
    int first = 0;
    for (int last = WordCount(); first < last;) {
        const int middle = first + (last - first) / 2;
        if (Compare(Word(middle), text) < 0)
            first = middle + 1;
        else
            last = middle;
    }
    return first;
}

std::vector<int> TWordIndex::MatchingWords(std::wstring_view text, TIdentifierMatchMode mode) const {
    const TIdentifierSearchComparer comparer(text, mode, IsCaseSensitive);
    const bool together = mode == iimExact || mode == iimStartsWidth;
    std::vector<int> words;
    for (int word = together ? FirstWordFrom(text) : 0; word < WordCount(); word++)
        if (comparer.Find(Word(word)))
            words.push_back(word);
        else if (together)
            break;
    return words;
}

std::vector<uint32_t> TWordIndex::Search(std::wstring_view text, TIdentifierMatchMode mode) const {
    std::vector<uint32_t> files;
    std::vector<bool> listed(Files.size());
    for (int word : MatchingWords(text, mode))
        for (uint32_t file : FilesOf(word))
            if (!listed[file]) {
                listed[file] = true;
                files.push_back(file);
            }
    return files;
}

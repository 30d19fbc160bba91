#include "indexer/WordIndex.h"
#include "rtl/text/Letters.h"

std::wstring_view TWordIndex::Word(int word) const {
    const uint32_t start = WordStarts[size_t(word)];
    return std::wstring_view(Letters).substr(start, WordStarts[size_t(word) + 1] - start);
}

std::span<const uint32_t> TWordIndex::FilesOf(int word) const {
    const uint32_t start = FileStarts[size_t(word)];
    return std::span(FileNumbers).subspan(start, FileStarts[size_t(word) + 1] - start);
}

int TWordIndex::Compare(std::wstring_view a, std::wstring_view b) const {
    return IsCaseSensitive ? a.compare(b) : CompareLetters(a, b);
}

uint64_t TWordIndex::BeginningOf(std::wstring_view word) const {
    uint64_t beginning = 0;
    for (size_t i = 0; i < 4; i++) {
        const wchar_t c = i < word.size() ? word[i] : L'\0';
        beginning = beginning << 16 | uint16_t(IsCaseSensitive ? c : UpperLetter(c));
    }
    return beginning;
}

void TWordIndex::AddWord(std::wstring_view word) {
    Letters += word;
    WordStarts.push_back(uint32_t(Letters.size()));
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

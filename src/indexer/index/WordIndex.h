#pragma once
#include "indexer/occurrences/WordComparer.h"
#include "rtl/text/Strings.h"
#include <span>

// In which files each word occurs. The words stand in the order of their letters, so those that begin alike stand together.
class TWordIndex {
public:
    TLines Files;    // their full names
    TLines Errors;   // one line for each that could not be read

    int WordCount() const { return int(Words.size()); }
    std::wstring_view Word(int word) const { return &Letters[Words[size_t(word)].Start]; }   // as it was spelled first
    std::span<const uint32_t> FilesOf(int word) const;                                       // their numbers, ascending
    int FirstWordFrom(std::wstring_view text) const;   // the first one that isn't before the text
    bool CaseSensitive() const { return IsCaseSensitive; }

    // The files with words that match, in the order of these words; each file once.
    std::vector<uint32_t> Search(std::wstring_view text, TIdentifierMatchMode) const;

private:
    friend class TWordIndexBuilder;
    struct TWord {
        uint32_t Start;                   // in Letters, where each ends with a zero
        uint32_t FirstFile, EndOfFiles;   // in FileNumbers
    };
    int Compare(std::wstring_view a, std::wstring_view b) const;
    std::vector<int> MatchingWords(std::wstring_view text, TIdentifierMatchMode) const;

    std::wstring Letters;
    std::vector<TWord> Words;
    std::vector<uint32_t> FileNumbers;
    bool IsCaseSensitive = false;
};

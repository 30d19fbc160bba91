#pragma once
#include "indexer/WordIndex.h"
#include "shared/EngineDefs.h"
#include <stop_token>

// Collects the words of texts, file after file, and makes an index of them.
class TWordIndexBuilder {
public:
    // The files have numbers from 0 on. One that is read again has only the words of its last text. When it is asked to
    // stop, it throws EAbort, and the file stays as it was.
    void ReadFile(size_t file, const std::wstring& text, TSourceLanguageKind, const std::stop_token& = {});
    TWordIndex Finish(bool caseSensitive);   // without the names of the files

private:
    struct TSlot {   // of a table that is searched from where the hash leads on; Read 0: an empty one
        uint32_t Hash = 0, Spelling = 0, Read = 0;
    };
    struct TRange {
        size_t Start = 0, End = 0;
    };
    struct TSorted {
        uint64_t Beginning;   // the first four letters, which mostly decide
        uint32_t Spelling;
    };
    void Add(std::wstring_view word);
    uint32_t NewSpelling(std::wstring_view);
    void Grow();
    std::wstring_view TextOf(uint32_t spelling) const;
    std::vector<TSorted> SortedSpellings(const TWordIndex&) const;

    std::vector<TSlot> Slots = std::vector<TSlot>(1 << 16);
    uint32_t Read = 0;      // counts the texts
    std::wstring Letters;   // of all spellings
    std::vector<uint32_t> Starts{0};
    std::vector<uint32_t> Found;   // the spellings in each text, each once
    std::vector<TRange> Files;     // in Found
};

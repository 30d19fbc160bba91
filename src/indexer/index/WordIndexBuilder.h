#pragma once
#include "indexer/index/WordIndex.h"
#include "indexer/index/WordTable.h"
#include "shared/EngineDefs.h"
#include <stop_token>

// Collects the words of texts, file after file, and makes an index of them.
class TWordIndexBuilder {
public:
    TWordIndexBuilder() { Found.reserve(1 << 20); }   // as in TWordTable
    // The files have numbers from 0 on. One that is read again has only the words of its last text. When it is asked to
    // stop, it throws EAbort, and the file stays as it was.
    void ReadFile(size_t file, const std::wstring& text, TSourceLanguageKind, const std::stop_token& = {});
    TWordIndex Finish(bool caseSensitive);   // once, when all is read; without the names of the files

private:
    struct TRange {
        size_t Start = 0, End = 0;
    };
    struct TSorted {
        uint64_t Beginning;
        uint32_t Spelling;
    };
    int Compare(const TSorted&, const TSorted&, const TWordIndex&) const;
    std::vector<TSorted> Sorted(const std::vector<uint32_t>& filesWith, const TWordIndex&) const;
    template <class F> void ForEachFound(F visit) const {   // file by file
        for (uint32_t file = 0; file < Files.size(); file++)
            for (size_t i = Files[file].Start; i < Files[file].End; i++)
                visit(file, Found[i]);
    }

    TWordTable Spellings;
    std::vector<uint32_t> Found;   // the spellings in each text, each once
    std::vector<TRange> Files;     // in Found
};

#pragma once
#include "indexer/index/WordIndex.h"
#include "indexer/index/WordTable.h"
#include "shared/EngineDefs.h"
#include <stop_token>

// Collects the words of texts, file after file, and makes an index of them.
class TWordIndexBuilder {
public:
    // The files have numbers from 0 on. One that is read again has only the words of its last text. When it is asked to
    // stop, it throws EAbort, and the file stays as it was.
    void ReadFile(size_t file, const std::wstring& text, TSourceLanguageKind, const std::stop_token& = {});
    TWordIndex Finish(bool caseSensitive);   // once, when all is read; without the names of the files

private:
    struct TSorted {
        uint64_t Beginning;
        uint32_t Spelling;
    };
    int Compare(const TSorted&, const TSorted&, const TWordIndex&) const;
    std::vector<TSorted> Sorted(const std::vector<uint32_t>& filesWith, const TWordIndex&) const;
    template <class F> void ForEachFound(F visit) const {   // file by file
        for (uint32_t file = 0; file < Files.size(); file++)
            for (const uint32_t spelling : Files[file])
                visit(file, spelling);
    }

    TWordTable Spellings;
    // The spellings in each text, each once. Small lists: a host that has run for hours has no large pieces of memory left.
    std::vector<std::vector<uint32_t>> Files;
};

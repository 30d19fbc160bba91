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
    TWordIndex Finish(bool caseSensitive);   // once, when all is read; without the names of the files

private:
    struct TSlot {   // of a table that is searched from where the hash leads on
        uint32_t Hash = 0, Spelling = 0;
    };
    struct TSpelling {
        uint32_t Start;      // in Letters, where each ends with a zero
        uint32_t LastRead;   // the last text that has it
    };
    struct TRange {
        size_t Start = 0, End = 0;
    };
    struct TSorted {
        uint64_t Beginning;
        uint32_t Spelling;
    };
    void Add(std::wstring_view word);
    uint32_t FindSpelling(std::wstring_view word);
    bool IsSpelled(uint32_t spelling, std::wstring_view word) const;
    void Grow();

    const wchar_t* LettersOf(uint32_t spelling) const { return &Letters[Spellings[spelling].Start]; }
    int Compare(const TSorted&, const TSorted&, const TWordIndex&) const;
    std::vector<TSorted> Sorted(const std::vector<uint32_t>& filesWith, const TWordIndex&) const;
    template <class F> void ForEachFound(F visit) const {   // file by file
        for (uint32_t file = 0; file < Files.size(); file++)
            for (size_t i = Files[file].Start; i < Files[file].End; i++)
                visit(file, Found[i]);
    }

    std::vector<TSlot> Slots = std::vector<TSlot>(1 << 17);
    std::wstring Letters = std::wstring(1, L'\0');
    std::vector<TSpelling> Spellings = {{}};   // the first one stands for an empty slot
    uint32_t Read = 0;                         // counts the texts
    std::vector<uint32_t> Found;               // the spellings in each text, each once
    std::vector<TRange> Files;                 // in Found
};

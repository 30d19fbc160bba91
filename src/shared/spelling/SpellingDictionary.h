#pragma once
#include "rtl/system/Files.h"
#include "rtl/text/Strings.h"
#include "shared/spelling/WordBytes.h"
#include <memory>
#include <set>

class Hunspell;

// The words of a language: two files of one name, with the words and with the rules for their endings. They may come from
// anywhere.
class TSpellingDictionary {
public:
    explicit TSpellingDictionary(
        const TPath& words);   // "en_US.dic", with "en_US.aff" beside it; an EError if it is none
    ~TSpellingDictionary();
    static bool Exists(const TPath& words);

    const TPath File;
    bool Covers(
        std::wstring_view word) const;   // false: it says nothing about it, as one of English does about Russian
    bool Knows(std::wstring_view word) const;
    TLines Similar(std::wstring_view word) const;   // the best ones first; takes a quarter of a second
    void Add(const std::wstring& word);             // until it ends

private:
    TSpellingDictionary(const TPath& words, std::string_view bytes);

    const std::unique_ptr<Hunspell> Words;
    const TWordBytes Bytes;
    const int Script;                                 // of nearly all words
    std::set<std::wstring, std::less<>> Unwritable;   // words that were added, with letters that its files can't have
};

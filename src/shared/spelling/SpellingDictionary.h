#pragma once
#include "rtl/system/Files.h"
#include "rtl/text/Strings.h"
#include <memory>

class Hunspell;

// The words of a language: two files of one name, with the words and with the rules for their endings.
class TSpellingDictionary {
public:
    explicit TSpellingDictionary(const TPath& words);   // "en_US.dic", with "en_US.aff" beside it
    ~TSpellingDictionary();
    static bool Exists(const TPath& words);

    bool Knows(std::wstring_view word) const;
    TLines Similar(std::wstring_view word) const;   // the best ones first; takes up to a tenth of a second
    void Add(std::wstring_view word);               // until it ends

private:
    const std::unique_ptr<Hunspell> Words;
};

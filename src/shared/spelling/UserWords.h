#pragma once
#include "rtl/text/Strings.h"

// Words that the user has taught, kept in a file with one on each line. Behind "=" may stand what he wants in its place.
class TUserWords {
public:
    explicit TUserWords(std::wstring fileName);   // read at once

    const TStringList& All() const { return Words; }
    std::wstring Replacement(std::wstring_view word) const { return Words.Value(word); }   // empty: none
    void Add(const std::wstring& word);
    void Replace(const std::wstring& word, const std::wstring& by);
    void SetAll(const TLines&);

private:
    template <class F> void Change(F);

    const std::wstring FileName;
    TStringList Words;
};

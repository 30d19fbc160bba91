#pragma once
#include "shared/spelling/SpellingOptions.h"

// Walks through the words that somebody has written in a text. Addresses have none, nor have tags and examples of code,
// unless the user wants them checked as well.
class TProseWords {
public:
    TProseWords(std::wstring_view text, const TSpellingOptions& options) : Text(text), Options(options) {}
    bool Next();   // to the next word; false: there is none

    size_t Start = 0, End = 0;
    std::wstring_view Word() const { return Text.substr(Start, End - Start); }
    bool IsRepeated = false;   // it is the one before once more
    bool EndsWithPeriod() const { return End < Text.size() && Text[End] == L'.'; }

private:
    size_t SkipOther(size_t at) const;
    size_t EndOfTag(size_t at) const;
    size_t EndOfAddress(size_t at) const;
    size_t EndOfWord(size_t at) const;

    const std::wstring_view Text;
    const TSpellingOptions& Options;
};

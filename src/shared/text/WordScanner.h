#pragma once
#include "rtl/text/Strings.h"
#include <bitset>

// Characters with codes up to 255.
class TCharSet {
public:
    TCharSet(std::wstring_view chars) {
        for (wchar_t c : chars)
            if (c < 256) Codes.set(size_t(c));
    }
    TCharSet(const wchar_t* chars) : TCharSet(std::wstring_view(chars)) {}
    static TCharSet UpTo(wchar_t last);
    bool Has(wchar_t c) const { return size_t(c) < 256 && Codes[size_t(c)]; }

private:
    std::bitset<256> Codes;
};

// Splits a text into words. A word that begins with the quote character goes on to the next one, whatever it holds.
class TWordScanner {
public:
    explicit TWordScanner(TCharSet delimiters = TCharSet::UpTo(' '), wchar_t quoteChar = '"', bool emptyWords = false)
        : Delimiters(delimiters), QuoteChar(quoteChar), EmptyWords(emptyWords) {}

    TCharSet Delimiters;
    wchar_t QuoteChar;   // 0: none
    bool EmptyWords;     // also tells of those between two delimiters and at both ends

    int Scan(std::wstring_view text);   // gives the number of words; they look into this text
    const std::vector<std::wstring_view>& Words() const { return Found; }
    std::wstring JoinWords(size_t from, size_t to, std::wstring_view separator, bool trimWords = false) const;

private:
    std::vector<std::wstring_view> Found;
};

TLines SplitToStrings(std::wstring_view text, const TCharSet& delimiters);   // with empty words, without quotes
std::wstring JoinWithDelimiter(const TLines&, wchar_t delimiter);            // a single empty line gives ""

#pragma once
#include "indexer/occurrences/WordComparer.h"
#include "shared/EngineDefs.h"
#include "shared/text/TextPlaces.h"
#include <vector>

// What is searched, and how.
struct TWordSearch {
    std::wstring Text;
    TIdentifierMatchMode Mode = iimExact;
    bool CaseSensitive = false;
    TSourceLanguageKind Language = lanUndefined;   // a language skips comments and strings
};

struct TIdentifierSearchMatch {
    TTextPos Pos;               // where the searched text begins, which may be within a word
    std::wstring_view InLine;   // a view into the text that was searched
};

std::vector<TIdentifierSearchMatch> FindMatches(const std::wstring& text, const TWordSearch&);

// A line to be shown, with all its matches.
struct TMatchingLine {
    TTextPos First;             // the first match in the file
    std::wstring Text;          // without blanks at its ends; control characters are blanks
    std::vector<int> Columns;   // where the matches begin in this text
};
std::vector<TMatchingLine> MatchingLines(const std::wstring& text, const TWordSearch&);

#pragma once
#include "engine/EngineServices.h"
#include "indexer/occurrences/WordMatches.h"

using TMatches = std::vector<TIdentifierSearchMatch>;

// The first or last match was reached, and there is no further one.
enum TMatchBoundary : uint8_t { mbInside, mbFirst, mbLast };

struct TMatchStep {
    int Index = -1;   // of the match to go to; -1: there is none
    TMatchBoundary Boundary = mbInside;
    bool operator==(const TMatchStep&) const = default;
};

// From a place in the text to the first match there or further on.
TMatchStep FirstMatchFrom(const TMatches&, TTextPos, TSearchDirection);
// From a match to the next one. At the end it stays and says so; the next step then goes round to the other end.
TMatchStep NextMatch(const TMatches&, TMatchStep from, TSearchDirection);

// Puts the caret there, and scrolls to it.
void SelectMatch(TEditorInterface&, TTextPos, int length);

std::wstring EndOfMatches(TMatchBoundary);   // how the user is told of it

// What a step of the identifier search has come to, for those who tell the user.
struct TSearchStep {
    const std::wstring& Identifier;
    const TMatches& Matches;
    TMatchStep Match;
};

// The matches that a short list shows: so many on each side of the current one, or more on one side near an end.
struct TMatchRange {
    int First = 0, Last = -1;
    bool operator==(const TMatchRange&) const = default;
};
TMatchRange MatchesAround(int current, int count, int onEachSide);

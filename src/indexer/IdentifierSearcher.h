#pragma once
#include "engine/EngineServices.h"
#include "indexer/WordMatches.h"

enum TMatchBoundary : uint8_t {
    mbInside,
    mbFirst,
    mbLast
};   // the first or last match was reached, and there is no further one

struct TMatchStep {
    int Index = -1;   // of the match to go to; -1: there is none
    TMatchBoundary Boundary = mbInside;
};
using TMatches = std::vector<TIdentifierSearchMatch>;

// From a place in the text to the first match there or further on.
TMatchStep FirstMatchFrom(const TMatches&, TTextPos, TSearchDirection);
// From a match to the next one. At the end it stays and says so; the next step then goes round to the other end.
TMatchStep NextMatch(const TMatches&, TMatchStep from, TSearchDirection);

// Steps through the occurrences of an identifier in the front module, and remembers what it searched from one command to
// the next.
class TIdentifierSearcher : public TIdentifierSearch {
public:
    void Search(TEditorInterface&, TSourceLanguageKind, TSearchDirection, bool askFirst) override;

private:
    struct TStart {
        TTextPos Place;
        bool AtMatch = false;   // the place is an occurrence itself, from which the search goes on
    };
    TStart AskIdentifier(TEditorInterface&, TSourceLanguageKind, TTextPos caret, TSearchDirection&);
    TStart ReadIdentifier(TEditorInterface&, TTextPos caret);
    TMatchStep Step(const TMatches&, TStart, TSearchDirection) const;

    std::wstring Identifier;   // searched last
    TLines History;            // the latest first
    TMatchBoundary Boundary = mbInside;
};

// The identifiers of a text as a list to choose from: those searched before, the latest first, then all others.
TLines IdentifiersOf(const std::wstring& text, TSourceLanguageKind, const TLines& history);

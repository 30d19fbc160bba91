#pragma once
#include "indexer/occurrences/MatchWindow.h"

// Steps through the occurrences of an identifier in the front module, and remembers what it searched from one command to
// the next.
class TIdentifierSearcher : public TIdentifierSearch {
public:
    void Search(TEditorInterface&, TSourceLanguageKind, TSearchDirection, bool askFirst) override;
    TIdentFindMatchForm* MatchWindow() const { return Feedback.get(); }   // null: never shown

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
    std::unique_ptr<TIdentFindMatchForm> Feedback;   // made when it is first needed
};

// The identifiers of a text as a list to choose from: those searched before, the latest first, then all others.
TLines IdentifiersOf(const std::wstring& text, TSourceLanguageKind, const TLines& history);

#include "indexer/occurrences/MatchSteps.h"
#include <algorithm>

TMatchStep FirstMatchFrom(const TMatches& matches, TTextPos place, TSearchDirection direction) {
    const int last = int(matches.size()) - 1;
    if (direction == sdNext) {
        auto found = std::ranges::find_if(matches, [&](auto& match) { return match.Pos >= place; });
        return found == matches.end() ? TMatchStep{last, mbLast} : TMatchStep{int(found - matches.begin())};
    }
    for (int index = last; index >= 0; index--)
        if (matches[size_t(index)].Pos <= place) return {index};
    return {std::min(0, last), mbFirst};
}

TMatchStep NextMatch(const TMatches& matches, TMatchStep from, TSearchDirection direction) {
    const int last = int(matches.size()) - 1;
    const bool forward = direction == sdNext;
    const int end = forward ? last : 0, otherEnd = forward ? 0 : last;
    const TMatchBoundary boundary = forward ? mbLast : mbFirst;
    if (from.Index != end) return {from.Index + (forward ? 1 : -1)};
    return from.Boundary == boundary ? TMatchStep{otherEnd} : TMatchStep{end, boundary};
}

void SelectMatch(TEditorInterface& editor, TTextPos place, int length) {
    editor.SetCursorPos(place);
    editor.ScrollToCursor();   // which drops a selection
    editor.SetSelRect({place, {place.Line, place.Column + length}});
}

std::wstring EndOfMatches(TMatchBoundary boundary) {
    return boundary == mbFirst ? L"First match - no further matches found" : L"Last match - no further matches found";
}

TMatchRange MatchesAround(int current, int count, int onEachSide) {
    const int first = std::clamp(current - onEachSide, 0, std::max(0, count - 1 - 2 * onEachSide));
    return {first, std::min(first + 2 * onEachSide, count - 1)};
}

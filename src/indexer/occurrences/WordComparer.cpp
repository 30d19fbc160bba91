#include "indexer/occurrences/WordComparer.h"
#include "rtl/text/Letters.h"

TIdentifierSearchComparer::TIdentifierSearchComparer(std::wstring_view text, TIdentifierMatchMode mode,
                                                     bool caseSensitive)
    : Text(text), Mode(mode), CaseSensitive(caseSensitive) {
    if (Text.empty()) return;
    First = caseSensitive ? Text[0] : UpperLetter(Text[0]);
    OrFirst = caseSensitive ? Text[0] : LowerLetter(Text[0]);
}

inline bool TIdentifierSearchComparer::IsAt(std::wstring_view word, size_t start) const {
    if (word[start] != First && word[start] != OrFirst) return false;   // as mostly
    const auto part = word.substr(start, Text.size());
    return CaseSensitive ? part == Text : SameLetters(part, Text);
}

std::optional<size_t> TIdentifierSearchComparer::Find(std::wstring_view word) const {
    if (Text.empty() || word.size() < Text.size()) return {};
    const size_t last = word.size() - Text.size();
    const size_t from = Mode == iimEndsWith ? last : 0;
    const size_t to = Mode == iimContains ? last : from;
    if (Mode == iimExact && last > 0) return {};
    for (size_t start = from; start <= to; start++)
        if (IsAt(word, start)) return start;
    return {};
}

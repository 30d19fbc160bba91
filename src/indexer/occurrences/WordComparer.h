#pragma once
#include <cstdint>
#include <optional>
#include <string>

enum TIdentifierMatchMode : uint8_t { iimExact, iimStartsWidth, iimContains, iimEndsWith };

// Looks for a text in words.
class TIdentifierSearchComparer {
public:
    TIdentifierSearchComparer(std::wstring_view text, TIdentifierMatchMode, bool caseSensitive);

    std::optional<size_t> Find(std::wstring_view word) const;   // where the text begins there

private:
    bool IsAt(std::wstring_view word, size_t start) const;

    const std::wstring Text;
    wchar_t First = 0, OrFirst = 0;   // letter of the text: the capital and the small one, where case doesn't matter
    const TIdentifierMatchMode Mode;
    const bool CaseSensitive;
};

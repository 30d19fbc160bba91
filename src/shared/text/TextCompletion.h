#pragma once
#include "rtl/text/Strings.h"
#include <optional>

// The text of an edit with its selection, or its caret where both ends are equal.
struct TEditText {
    std::wstring Text;
    size_t SelStart = 0, SelEnd = 0;
    bool operator==(const TEditText&) const = default;
};

// Completes what is typed at the end of the text by the first entry that goes on like it. The added part is selected,
// so typing overwrites it. Nothing: the character is typed as usual.
std::optional<TEditText> CompleteTyped(const TEditText&, wchar_t typed, const TLines& entries,
                                       bool caseSensitive = false);

// The next or former place where a word of the text begins, as in "Get|Item|Count": it accepts or gives back a word of
// the completion.
size_t NextWordStart(std::wstring_view text, size_t from);
size_t FormerWordStart(std::wstring_view text, size_t from);

// Several pasted lines as one, without the blanks that indent them.
std::wstring JoinPastedLines(std::wstring_view text);

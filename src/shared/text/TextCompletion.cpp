#include "shared/text/TextCompletion.h"
#include "rtl/text/Indents.h"
#include <algorithm>

std::optional<TEditText> CompleteTyped(const TEditText& edit, wchar_t typed, const TLines& entries,
                                       bool caseSensitive) {
    if (typed < ' ' || typed == 127 || edit.SelEnd != edit.Text.size()) return {};
    std::wstring begin = edit.Text.substr(0, edit.SelStart) + typed;
    auto goesOn = [&](std::wstring_view entry) {
        auto prefix = entry.substr(0, begin.size());
        return caseSensitive ? prefix == begin : SameText(prefix, begin);
    };
    auto entry = std::find_if(entries.begin(), entries.end(), goesOn);
    if (entry == entries.end()) return {};
    return TEditText{begin + entry->substr(begin.size()), begin.size(), entry->size()};
}

static bool StartsWord(wchar_t c) { return c < 'a' || c > 'z'; }

size_t NextWordStart(std::wstring_view text, size_t from) {
    from = std::min(from + 1, text.size());
    return size_t(std::find_if(text.begin() + from, text.end(), StartsWord) - text.begin());
}

size_t FormerWordStart(std::wstring_view text, size_t from) {
    if (from > 0) from--;
    while (from > 0 && !StartsWord(text[from]))
        from--;
    return from;
}

std::wstring JoinPastedLines(std::wstring_view text) {
    auto lines = SplitLines(text);
    if (lines.size() < 2) return std::wstring(text);
    auto joined = TrimRight(lines.front());
    for (size_t i = 1; i + 1 < lines.size(); i++)
        joined += L' ' + Trim(lines[i]);
    return joined + L' ' + lines.back().substr(LeadingWhiteSpaceCount(lines.back()));
}

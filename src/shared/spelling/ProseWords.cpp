#include "shared/spelling/ProseWords.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Letters.h"
#include <algorithm>

static bool IsWordChar(wchar_t c) { return IsIdentChar(c) && c != L'_'; }
static bool IsApostrophe(wchar_t c) { return c == L'\'' || c == L'\x2019'; }
static bool IsBlankChar(wchar_t c) { return c <= L' '; }

bool TProseWords::Next() {
    const auto former = Word();
    const size_t formerEnd = End;
    size_t at = End;
    while (at < Text.size()) {
        const size_t next = SkipOther(at);
        if (next == at && IsWordChar(Text[at])) break;
        at = std::max(next, at + 1);
    }
    Start = std::min(at, Text.size());
    End = EndOfWord(Start);
    IsRepeated = !former.empty() && IsIdentStart(former[0]) && IsBlank(Text.substr(formerEnd, Start - formerEnd)) &&
                 SameLetters(former, Word());
    return Start < Text.size();
}

// An apostrophe stands between letters; others are quotes.
size_t TProseWords::EndOfWord(size_t at) const {
    while (at < Text.size()) {
        const bool joins = IsApostrophe(Text[at]) && at + 1 < Text.size() && IsIdentStart(Text[at + 1]);
        if (!IsWordChar(Text[at]) && !joins) break;
        at++;
    }
    return at;
}

// The end of what begins there and isn't written in words.
size_t TProseWords::SkipOther(size_t at) const {
    const bool startsLine = !at || Text[at - 1] == L'\n';
    if (Options.IgnoreQuoted && startsLine && Text[at] == L'>') return std::min(Text.find(L'\n', at), Text.size());
    if (Options.IgnoreHTML && (Text[at] == L'<' || Text[at] == L'&')) return EndOfTag(at);
    const bool startsRun = !at || IsBlankChar(Text[at - 1]) || Text[at - 1] == L'>';
    return startsRun ? EndOfAddress(at) : at;
}

// A tag or an entity. With a tag of code ends what is between it and its closing one.
size_t TProseWords::EndOfTag(size_t at) const {
    if (Text[at] == L'&') {
        const size_t end = Text.find_first_of(L"; \r\n&<", at + 1);
        return end != Text.npos && Text[end] == L';' ? end + 1 : at;
    }
    const size_t end = Text.find_first_of(L"<>", at + 1);
    if (end == Text.npos || Text[end] != L'>' || IsBlankChar(Text[at + 1])) return at;
    for (std::wstring_view name : {L"code", L"c"}) {
        if (Text.substr(at + 1, end - at - 1) != name) continue;
        const size_t closing = Text.find(L"</" + std::wstring(name) + L">", end);
        if (closing != Text.npos) return closing;
    }
    return end + 1;
}

// Of a page, a person or a file: something without blanks that holds one of these marks.
size_t TProseWords::EndOfAddress(size_t at) const {
    size_t end = at;
    while (end < Text.size() && !IsBlankChar(Text[end]) && Text[end] != L'<')
        end++;
    const auto run = Text.substr(at, end - at);
    const bool isAddress = run.find(L"://") != run.npos || run.find_first_of(L"@\\") != run.npos;
    return isAddress ? end : at;
}

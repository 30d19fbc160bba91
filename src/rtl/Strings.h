#pragma once
#include "rtl/Text.h"
#include <vector>

// Plain lines are a std::vector<std::wstring>, and what works on lines takes that.
using TLines = std::vector<std::wstring>;
TLines SplitLines(std::wstring_view text);                                // at CR, LF and CR LF
std::wstring JoinLines(const TLines&, std::wstring_view end = L"\r\n");   // each line with its end
void TrimBlankLines(TLines&);                                             // at both ends

// Lines that are looked up: by their text, or as name=value. Settings and templates are kept in it.
class TStringList : public TLines {
public:
    using TLines::TLines;
    TStringList(TLines lines) : TLines(std::move(lines)) {}

    bool CaseSensitive = false;
    int IndexOf(std::wstring_view line) const;   // -1: not there
    int IndexOfName(std::wstring_view name) const;
    std::wstring Value(std::wstring_view name) const;                 // empty: not there
    void SetValue(std::wstring_view name, std::wstring_view value);   // an empty value removes the line

    std::wstring CommaText() const;   // one, "two words", "a ""quote"""
    void SetCommaText(std::wstring_view);

private:
    template <class F> int Find(F fits) const;
    bool Same(std::wstring_view a, std::wstring_view b) const { return CaseSensitive ? a == b : SameText(a, b); }
};

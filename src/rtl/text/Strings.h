#pragma once
#include "rtl/text/Text.h"
#include <cstdint>
#include <functional>
#include <vector>

// Plain lines are a std::vector<std::wstring>, and what works on lines takes that.
using TLines = std::vector<std::wstring>;
TLines SplitLines(std::wstring_view text);                                // at CR, LF and CR LF
std::wstring JoinLines(const TLines&, std::wstring_view end = L"\r\n");   // each line with its end
// The separator only between them
std::wstring JoinStrings(const TLines&, std::wstring_view separator, bool trimLines = false);
void TrimBlankLines(TLines&);   // at both ends
void TrimRightLines(TLines&);
void RemoveEmptyLines(TLines&);       // trims all others
void RemoveDuplicateLines(TLines&);   // whatever their case; the first ones stay
// From one place to another, trimmed at the right, and what stands before the start as blanks. All count from 0.
TLines CopyTextBlock(const TLines&, size_t startLine, size_t startColumn, size_t endLine, size_t endColumn);

// Items in one line: one,"two words","a ""quote""". Outside quotes blanks part items too.
TLines SplitDelimited(std::wstring_view text, wchar_t delimiter = ',', wchar_t quote = '"');
std::wstring JoinDelimited(const TLines&, wchar_t delimiter = ',', wchar_t quote = '"');

// Lines that are looked up by their text or as name=value, and that can stay sorted, each of them once. A bad index raises
// EStringListError.
class TStringList {
public:
    TStringList() = default;
    TStringList(TLines lines) : Lines(std::move(lines)) {}
    TStringList(std::initializer_list<std::wstring> lines) : Lines(lines) {}

    operator const TLines&() const { return Lines; }
    auto begin() const { return Lines.begin(); }
    auto end() const { return Lines.end(); }
    friend bool operator==(const TStringList& a, const TLines& b) { return a.Lines == b; }
    size_t size() const { return Lines.size(); }
    bool empty() const { return Lines.empty(); }
    int Count() const { return int(Lines.size()); }
    const std::wstring& operator[](int i) const { return Lines[Checked(i)]; }

    void Add(std::wstring line);   // as one line whatever it holds
    void Clear() { Lines.clear(); }
    void Assign(TLines lines);
    std::wstring Text() const { return JoinLines(Lines); }
    void SetText(std::wstring_view text) { Assign(SplitLines(text)); }

    int IndexOf(std::wstring_view line) const;                        // -1: not there
    std::wstring_view Name(int i) const;                              // up to the first "="; empty: the line has none
    std::wstring Value(std::wstring_view name) const;                 // what stands behind it; empty: not there
    void SetValue(std::wstring_view name, std::wstring_view value);   // an empty value removes the line

    void SetSorted(bool);
    void SetCaseSensitive(bool);   // for finding, names and sorting

private:
    size_t Checked(int i) const;
    void Sort();
    bool Find(std::wstring_view line, int& i) const;   // while sorted; false: i is where it belongs
    int IndexOfName(std::wstring_view name) const;
    int Compare(std::wstring_view a, std::wstring_view b) const { return Cased ? a.compare(b) : CompareText(a, b); }
    bool Same(std::wstring_view a, std::wstring_view b) const { return a.size() == b.size() && Compare(a, b) == 0; }

    TLines Lines;
    bool IsSorted = false, Cased = false;
};

#pragma once
#include "rtl/text/Strings.h"
#include <algorithm>
#include <span>

// The indentation of source lines: the characters up to code 32 that a line begins with. A tab reaches to the next column
// that the tab width divides.

size_t LeadingWhiteSpaceCount(std::wstring_view line);
std::wstring ExpandLeadingTabs(std::wstring_view line, int tabWidth);
// Into tabs and blanks, or blanks alone
std::wstring ConvertIndent(std::wstring_view line, int tabWidth, bool useTabs);
int IndentColumns(std::wstring_view line, int tabWidth);
inline std::wstring Spaces(int count) { return std::wstring(size_t(std::max(count, 0)), L' '); }

// All lines, or some of them: IndentLines(std::span(lines).subspan(from, count), 2)
using TLineSpan = std::span<std::wstring>;
void ConvertIndentLines(TLineSpan, int tabWidth, bool useTabs);
void IndentLines(TLineSpan, int count);                  // those that are not empty
void OutdentLines(TLineSpan, int count, int tabWidth);   // as far as they are indented; no other line loses its tabs
int MinIndent(std::span<const std::wstring>, int tabWidth);   // of the lines that are not blank
void RemoveCommonIndent(TLineSpan, int tabWidth);

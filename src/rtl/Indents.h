#pragma once
#include "rtl/Strings.h"
#include <algorithm>

// The indentation of source lines: the characters up to code 32 that a line begins with. A tab reaches to the next column
// that the tab width divides.

size_t LeadingWhiteSpaceCount(std::wstring_view line);
std::wstring ExpandLeadingTabs(std::wstring_view line, int tabWidth);
std::wstring ConvertIndent(std::wstring_view line, int tabWidth, bool useTabs);   // into tabs and blanks, or blanks alone
int IndentColumns(std::wstring_view line, int tabWidth);
inline std::wstring Spaces(int count) { return std::wstring(size_t(std::max(count, 0)), L' '); }

void ConvertIndentLines(TLines&, int tabWidth, bool useTabs);
void IndentLines(TLines&, int count);   // those that are not empty
void OutdentLines(TLines&, int count, int tabWidth);
int MinIndent(const TLines&, int tabWidth);   // of the lines that are not blank
void RemoveCommonIndent(TLines&, int tabWidth);

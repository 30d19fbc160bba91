#include "rtl/text/Indents.h"
#include <algorithm>
#include <climits>

size_t LeadingWhiteSpaceCount(std::wstring_view line) {
    return size_t(std::find_if(line.begin(), line.end(), [](wchar_t c) { return c > L' '; }) - line.begin());
}

std::wstring ExpandLeadingTabs(std::wstring_view line, int tabWidth) {
    auto indent = line.substr(0, LeadingWhiteSpaceCount(line));
    if (indent.find(L'\t') == indent.npos) return std::wstring(line);
    std::wstring blanks;
    size_t width = size_t(std::max(tabWidth, 1));
    for (wchar_t c : indent)
        blanks.append(c == L'\t' ? width - blanks.size() % width : 1, L' ');
    return blanks.append(line.substr(indent.size()));
}

std::wstring ConvertIndent(std::wstring_view line, int tabWidth, bool useTabs) {
    auto text = ExpandLeadingTabs(line, tabWidth);
    if (!useTabs) return text;
    size_t blanks = std::min(text.size(), text.find_first_not_of(L' '));
    size_t width = size_t(std::max(tabWidth, 1));
    return std::wstring(blanks / width, L'\t').append(blanks % width, L' ').append(text, blanks);
}

int IndentColumns(std::wstring_view line, int tabWidth) {
    int width = std::max(tabWidth, 1), columns = 0;
    for (wchar_t c : line.substr(0, LeadingWhiteSpaceCount(line)))
        columns += c == L'\t' ? width - columns % width : 1;
    return columns;
}

void ConvertIndentLines(TLineSpan lines, int tabWidth, bool useTabs) {
    for (auto& line : lines)
        line = ConvertIndent(line, tabWidth, useTabs);
}

void IndentLines(TLineSpan lines, int count) {
    if (count < 0) throw EAbort();
    for (auto& line : lines)
        if (!line.empty()) line.insert(0, size_t(count), L' ');
}

void OutdentLines(TLineSpan lines, int count, int tabWidth) {
    if (count < 0) throw EAbort();
    for (auto& line : lines)
        if (int columns = std::min(count, IndentColumns(line, tabWidth)))
            line = ExpandLeadingTabs(line, tabWidth).substr(size_t(columns));
}

int MinIndent(std::span<const std::wstring> lines, int tabWidth) {
    int least = INT_MAX;
    for (auto& line : lines)
        if (!IsBlank(line)) least = std::min(least, IndentColumns(line, tabWidth));
    return least == INT_MAX ? 0 : least;
}

void RemoveCommonIndent(TLineSpan lines, int tabWidth) { OutdentLines(lines, MinIndent(lines, tabWidth), tabWidth); }

#include "rtl/text/Strings.h"
#include "rtl/text/Letters.h"
#include <algorithm>
#include <set>

TLines SplitLines(std::wstring_view text) {
    TLines lines;
    while (!text.empty()) {
        size_t end = std::min(text.size(), text.find_first_of(L"\r\n"));
        lines.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(text.size(), end + (text.substr(end).starts_with(L"\r\n") ? 2 : 1)));
    }
    return lines;
}

std::wstring JoinLines(const TLines& lines, std::wstring_view end) {
    size_t size = 0;
    for (auto& line : lines)
        size += line.size() + end.size();
    std::wstring text;
    text.reserve(size);
    for (auto& line : lines) {
        text += line;
        text += end;
    }
    return text;
}

std::wstring JoinStrings(const TLines& lines, std::wstring_view separator, bool trimLines) {
    std::wstring text;
    for (auto& line : lines) {
        if (&line != lines.data()) text += separator;
        text += trimLines ? TrimView(line) : line;
    }
    return text;
}

void TrimBlankLines(TLines& lines) {
    auto full = [](auto& line) { return !IsBlank(line); };
    lines.erase(std::find_if(lines.rbegin(), lines.rend(), full).base(), lines.end());
    lines.erase(lines.begin(), std::find_if(lines.begin(), lines.end(), full));
}

void TrimRightLines(TLines& lines) {
    for (auto& line : lines)
        line.resize(TrimRightView(line).size());
}

void RemoveEmptyLines(TLines& lines) {
    for (auto& line : lines)
        line = Trim(line);
    std::erase(lines, L"");
}

void RemoveDuplicateLines(TLines& lines) {
    auto less = [](auto& a, auto& b) { return CompareLetters(a, b) < 0; };
    std::set<std::wstring, decltype(less)> seen;
    std::erase_if(lines, [&](auto& line) { return !seen.insert(line).second; });
}

TLines CopyTextBlock(const TLines& lines, size_t startLine, size_t startColumn, size_t endLine, size_t endColumn) {
    TLines block;
    auto addFull = [&](std::wstring_view line) {
        if (!IsBlank(line)) block.emplace_back(TrimRightView(line));
    };
    auto first = lines.at(startLine).substr(0, endLine == startLine ? endColumn : std::wstring::npos);
    std::fill_n(first.begin(), std::min(startColumn, first.size()), L' ');
    addFull(first);
    for (size_t i = startLine + 1; i < endLine; i++)
        block.push_back(lines.at(i));
    if (endLine > startLine) addFull(std::wstring_view(lines.at(endLine)).substr(0, endColumn));
    return block;
}

// Takes the item in quotes with which the text begins; within it, two quotes are one.
static std::wstring TakeQuoted(std::wstring_view& text) {
    const wchar_t quote = text[0];
    std::wstring item;
    text.remove_prefix(1);
    while (!text.empty()) {
        wchar_t c = text[0];
        text.remove_prefix(1);
        if (c == quote) {
            if (!text.starts_with(quote)) break;
            text.remove_prefix(1);
        }
        item += c;
    }
    return item;
}

TLines SplitDelimited(std::wstring_view text, wchar_t delimiter, wchar_t quote) {
    TLines items;
    auto skipBlanks = [&] {
        while (!text.empty() && text[0] <= ' ' && text[0] != delimiter)
            text.remove_prefix(1);
    };
    for (skipBlanks(); !text.empty();) {
        if (text[0] == quote) {
            items.push_back(TakeQuoted(text));
        } else {
            size_t end = 0;
            while (end < text.size() && text[end] > ' ' && text[end] != delimiter)
                end++;
            items.emplace_back(text.substr(0, end));
            text.remove_prefix(end);
        }
        skipBlanks();
        if (text.starts_with(delimiter)) {
            text.remove_prefix(1);
            skipBlanks();
            if (text.empty()) items.emplace_back();
        }
    }
    return items;
}

std::wstring JoinDelimited(const TLines& items, wchar_t delimiter, wchar_t quote) {
    if (items.size() == 1 && items[0].empty()) return {quote, quote};   // else it would read as no item
    std::wstring text;
    for (auto& item : items) {
        if (&item != items.data()) text += delimiter;
        if (std::none_of(item.begin(), item.end(),
                         [&](wchar_t c) { return c <= ' ' || c == delimiter || c == quote; })) {
            text += item;
            continue;
        }
        text += quote;
        for (wchar_t c : item)
            text.append(c == quote ? 2 : 1, c);
        text += quote;
    }
    return text;
}

size_t TStringList::Checked(int i) const {
    if (i >= 0 && i < Count()) return size_t(i);
    throw EStringListError(L"List index out of bounds (" + std::to_wstring(i) + L")");
}

void TStringList::Add(std::wstring line) {
    int i = Count();
    if (IsSorted && Find(line, i)) return;
    Lines.insert(Lines.begin() + i, std::move(line));
}

void TStringList::Assign(TLines lines) {
    Lines = std::move(lines);
    if (IsSorted) Sort();
}

void TStringList::Sort() {
    std::ranges::stable_sort(Lines, [this](auto& a, auto& b) { return Compare(a, b) < 0; });
    const auto same = [this](auto& a, auto& b) { return Same(a, b); };
    Lines.erase(std::unique(Lines.begin(), Lines.end(), same), Lines.end());
}

void TStringList::SetSorted(bool sorted) {
    if (sorted && !IsSorted) Sort();
    IsSorted = sorted;
}

void TStringList::SetCaseSensitive(bool cased) {
    if (cased == Cased) return;
    Cased = cased;
    if (IsSorted) Sort();
}

bool TStringList::Find(std::wstring_view line, int& i) const {
    auto at = std::lower_bound(Lines.begin(), Lines.end(), line,
                               [this](auto& a, auto& b) { return Compare(a, b) < 0; });
    i = int(at - Lines.begin());
    return at != Lines.end() && Same(*at, line);
}

int TStringList::IndexOf(std::wstring_view line) const {
    if (int i; IsSorted) return Find(line, i) ? i : -1;
    auto at = std::find_if(Lines.begin(), Lines.end(), [&](auto& l) { return Same(l, line); });
    return at == Lines.end() ? -1 : int(at - Lines.begin());
}

int TStringList::IndexOfName(std::wstring_view name) const {
    auto named = [&](std::wstring_view line) {
        return line.size() > name.size() && line[name.size()] == '=' && Same(line.substr(0, name.size()), name);
    };
    if (name.find('=') != name.npos) return -1;
    const auto at = std::ranges::find_if(Lines, named);
    return at == Lines.end() ? -1 : int(at - Lines.begin());
}

std::wstring_view TStringList::Name(int i) const {
    std::wstring_view line = (*this)[i];
    size_t end = line.find('=');
    return line.substr(0, end == line.npos ? 0 : end);
}

std::wstring TStringList::Value(std::wstring_view name) const {
    const int i = IndexOfName(name);
    return i < 0 ? std::wstring() : (*this)[i].substr(name.size() + 1);
}

void TStringList::SetValue(std::wstring_view name, std::wstring_view value) {
    const int i = IndexOfName(name);
    const std::wstring line = std::wstring(name) + L'=' + std::wstring(value);
    if (i >= 0 && !value.empty() && !IsSorted) {
        Lines[size_t(i)] = line;
        return;
    }
    if (i >= 0) Lines.erase(Lines.begin() + i);
    if (!value.empty()) Add(line);
}

#include "rtl/Strings.h"
#include <algorithm>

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
    std::wstring text;
    for (auto& line : lines) (text += line) += end;
    return text;
}

void TrimBlankLines(TLines& lines) {
    auto full = [](auto& line) { return !Trim(line).empty(); };
    lines.erase(std::find_if(lines.rbegin(), lines.rend(), full).base(), lines.end());
    lines.erase(lines.begin(), std::find_if(lines.begin(), lines.end(), full));
}

template <class F> int TStringList::Find(F fits) const {
    auto at = std::find_if(begin(), end(), fits);
    return at == end() ? -1 : int(at - begin());
}

int TStringList::IndexOf(std::wstring_view text) const {
    return Find([&](auto& line) { return Same(line, text); });
}

int TStringList::IndexOfName(std::wstring_view name) const {
    return Find([&](auto& line) {
        size_t end = line.find(L'=');
        return end != line.npos && Same(std::wstring_view(line).substr(0, end), name);
    });
}

std::wstring TStringList::Value(std::wstring_view name) const {
    int i = IndexOfName(name);
    return i < 0 ? L"" : at(i).substr(name.size() + 1);
}

void TStringList::SetValue(std::wstring_view name, std::wstring_view value) {
    int i = IndexOfName(name);
    if (value.empty()) {
        if (i >= 0) erase(begin() + i);
        return;
    }
    if (i < 0) i = int(size()), emplace_back();
    at(i) = std::wstring(name) + L'=' + std::wstring(value);
}

std::wstring TStringList::CommaText() const {
    std::wstring text;
    for (auto& line : *this) {
        if (&line != data()) text += L',';
        bool plain = std::none_of(line.begin(), line.end(), [](wchar_t c) { return c <= ' ' || c == ',' || c == '"'; });
        if (plain && !line.empty()) {
            text += line;
            continue;
        }
        text += L'"';
        for (wchar_t c : line) text.append(c == '"' ? 2 : 1, c);
        text += L'"';
    }
    return text;
}

void TStringList::SetCommaText(std::wstring_view text) {
    clear();
    auto skipBlanks = [&] {
        while (!text.empty() && text[0] <= ' ') text.remove_prefix(1);
    };
    for (skipBlanks(); !text.empty();) {
        auto& line = emplace_back();
        if (text[0] == '"') {
            for (text.remove_prefix(1); !text.empty(); text.remove_prefix(1)) {
                if (text[0] == '"' && !(text.remove_prefix(1), text.starts_with(L'"'))) break;
                line += text[0];
            }
        } else
            for (; !text.empty() && text[0] > ' ' && text[0] != ','; text.remove_prefix(1)) line += text[0];
        skipBlanks();
        if (text.starts_with(L',')) {
            text.remove_prefix(1);
            skipBlanks();
            if (text.empty()) emplace_back();
        }
    }
}

#include "rtl/text/Words.h"
#include "rtl/text/Chars.h"
#include <algorithm>

TWordAt WordAt(std::wstring_view line, size_t column) {
    size_t start = std::min(column, line.size());
    if (start == line.size() || !IsIdentChar(line[start])) {
        size_t before = start;
        while (before && !IsIdentChar(line[before - 1]))
            before--;
        if (before)
            start = before - 1;
        else
            while (start < line.size() && !IsIdentChar(line[start]))
                start++;
    }
    size_t end = start;
    while (start && IsIdentChar(line[start - 1]))
        start--;
    while (end < line.size() && IsIdentChar(line[end]))
        end++;
    return {start, line.substr(start, end - start)};
}

std::vector<std::wstring_view> SplitWords(std::wstring_view text, std::wstring_view separators) {
    std::vector<std::wstring_view> words;
    size_t begin = text.find_first_not_of(separators);
    while (begin != text.npos) {
        size_t end = std::min(text.size(), text.find_first_of(separators, begin));
        words.push_back(text.substr(begin, end - begin));
        begin = text.find_first_not_of(separators, end);
    }
    return words;
}

std::wstring EncodeLineBreaks(std::wstring_view text) {
    std::wstring line;
    for (wchar_t c : text) {
        if (c == L'\n')
            line += L"\\L";
        else if (c == L'\r')
            line += L"\\N";
        else if (c == L'\\')
            line += L"\\\\";
        else
            line += c;
    }
    return line;
}

std::wstring DecodeLineBreaks(std::wstring_view line) {
    std::wstring text;
    for (size_t i = 0; i < line.size(); i++) {
        wchar_t c = line[i];
        if (c == L'\\' && i + 1 < line.size()) {
            c = line[++i];
            if (c == L'L')
                c = L'\n';
            else if (c == L'N')
                c = L'\r';
        }
        text += c;
    }
    return text;
}

std::wstring EscapeCStyle(std::wstring_view text) {
    std::wstring code;
    for (size_t i = 0; i < text.size(); i++) {
        wchar_t c = text[i];
        if (c == L'\r' && i + 1 < text.size() && text[i + 1] == L'\n') continue;
        if (c == L'\r') c = L'\n';
        static constexpr std::wstring_view plain = L"\t\n\"'\\", escaped = L"tn\"'\\";
        size_t at = plain.find(c);
        if (c == 0)
            code += L"\\0";
        else if (at == plain.npos)
            code += c;
        else
            code += {L'\\', escaped[at]};
    }
    return code;
}

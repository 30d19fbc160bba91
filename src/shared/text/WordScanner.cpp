#include "shared/text/WordScanner.h"
#include <algorithm>

TCharSet TCharSet::UpTo(wchar_t last) {
    TCharSet set(L"");
    for (int c = 0; c <= last; c++)
        set.Codes.set(size_t(c));
    return set;
}

int TWordScanner::Scan(std::wstring_view text) {
    Found.clear();
    auto isDelimiter = [this](wchar_t c) { return Delimiters.Has(c); };
    for (size_t i = 0; i < text.size();) {
        if (isDelimiter(text[i])) {
            if (EmptyWords) Found.push_back(text.substr(i, 0));
            i++;
        } else if (QuoteChar && text[i] == QuoteChar) {
            auto word = text.substr(i + 1, text.find(QuoteChar, i + 1) - i - 1);
            bool pair = word.empty() && i + 1 < text.size();   // "" is no word
            if (!pair) Found.push_back(word);
            i += word.size() + 2;
        } else {
            auto end = std::find_if(text.begin() + std::ptrdiff_t(i), text.end(), isDelimiter);
            Found.push_back(text.substr(i, size_t(end - text.begin()) - i));
            i += Found.back().size() + 1;
        }
    }
    if (EmptyWords && !text.empty() && isDelimiter(text.back())) Found.push_back(text.substr(text.size()));
    return int(Found.size());
}

std::wstring TWordScanner::JoinWords(size_t from, size_t to, std::wstring_view separator, bool trimWords) const {
    std::wstring text;
    for (size_t i = from; i <= to && i < Found.size(); i++) {
        if (i > from) text += separator;
        text += trimWords ? TrimView(Found[i]) : Found[i];
    }
    return text;
}

TLines SplitToStrings(std::wstring_view text, const TCharSet& delimiters) {
    TWordScanner scanner{delimiters, 0, true};
    scanner.Scan(text);
    return {scanner.Words().begin(), scanner.Words().end()};
}

std::wstring JoinWithDelimiter(const TLines& lines, wchar_t delimiter) {
    return lines == TLines{L""} ? L"\"\"" : JoinStrings(lines, {&delimiter, 1});
}

#include "sourcemodel/tokens/PascalTokenizer.h"
#include <array>

static constexpr TSymbolPairs PascalPairs = L".. := <= <> >=";

TTokenKind TPascalTokenizer::ScanToken() {
    wchar_t c = Here.At[0], next = Here.At[1];
    if (IsIdentStart(c) || (c == '&' && IsIdentStart(next))) {
        Here.At++;
        TakeAll(chLetter | chDigit);
        return tkWord;
    }
    switch (c) {
    case '\'':
    case '#': return String();
    case '{': return Comment(1, L"}");
    case '(':
        if (next == '*') return Comment(2, L"*)");
        break;
    case '/':
        if (next == '/') return TakeLine(tkComment);
        break;
    }
    if (c == '$' || IsA(c, chDigit)) return Number();
    Here.At += PascalPairs.Has(c, next) ? 2 : 1;
    return tkSymbol;
}

// Ends right behind the last one, not behind blanks: what a word means can depend on the character before it.
bool TPascalTokenizer::PassOperators() {
    static constexpr auto isOperator = [] {   // "/" may begin a comment
        std::array<bool, 128> is{};
        for (char c : std::string_view("()*+,-.:;<=>@^"))
            is[size_t(c)] = true;
        return is;
    }();
    const wchar_t* const from = Here.At;
    for (const wchar_t* at = from;; Here.At = at) {
        while (*at == ' ')
            at++;
        if (unsigned(*at) >= 128 || !isOperator[size_t(*at)] || (*at == '(' && at[1] == '*')) return Here.At != from;
        at++;
    }
}

TTokenKind TPascalTokenizer::Comment(size_t opener, std::wstring_view closer) {
    Here.At += opener;
    return TakeUntil(closer, *Here.At == '$' ? tkDirective : tkComment);
}

TTokenKind TPascalTokenizer::Number() {
    if (Take('$'))
        TakeAll(chHex);
    else {
        TakeAll(chDigit);
        if (*Here.At == '.' && IsA(Here.At[1], chDigit)) {   // "1..9" is a range
            Here.At++;
            TakeAll(chDigit);
        }
        if (TakeAny(L"eE")) {
            Take('-');
            TakeAll(chDigit);
        }
    }
    return SeparateNumbers ? tkNumber : tkWord;
}

TTokenKind TPascalTokenizer::String() {
    for (;;)
        if (Take('#'))
            TakeAll(Take('$') ? chHex : chDigit);
        else if (Take('\'')) {
            for (; !Take('\''); Here.At++)
                if (AtLineEnd()) return tkInvalid;
        } else
            return tkString;
}

#pragma once
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>
#include <array>

// What all searches take for a word: a run of identifier characters. So 0x1F is one, and what follows the "@" of "@class".
template <class F> void ForEachRun(std::wstring_view code, F&& visit) {
    // A branch for each letter would cost twice the time, as nobody can foresee where a word ends. So the edges are noted
    // without one, for some letters at a time.
    constexpr std::ptrdiff_t atATime = 512;
    std::array<const wchar_t*, atATime + 1> edges;   // in turn where a word begins and where it ends
    size_t count = 0;
    bool inWord = false;
    const wchar_t* at = code.data();
    const wchar_t* const end = at + code.size();
    while (at != end) {
        for (const wchar_t* const stop = at + std::min(atATime, end - at); at != stop; at++) {
            const bool isIdent = IsIdentChar(*at);
            edges[count] = at;
            count += isIdent != inWord;
            inWord = isIdent;
        }
        for (size_t i = 1; i < count; i += 2)
            visit(std::wstring_view(edges[i - 1], edges[i]));
        if (inWord) edges[0] = edges[count - 1];
        count = inWord;
    }
    if (inWord) visit(std::wstring_view(edges[0], end));
}

// The words are views into the text. In a language, those in comments, strings and directives are left out; code that can't
// be read counts, as a word too many does less harm than one too few.
template <class F>
void ForEachWord(const std::wstring& text, TSourceLanguageKind language, F&& visit, TTokenKinds alsoSkipped = {}) {
    if (language == lanUndefined) return ForEachRun(text, visit);
    auto tokenizer = CreateCodeTokenizer(text, language);
    tokenizer->SkipKinds = TTokenKinds{tkComment, tkDirective, tkString, tkSymbol} + alsoSkipped;
    while (tokenizer->NextToken() != tkEnd)
        ForEachRun(tokenizer->TokenText(), visit);
}

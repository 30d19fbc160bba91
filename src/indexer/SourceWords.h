#pragma once
#include "sourcemodel/tokens/CodeText.h"

// What all searches take for a word: a run of identifier characters. So 0x1F is one, and what follows the "@" of "@class".
template <class F> void ForEachRun(std::wstring_view code, F&& visit) {
    const wchar_t* at = code.data();
    const wchar_t* const end = at + code.size();
    for (;;) {
        while (at != end && !IsIdentChar(*at))
            at++;
        if (at == end) return;
        const wchar_t* const start = at;
        while (at != end && IsIdentChar(*at))
            at++;
        visit(std::wstring_view(start, size_t(at - start)));
    }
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

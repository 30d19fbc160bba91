#include "sourcemodel/tokens/Tokenizers.h"
#include "rtl/text/Format.h"
#include <algorithm>

bool TCursor::FirstOnLine() const {
    return std::all_of(LineStart, At, [](wchar_t c) { return IsA(c, chBlank | chStop); });
}

TLWBaseTokenizer::TLWBaseTokenizer(const std::wstring& text) : Text(text.data()), Limit(Text + text.size()) {
    Before = Start = Here = {Text, 1, Text};
}

inline void TLWBaseTokenizer::Advance() {
    wchar_t c = *Here.At++;
    if (c == '\n' || (c == '\r' && *Here.At != '\n')) {
        Here.Line++;
        Here.LineStart = Here.At;
    }
}

TTokenKind TLWBaseTokenizer::ReadToken() {
    TakeAll(chBlank);
    while (IsA(*Here.At, chStop) && Here.At != Limit) {
        Advance();
        TakeAll(chBlank);
    }
    Start = Here;
    TokenKind = Here.At == Limit ? tkEnd : ScanToken();
    if (TokenKind == tkInvalid && !AllowInvalid) throw ETokenError(L"Invalid token");
    if (TokenKind == tkEnd && RaiseAtEnd) throw ENoMoreTokens(L"Tokenizer: No more tokens");
    return TokenKind;
}

TTokenKind TLWBaseTokenizer::NextToken() {
    TTokenKinds skipped = SkipKinds - TTokenKinds{tkEnd, tkInvalid};
    Before = Here;
    while (skipped.Has(ReadToken())) {}
    return TokenKind;
}

bool TLWBaseTokenizer::ReadDottedName(std::wstring& name) {
    name.clear();
    for (;; name += L'.') {
        if (!NextIsIdent()) return false;
        name += TokenText();
        if (!NextIsSymbol(L".")) return true;
    }
}

std::wstring_view TLWBaseTokenizer::CurrentLine() const {
    const auto isBreak = [](wchar_t c) { return c == '\r' || c == '\n'; };
    return {Start.LineStart, std::find_if(Start.LineStart, Limit, isBreak)};
}

void TLWBaseTokenizer::GotoLine(int line, int column) {
    if (line < 0) throw EError(L"Illegal Line number");
    if (line < Here.Line) Here = {Text, 1, Text};
    Here.At = Here.LineStart;
    while (Here.Line < line && Here.At != Limit)
        Advance();
    if (Here.Line < line) throw ENoMoreTokens(Format(L"Tokenizer: Unable to locate line %d", line));
    while (Here.Column() < column && !AtLineEnd())
        Here.At++;
    Before = Start = Here;
}

bool TLWBaseTokenizer::TakeAny(const wchar_t* chars) {
    for (; *chars; chars++)
        if (Take(*chars)) return true;
    return false;
}

TTokenKind TLWBaseTokenizer::TakeLine(TTokenKind kind) {
    while (!AtLineEnd())
        Here.At++;
    return kind;
}

bool TLWBaseTokenizer::TakeLineBreak() {
    TakeLine(tkEnd);
    for (int line = Here.Line; Here.Line == line; Advance())
        if (Here.At == Limit) return false;
    return true;
}

TTokenKind TLWBaseTokenizer::TakeUntil(std::wstring_view closer, TTokenKind kind) {
    for (; Here.At != Limit; Advance())
        if (*Here.At == closer[0] && (closer.size() == 1 || Here.At[1] == closer[1])) {
            Here.At += closer.size();
            return kind;
        }
    return tkInvalid;
}

TTokenKind TPlainTextTokenizer::ScanToken() {
    if (SeparateNumbers && *Here.At == '.' && IsA(Here.At[1], chDigit)) {
        Here.At++;
        TakeAll(chDigit);
        return tkNumber;
    }
    if (SeparateNumbers && IsA(*Here.At, chDigit)) {
        TakeAll(chDigit);
        return !Take('.') || TakeAll(chDigit) ? tkNumber : tkInvalid;
    }
    if (TakeAll(chLetter | chDigit)) return tkWord;
    Here.At++;
    return tkSymbol;
}

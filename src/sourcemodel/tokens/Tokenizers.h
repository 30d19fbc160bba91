#pragma once
#include "rtl/settings/Enums.h"
#include "rtl/text/Chars.h"
#include "shared/EngineDefs.h"

enum TTokenKind : uint8_t {
    tkEnd,
    tkWord,
    tkComment,
    tkDirective,
    tkString,
    tkSymbol,
    tkNumber,
    tkReserved,
    tkInvalid
};
using TTokenKinds = TSet<TTokenKind>;
inline constexpr TTokenKinds NoCode{tkComment, tkDirective};

struct ETokenError : EError {
    using EError::EError;
};
struct ENoMoreTokens : ETokenError {
    using ETokenError::ETokenError;
};

// A place in a text. Lines and columns count from 1.
struct TCursor {
    const wchar_t* LineStart;
    int Line;
    const wchar_t* At;   // last: it changes all the time, and copying it with its neighbour in one piece would stall
    int Column() const { return int(std::min<ptrdiff_t>(At - LineStart, INT32_MAX - 1)) + 1; }
    bool FirstOnLine() const;   // only blanks stand before it
};
inline std::wstring_view TextBetween(const TCursor& from, const TCursor& to) {
    return {from.At, size_t(to.At - from.At)};
}

// The current token. To look ahead, keep a copy and go back to it.
struct TTokenPlace {
    TTokenKind TokenKind = tkEnd;
    TCursor Before, Start, Here;   // behind the token before it, at its first character, behind it
};

// Reads a text token by token. Tokens are views into the text, however many lines they have; so marking code is keeping
// a cursor, and its one-line form is made when somebody wants it (CodeText.h).
class TLWBaseTokenizer : public TTokenPlace {
public:
    explicit TLWBaseTokenizer(const std::wstring& text);
    explicit TLWBaseTokenizer(std::wstring&&) = delete;   // the text must outlive its tokens
    virtual ~TLWBaseTokenizer() = default;

    virtual TTokenKind NextToken();   // the next one of a kind that is not in SkipKinds
    std::wstring_view TokenText() const { return TextBetween(Start, Here); }
    bool Is(wchar_t symbol) const { return TokenKind == tkSymbol && *Start.At == symbol && Here.At == Start.At + 1; }
    bool IsAny(std::wstring_view symbols) const {   // one of these characters
        return TokenKind == tkSymbol && Here.At == Start.At + 1 && symbols.find(*Start.At) != symbols.npos;
    }
    bool TokenIsSymbol(std::wstring_view symbol) const { return TokenKind == tkSymbol && TokenText() == symbol; }
    bool NextIsIdent() { return NextToken() == tkWord; }
    bool NextIsSymbol(std::wstring_view symbol) {
        NextToken();
        return TokenIsSymbol(symbol);
    }
    bool ReadDottedName(std::wstring& name);   // A.B.C and the token behind it; false: an identifier is missing

    int GetLineNr() const { return Start.Line; }
    int GetTokenPos() const { return Start.Column(); }
    std::wstring_view CurrentLine() const;                    // in which the token begins
    size_t GetTextOffset() const { return Here.At - Text; }   // of the character behind the token, from 0

    void GotoLine(int line, int column = 1);   // the next token is the first one from there on
    void GoBack(const TTokenPlace& place) { TTokenPlace::operator=(place); }

    TTokenKinds SkipKinds;          // the end and invalid tokens are never skipped
    bool SeparateNumbers = false;   // off: in Pascal numbers are words, in C# each digit is a symbol
    bool AllowInvalid = false;      // off: an invalid token raises ETokenError
    bool RaiseAtEnd = false;

protected:
    TTokenKind ReadToken();               // the next one of any kind
    virtual TTokenKind ScanToken() = 0;   // moves Here behind the token that begins there

    bool Take(wchar_t c) { return *Here.At == c && Here.At++; }
    bool TakeAny(const wchar_t* chars);
    bool TakeAll(int classes) {
        auto from = Here.At;
        while (IsA(*Here.At, classes))
            Here.At++;
        return Here.At != from;
    }
    TTokenKind TakeLine(TTokenKind kind);   // the rest of the line
    TTokenKind TakeUntil(std::wstring_view closer, TTokenKind kind);
    bool TakeLineBreak();   // to the start of the next line; false: there is none
    bool AtLineEnd() const { return IsA(*Here.At, chStop) && (*Here.At || Here.At == Limit); }

private:
    void Advance();   // by one character of any kind

    const wchar_t* Text;
    const wchar_t* Limit;   // a zero stands there, which ends every run of a class
};

// The symbols of two characters, looked up by the first one.
struct TSymbolPairs {
    wchar_t Seconds[128][4]{};
    constexpr TSymbolPairs(const wchar_t* pairs) {
        for (; *pairs; pairs += pairs[2] ? 3 : 2) {
            wchar_t* second = Seconds[pairs[0]];
            while (*second)
                second++;
            *second = pairs[1];
        }
    }
    bool Has(wchar_t first, wchar_t second) const {
        if (unsigned(first) >= 128) return false;
        for (const wchar_t* s = Seconds[first]; *s; s++)
            if (*s == second) return true;
        return false;
    }
};

// Text of no particular language: words and symbols of one character. Words contain digits, and begin with them.
class TPlainTextTokenizer final : public TLWBaseTokenizer {
public:
    using TLWBaseTokenizer::TLWBaseTokenizer;

private:
    TTokenKind ScanToken() override;
};

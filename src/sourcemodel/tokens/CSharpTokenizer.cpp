#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "sourcemodel/tokens/Unfinished.h"

static constexpr TSymbolPairs CSharpPairs = L"&& &= ++ += -- -= -> ?? || |= :: << <= >> >= != %= *= /= == ^=";

TTokenKind TCSharpTokenizer::ScanToken() {
    wchar_t c = Here.At[0], next = Here.At[1];
    if (IsIdentStart(c) || (c == '@' && IsIdentStart(next))) {
        Here.At++;
        TakeAll(chLetter | chDigit);
        return tkWord;
    }
    switch (c) {
    case '"':
    case '\'': return String(c);
    case '#': return TakeLine(tkDirective);
    case '@':
        if (next == '"') return VerbatimString();
        break;
    case '/':
        if (next == '/') return TakeLine(tkComment);
        if (next == '*') {
            Here.At += 2;
            if (TakeUntil(L"*/", tkComment) == tkInvalid) return tkInvalid;
            if (!HoldsOpener(TextBetween(Start, Here))) return tkComment;
            HasDoubtfulComment = true;
            if (!EndsDoubtfulComments) return tkComment;
            Here = Start;
            return TakeLine(tkInvalid);
        }
    }
    if (SeparateNumbers && IsA(c == '.' ? next : c, chDigit)) return Number();
    bool pair = CSharpPairs.Has(c, next) && (c != ':' || Version >= 2);
    Here.At += pair ? 2 : 1;
    if (pair && next == c && (c == '<' || c == '>')) Take('=');
    return tkSymbol;
}

// 10UL, 0x1F, .5f, 1.5e-3; one that stops halfway is invalid.
TTokenKind TCSharpTokenizer::Number() {
    bool real = Take('.'), hex = false;
    TakeAll(chDigit);
    const bool memberFollows = *Here.At == '.' && IsIdentStart(Here.At[1]);   // 5.ToString()
    if (!real && !memberFollows && Take('.')) {
        real = true;
        if (!TakeAll(chDigit)) return tkInvalid;
    } else if (!real && Here.At == Start.At + 1 && TakeAny(L"xX")) {
        hex = true;
        if (!TakeAll(chHex)) return tkInvalid;
    }
    if (!hex && TakeAny(L"eE")) {
        real = true;
        TakeAny(L"+-");
        if (!TakeAll(chDigit)) return tkInvalid;
    }
    if (!hex && TakeAny(L"dDfFmM")) return tkNumber;
    auto suffix = Here.At;
    if (TakeAny(L"lL"))
        TakeAny(L"uU");
    else if (TakeAny(L"uU"))
        TakeAny(L"lL");
    if (!real || Here.At == suffix) return tkNumber;
    Here.At = suffix;
    return tkInvalid;
}

TTokenKind TCSharpTokenizer::String(wchar_t quote) {
    for (Here.At++; !AtLineEnd(); Here.At++) {
        if (Take(quote)) return tkString;
        if (Take('\\') && AtLineEnd()) break;
    }
    return tkInvalid;
}

TTokenKind TCSharpTokenizer::VerbatimString() {
    Here.At++;
    do {
        Here.At++;
        if (TakeUntil(L"\"", tkString) == tkInvalid) return tkInvalid;
    } while (*Here.At == '"');   // two quotes stand for one
    if (Here.Line == Start.Line || !LeavesStringOpen(Here.At)) return tkString;
    Here = Start;
    return TakeLine(tkInvalid);
}

static uint64_t ValueOf(std::wstring_view digits, bool isHex) {
    uint64_t value = 0;
    for (wchar_t c : digits.substr(isHex ? 2 : 0))
        value = value * (isHex ? 16 : 10) + uint64_t(c <= '9' ? c - '0' : (c | 32) - 'a' + 10);
    return value;
}

// The first one that holds it
static TCSharpNumberType IntegerType(uint64_t value, bool isLong, bool isUnsigned) {
    const bool isShort = !isLong && value <= UINT32_MAX;
    if (isShort && !isUnsigned && value <= INT32_MAX) return ntInt;
    if (isShort) return ntUInt;
    return isUnsigned || value > INT64_MAX ? ntULong : ntLong;
}

TCSharpNumberType CSharpNumberType(std::wstring_view number) {
    const bool isHex = number.size() > 1 && (number[1] | 32) == 'x';
    bool isLong = false, isUnsigned = false;
    for (; !number.empty(); number.remove_suffix(1)) {
        wchar_t last = number.back() | 32;
        if (last == 'l')
            isLong = true;
        else if (last == 'u')
            isUnsigned = true;
        else
            break;
    }
    if (number.empty()) return ntNone;
    const bool isInteger = isHex || number.find_first_of(L".eEdDfFmM") == number.npos;
    if (isInteger) return IntegerType(ValueOf(number, isHex), isLong, isUnsigned);
    switch (number.back() | 32) {
    case 'f': return ntFloat;
    case 'm': return ntDecimal;
    default: return ntDouble;
    }
}

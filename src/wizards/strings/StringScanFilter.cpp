#include "wizards/strings/StringScanFilter.h"
#include "rtl/text/Chars.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/tokens/LanguageMode.h"

bool TFormatSkipper::IsText(wchar_t c) {
    if (!InSpecifier) {
        InSpecifier = c == '%';
        return !InSpecifier;
    }
    InSpecifier = std::wstring_view(L"DEFGMNPSUX").find(UpperCase(c)) == std::wstring_view::npos;
    return false;
}

int CountSignificantChars(std::wstring_view literal) {
    std::wstring value;
    TryUnquotePascalString(literal, value);
    TFormatSkipper format;
    return int(std::ranges::count_if(value, [&](wchar_t c) { return format.IsText(c) && IsIdentChar(c) && c != '_'; }));
}

// Nearly every literal shows soon that it is long enough: "'Name" does, "'%s: " needs a closer look.
static bool BeginsWithChars(std::wstring_view literal, int count) {
    if (!literal.starts_with('\'')) return false;
    for (wchar_t c : literal.substr(1)) {
        if (count <= 0) return true;
        if (c == '\'' || c == '%' || c < ' ') return false;
        count -= IsIdentChar(c) && c != '_';
    }
    return false;
}

TStringExclusions::TStringExclusions(const TStringScanFilter& filter) : MinLength(filter.MinStringLength) {
    if (filter.UseLineFilter) Lines = {filter.LineFilter, filter.CaseSensitive};
    if (filter.UseStringFilter) Strings = {filter.StringFilter, filter.CaseSensitive};
}

bool TStringExclusions::StringRejected(std::wstring_view literal) const {
    const bool isLong = BeginsWithChars(literal, MinLength) || CountSignificantChars(literal) >= MinLength;
    return !isLong || Strings.Finds(literal);
}

TStringExclusions::TExpression::TExpression(const std::wstring& pattern, bool caseSensitive) {
    if (pattern.empty()) return;
    try {
        Compiled = std::make_shared<TRegularExpression>(pattern, caseSensitive);
    } catch (const EZERavuvException&) {
        Compiled = nullptr;   // the page of options says what is wrong with it
    }
}

bool TStringExclusions::TExpression::Finds(std::wstring_view text) const {
    try {
        return Compiled && Compiled->FoundIn(text);
    } catch (const EZERavuvException&) {
        Compiled = nullptr;   // it would fail at every other line, too, and take its time each time
        return false;
    }
}

TStringExclusions TStringScanFilter::Exclusions() const {
    std::lock_guard lock(ParsingLock());
    return Shared;
}

void TStringScanFilter::Share() {
    Own = TStringExclusions(*this);
    std::lock_guard lock(ParsingLock());
    Shared = Own;
}

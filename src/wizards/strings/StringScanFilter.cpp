#include "wizards/strings/StringScanFilter.h"
#include "rtl/text/Chars.h"
#include "rtl/text/StrUtils.h"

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

bool TStringScanFilter::StringRejected(std::wstring_view literal) const {
    return CountSignificantChars(literal) < MinStringLength || (UseStringFilter && Strings.Finds(literal));
}

bool TStringScanFilter::TExpression::Finds(std::wstring_view text) const {
    try {
        if (State == stNew) {
            State = stBad;
            Compiled = Pattern->empty() ? nullptr : std::make_unique<TRegularExpression>(Pattern, Filter.CaseSensitive);
            if (Compiled) State = stGood;
        }
        return State == stGood && Compiled->FoundIn(text);
    } catch (const EZERavuvException&) {
        State = stBad;   // it would fail at every other line, too, and take its time each time
        return false;
    }
}

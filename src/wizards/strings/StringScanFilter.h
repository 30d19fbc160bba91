#pragma once
#include "rtl/settings/Options.h"
#include "wizards/strings/RegularExpression.h"

enum TStringFilterChange : uint8_t { sfFilter };
class TStringScanFilter;

// What a filter excludes, as its options were at one time. Copies share the compiled expressions, and each belongs to
// one thread.
class TStringExclusions {
public:
    TStringExclusions() = default;
    explicit TStringExclusions(const TStringScanFilter&);

    bool LineRejected(std::wstring_view line) const { return Lines.Finds(line); }
    bool StringRejected(std::wstring_view literal) const;   // as the source has it, with its quotes

private:
    class TExpression {
    public:
        TExpression() = default;
        TExpression(const std::wstring& pattern, bool caseSensitive);
        bool Finds(std::wstring_view text) const;

    private:
        mutable std::shared_ptr<const TRegularExpression> Compiled;   // nullptr: it finds nothing
    };
    int MinLength = 0;
    TExpression Lines, Strings;
};

// Which string literals nobody wants to hear of: short ones, and those whose line or text an expression finds. One that is
// wrong, or would never end, excludes nothing.
//
// Only the main thread has filters; parsers have copies of what the user's excludes.
class TStringScanFilter : public TOptionSet<TStringFilterChange> {
public:
    TStringScanFilter() { Share(); }

    OPTION(bool, CaseSensitive, false, sfFilter);
    OPTION(std::wstring, LineFilter,
           L"assert| #skip strings in assertions\r\n//[\\s]*do\\snot\\slocalize # skip tagged lines", sfFilter,
           [this](std::wstring text) { return IsBlank(text) ? *LineFilter : text; });
    OPTION(int, MinStringLength, 2, sfFilter, Between(1, 9));   // of letters and digits
    OPTION(std::wstring, StringFilter, L"", sfFilter,
           [this](std::wstring text) { return IsBlank(text) ? *StringFilter : text; });
    OPTION(bool, UseLineFilter, true, sfFilter);
    OPTION(bool, UseStringFilter, false, sfFilter);

    bool LineRejected(std::wstring_view line) const { return Own.LineRejected(line); }
    bool StringRejected(std::wstring_view literal) const { return Own.StringRejected(literal); }

    TStringExclusions Exclusions() const;   // a copy, for any thread

private:
    void Share();
    TStringExclusions Own, Shared;
    TObserver OwnChange{*this, [this](auto) { Share(); }};
};

// Of a literal's value: without the format specifiers in it, such as %-10s
int CountSignificantChars(std::wstring_view literal);

// Tells which characters of a text belong to no format specifier, one after the other.
class TFormatSkipper {
public:
    bool IsText(wchar_t);   // false: it belongs to one, or begins it

private:
    bool InSpecifier = false;
};

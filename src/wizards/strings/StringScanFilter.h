#pragma once
#include "rtl/settings/Options.h"
#include "wizards/strings/RegularExpression.h"

enum TStringFilterChange : uint8_t { sfFilter };

// Which string literals nobody wants to hear of: short ones, and those whose line or text an expression finds. One that is
// wrong, or would never end, excludes nothing.
//
// A filter belongs to one thread. The parser's has its own, and copies the user's while it holds the parsing lock; whoever
// changes the user's holds it, too.
class TStringScanFilter : public TOptionSet<TStringFilterChange> {
public:
    OPTION(bool, CaseSensitive, false, sfFilter);
    OPTION(std::wstring, LineFilter,
           L"assert| #skip strings in assertions\r\n//[\\s]*do\\snot\\slocalize # skip tagged lines", sfFilter,
           [this](std::wstring text) { return IsBlank(text) ? *LineFilter : text; });
    OPTION(int, MinStringLength, 2, sfFilter, Between(1, 9));   // of letters and digits
    OPTION(std::wstring, StringFilter, L"", sfFilter,
           [this](std::wstring text) { return IsBlank(text) ? *StringFilter : text; });
    OPTION(bool, UseLineFilter, true, sfFilter);
    OPTION(bool, UseStringFilter, false, sfFilter);

    bool LineRejected(std::wstring_view line) const { return UseLineFilter && Lines.Finds(line); }
    bool StringRejected(std::wstring_view literal) const;   // as the source has it, with its quotes

private:
    class TExpression {   // is compiled when it is first looked for
    public:
        TExpression(const TStringScanFilter& filter, const TOption<std::wstring>& pattern)
            : Filter(filter), Pattern(pattern) {}
        bool Finds(std::wstring_view text) const;
        void Forget() { State = stNew; }

    private:
        const TStringScanFilter& Filter;
        const TOption<std::wstring>& Pattern;
        mutable enum { stNew, stGood, stBad } State = stNew;
        mutable std::unique_ptr<TRegularExpression> Compiled;
    };
    TExpression Lines{*this, LineFilter}, Strings{*this, StringFilter};
    TObserver OwnChange{*this, [this](auto) {
                            Lines.Forget();
                            Strings.Forget();
                        }};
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

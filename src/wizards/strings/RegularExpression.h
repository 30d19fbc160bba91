#pragma once
#include "rtl/system/Errors.h"
#include <memory>

// A Perl expression that users write on several lines: blanks in it don't count, and "#" begins a comment.
class TRegularExpression {
public:
    TRegularExpression(const std::wstring& pattern,
                       bool caseSensitive);   // raises EZERavuvException with what is wrong
    ~TRegularExpression();

    // Raises EZERavuvException when the search would take for ever.
    bool FoundIn(std::wstring_view text) const;

private:
    struct TCompiled;
    std::unique_ptr<TCompiled> Compiled;
};

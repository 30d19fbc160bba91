#pragma once
#include "rtl/text/Strings.h"

// The text of a documentation comment, as it is edited: a paragraph that was wrapped in the source is one line.
//
// A line that begins with "<" begins something new, and what stands between <code> and </code> stays as it is.

// A line of that text, and the lines in the source from which it was read.
struct TDocLine {
    std::wstring Text;
    TLines Source;
};

// Joins the lines that look wrapped, at whatever width that was: lists and short lines stay.
std::vector<TDocLine> LoadDocText(const TLines& source, int wrapWidth);
TLines FullyUnwrapped(const TLines&);   // joins all that follow each other

// What the user hasn't changed is written as it was; a paragraph of his is wrapped. Width 0: nothing is wrapped.
TLines LayOutDocText(const TLines& text, const std::vector<TDocLine>& loaded, int wrapWidth);

#pragma once
#include "engine/text/CodeReader.h"

// What an expression is that somebody has selected.

TTextRange TrimmedRange(const TLines& source, TTextRange, TSourceLanguageKind);   // without the blanks at both ends
// Without a ";" at the end either, which is selected with the rest of a line.
TTextRange RangeOfValue(const TLines& source, TTextRange, TSourceLanguageKind);
// What lies in a comment or a string. "from" is a place of code above it, such as the beginning of its routine.
void RefuseNoCode(const TLines& source, TTextPos from, TTextRange, TSourceLanguageKind);
void RefuseCutWord(const TLines& source, const TTextRange&, TSourceLanguageKind);   // at either end
std::wstring WithSemicolon(std::wstring code, TSourceLanguageKind);                 // before a comment that ends it

#pragma once
#include "engine/text/CodeReader.h"

// What an expression is that somebody has selected.

TTextRange TrimmedRange(const TLines& source, TTextRange, TSourceLanguageKind);   // without the blanks at both ends
std::wstring WithSemicolon(std::wstring code, TSourceLanguageKind);               // before a comment that ends it

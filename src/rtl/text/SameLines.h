#pragma once
#include "rtl/text/Strings.h"

// Whether a text is still what it was, whatever ends its lines; empty ones at its end don't count. Neither splits the text.
bool HasLines(std::wstring_view text, const TLines&);
uint32_t HashOfLines(std::wstring_view text);

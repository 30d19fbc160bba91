#pragma once
#include "rtl/system/Errors.h"
#include "shared/text/Dictionary.h"

// Templates, code snippets and the texts of comments hold macros: "return <!FieldName!>;".

struct EMacroExpansionError : EZERavuvException {
    using EZERavuvException::EZERavuvException;
};

enum class TUnknownMacros : uint8_t { Stay, Vanish };

// The lines of the text with the values of their macros, each with a line break. A value of several lines goes on below
// the place where it began, and a line of which macros leave nothing is left out.
// Values may hold macros themselves, except those of "clipboard" and "token": they are the user's own text.
std::wstring ExpandMacros(std::wstring_view text, const TDictionary& macros, TUnknownMacros = TUnknownMacros::Stay);

bool IsValidMacroName(std::wstring_view name);

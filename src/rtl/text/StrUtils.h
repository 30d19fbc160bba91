#pragma once
#include "rtl/text/Text.h"

std::wstring ProperCase(std::wstring_view text);                         // Readonly
std::wstring UpperFirstChar(std::wstring_view text);                     // knows only a-z
std::wstring_view StripLowerCasePrefix(std::wstring_view name);          // btnOk: Ok
bool HasCasedPrefix(std::wstring_view prefix, std::wstring_view name);   // btn in btnOk, not in btnok
std::wstring RemoveWhiteSpace(std::wstring_view text);

// At the first "="; false: has none
bool SplitNameValue(std::wstring_view text, std::wstring& name, std::wstring& value);
struct TNumberedName {
    std::wstring Base;
    int Number = -1;   // the name has none
};
TNumberedName SplitTrailingNumber(std::wstring_view text);   // Edit12: Edit, 12

// The value of a Pascal constant such as 'It''s'#13#10; text that doesn't start as one is its own value. False: a quote
// stays open, and the value holds what came before.
bool TryUnquotePascalString(std::wstring_view text, std::wstring& value);
std::wstring UnquotePascalString(std::wstring_view text);

inline std::wstring BoolToText(bool value) { return value ? L"True" : L"False"; }
bool TextToBool(std::wstring_view text);   // also 1, Yes, T and the like; raises EConvertError
bool TextToBoolDef(std::wstring_view text, bool def);

#pragma once
#include "sourcemodel/model/Members.h"

// The words behind a Pascal declaration, as in "overload; stdcall; deprecated 'use Print';". What a dialog offers as a
// choice is changed here; all others, and those that say the same already, stay as they are written.
void SetDirectiveWord(std::wstring& words, std::wstring_view word, bool present);
void SetDirectiveWord(TRareText& words, std::wstring_view word, bool present);

// Those of a property stand before its ";": "stored False default 1".
void DropSpecifier(TRareText& words, std::wstring_view specifier);

std::wstring ArgumentOfDirective(const std::wstring& words,
                                 std::wstring_view word);   // "WM_PAINT" of "message WM_PAINT;"

void ChooseOverload(TProcItem&, bool overload);
void ChooseCallConvention(TProcItem&, TCallConvention);
void ChooseHintDirectives(TCodeItem&, THintDirectives);
void ChooseBinding(TMethodItem&, TBindingKind, const std::wstring& messageIdentifier);

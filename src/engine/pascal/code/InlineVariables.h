#pragma once
#include "engine/text/CodeReader.h"

// A variable that a statement declares: "var List := TList.Create;", "for each Name: string in Names do", "on E: Exception do".
struct TInlineVariable {
    std::wstring Name;
    std::wstring Type;    // empty: that of the value
    std::wstring Value;   // empty: it gets none here
    TTextPos Statement;   // that declares it
};

// Those that code at a place of a body can use. "begin" is the place of the body's first word.
std::vector<TInlineVariable> InlineVariablesAt(const TLines& source, TTextPos begin, TTextPos pos);
// Whether code behind that place uses a variable.
bool IsUsedBehind(const TLines& source, TTextPos begin, TTextPos pos, const TInlineVariable&);

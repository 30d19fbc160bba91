#pragma once
#include "wizards/strings/StringTokens.h"

// A literal of a module with all its places, and what becomes of it.
struct TStringTokenData {
    std::wstring TokenText;   // as the source has it, with its quotes
    std::vector<TTextPos> Places;
    TSectionType Conversion = ResStrOptions().DefaultConversion;
    std::wstring Identifier = {};
    int Line() const { return Places.front().Line; }
};
using TStringTokenList = std::vector<TStringTokenData>;

// The literals of a Pascal module from a line on, in the order in which they first occur: those that stand for values
// outside of constant declarations, and that the user's filter lets pass.
TStringTokenList ScanModuleStrings(const TLines& source, int firstLine);
// Each gets one of its own, which nobody uses yet, unless for the same.
void MakeIdentifiers(TStringTokenList&, TUsedNames, std::wstring_view moduleName);

struct TConvertedStrings {
    TLines Lines;
    int Converted = 0, Marked = 0;
};
TConvertedStrings ConvertStrings(const TStringTokenList&, const TLines& source);

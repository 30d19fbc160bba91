#pragma once
#include "sourcemodel/tokens/Tokenizers.h"
#include <memory>

// Code as a sequence of tokens, whatever its layout. lanUndefined counts as Pascal.

// Reads everything, invalid tokens too, with numbers of their own.
std::unique_ptr<TLWBaseTokenizer> CreateCodeTokenizer(const std::wstring& text, TSourceLanguageKind);

// A declaration on one line. Lines are joined between tokens only, and a line comment becomes one that ends; what needs
// its line break (a directive, a verbatim string) keeps it. So the result says what the code says.
std::wstring OneLine(std::wstring_view code, TSourceLanguageKind);
std::wstring CompressText(std::wstring_view code, TSourceLanguageKind);   // the same with single blanks between tokens

// Without comments, and with blanks only where they are needed: "a:=b". It ends before an invalid token.
std::wstring NormalizeCode(const std::wstring& text, TSourceLanguageKind);

// A name or type that somebody has broken up: "Map < K,  V [] >" becomes "Map<K, V[]>".
std::wstring TidyName(std::wstring_view name, TSourceLanguageKind);

// Why a type or a value can't stand inside of a declaration, in words for the user. Empty: it can.
std::wstring FaultInDeclaration(const std::wstring& text, TSourceLanguageKind);

bool SameTokens(TLWBaseTokenizer&, TLWBaseTokenizer&, bool caseSensitive);
bool SameCode(const std::wstring& a, const std::wstring& b, TSourceLanguageKind);

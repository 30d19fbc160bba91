#pragma once
#include "shared/text/Dictionary.h"
#include "sourcemodel/model/CodeItems.h"

TLines TypeParametersOf(const TCodeItem&);   // K and V of Map<K, V>
// string for T, where IList<T> is used as IList<string>
TDictionary TypeArguments(const TCodeItem&, const std::wstring& written);
bool UsesTypeParametersOf(const TCodeItem&, const std::wstring& code);

// A new entity whose code uses the type parameters of another one gets them, with their constraints. One that has some
// keeps its own.
void TakeTypeParameters(TCodeItem& added, const TCodeItem& other, const std::wstring& code);

// EventArgs of EventHandler, and of a handler with a type argument that one. The framework names all of its own so.
std::wstring ArgumentsOfHandler(const std::wstring& typeName);   // empty: it is none

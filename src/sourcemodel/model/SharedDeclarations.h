#pragma once
#include "sourcemodel/model/CodeItem.h"

// Fields that are declared together, "FLeft, FTop: Integer;", are one item. These look at each of their names. What they
// find can't be renamed or deleted alone.
bool DeclaresName(const TCodeItem&, std::wstring_view name);
bool HasChildNamed(const TCodeItem& owner, std::wstring_view name);
bool IsAmongNames(std::wstring_view names, std::wstring_view name, const TSourceLanguage&);

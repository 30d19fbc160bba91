#pragma once
#include "engine/csharp/VariableUses.h"

// Whether code gives a variable its value on every way through it, and before it reads it, as a compiler demands of "out".
// "uses" are those of the body. It is also no where only the result of a condition tells: if (!Find(x) || !Read(out y)) y = 0;
bool CSharpSetsFirst(const TLines& source, const TTextRange& code, std::wstring_view name, const TCSharpUses& uses);

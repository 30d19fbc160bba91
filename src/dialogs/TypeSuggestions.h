#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

class TTextControl;

// The type that a variable or parameter of this name probably has: the one it had before, or that its prefix stands for,
// or else a class that is called like it.
std::wstring SuggestedType(const std::wstring& name, TSourceLanguageKind);
std::wstring ClassCalledLike(const std::wstring& name, TSourceLanguageKind);

// The user has typed "Count:" and goes on with the type: the ":" is no part of the name.
bool TakeColon(TTextControl& name);

#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// The type that a variable of this name had before, or that its prefix stands for; empty: nothing is known.
std::wstring TypeOfVariableName(const std::wstring& name, TSourceLanguageKind);

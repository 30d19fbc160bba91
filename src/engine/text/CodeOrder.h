#pragma once
#include "shared/EngineDefs.h"
#include <string>

// A wanted declaration with its C# modifiers or its Pascal directives ("stdcall; overload;") in the order in which
// somebody wrote them, as that says nothing.
std::wstring InWrittenOrder(const std::wstring& wanted, const std::wstring& written, TSourceLanguageKind);

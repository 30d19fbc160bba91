#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// The type names, and the types of variables, that the user has typed in dialogs.
TLines& TypeNamesHistory(TSourceLanguageKind);
TLines& VarLookupHistory(TSourceLanguageKind);   // name=type
void RememberTypeName(const std::wstring& typeName, TSourceLanguageKind);
void RememberVarType(const std::wstring& name, const std::wstring& typeName, TSourceLanguageKind);

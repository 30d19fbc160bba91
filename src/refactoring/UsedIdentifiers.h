#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// The names that code uses, without resolving them. Dotted ones are one name, and their first part is another.
TLines UsedIdentifiers(const std::wstring& code, TSourceLanguageKind);
bool IsUsed(const TLines& identifiers, std::wstring_view name);   // whatever its case

// Those parameters whose names the code uses, as a declaration.
std::wstring FilterUsedParameters(const std::wstring& code, const std::wstring& parameters, TSourceLanguageKind);
// The variable whose memory another one shares: B of the Pascal type "Byte absolute B". Empty: it has its own
std::wstring AbsoluteTarget(const std::wstring& type);

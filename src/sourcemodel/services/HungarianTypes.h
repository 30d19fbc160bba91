#pragma once
#include "rtl/system/Files.h"
#include "shared/EngineDefs.h"

// Types guessed from how a name begins. The user keeps the prefixes in a text file: with sz=PChar, szName is a PChar.
void LoadHungarianLookups(const TPath& file);   // makes the file when it is missing
void EditHungarianTypePrefixes();               // in the user's own editor, and loads them again

// The first prefix in the file that fits wins. "replace" exchanges it in the name when the file asks for that.
bool LookupHungarianType(TSourceLanguageKind, std::wstring& name, std::wstring& typeName, bool replace);
bool HungarianTypeOf(TSourceLanguageKind, std::wstring name, std::wstring& typeName);

#pragma once
#include "shared/EngineDefs.h"

// What a kind of item is called for the user, alone and when there are several.
std::wstring_view KindCaption(TCodeItemKind, TSourceLanguageKind);
std::wstring_view KindsCaption(TCodeItemKind, TSourceLanguageKind);

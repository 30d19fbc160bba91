#pragma once
#include "rtl/settings/Enums.h"
#include <mutex>

// The version of C# that sources are written in. It is read by the parser thread at any time.
enum TCSharpLanguageMode : uint8_t { clmCSharp1, clmCSharp2, clmCSharp3, clmCSharp4, clmCSharp5 };

TCSharpLanguageMode CSharpLanguageMode();
void SetCSharpLanguageMode(TCSharpLanguageMode);   // TCSharpLanguage does, and tells its observers
inline int CSharpSyntaxVersion() { return CSharpLanguageMode() + 1; }

// Guards option values that the parser thread reads. It is never held while a parse runs, and taken after the lock of
// the module cache, never before it.
std::recursive_mutex& ParsingLock();

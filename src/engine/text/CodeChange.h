#pragma once
#include "shared/EngineDefs.h"
#include <string>

// Code as somebody wrote it, changed as little as possible to say what other code says. Comments, blanks and line breaks
// stay where the tokens around them do. Refuses when a compiler directive would get lost.
[[noreturn]] void RefuseDirectives(std::wstring_view directives);
bool IsDirectiveWord(std::wstring_view);   // of Pascal: reserved in declarations only
std::wstring ChangeCode(const std::wstring& written, const std::wstring& wanted, TSourceLanguageKind);

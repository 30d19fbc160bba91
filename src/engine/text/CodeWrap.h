#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// A line of source that reaches past the margin, as several. It is broken before tokens only, behind a blank or one of
// "(,;{", and in parentheses rather behind the latter; what continues it is indented further.
TLines WrapCode(std::wstring line, TSourceLanguageKind, int margin, int continuationIndent, int tabWidth);

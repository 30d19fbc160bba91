#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// The indentation of lines of code. Lines that continue a string keep theirs: it is part of the string. So do conditional
// directives of C# in the first column.

std::vector<bool> LinesInStrings(const TLines&, TSourceLanguageKind);   // which lines continue one

void ConvertCodeIndent(TLines&, TSourceLanguageKind, int tabWidth, bool useTabs);
void RemoveCodeIndent(TLines&, TSourceLanguageKind, int tabWidth);   // what all lines have in common
void IndentCode(TLines&, TSourceLanguageKind, int count);

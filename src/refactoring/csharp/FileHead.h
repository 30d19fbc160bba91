#pragma once
#include "rtl/text/Strings.h"

// The line below what must stay at the top of a C# file: the comment that speaks of the whole file, and #define.
int LineBelowFileHead(const TLines& lines);

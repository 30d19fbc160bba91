#pragma once
#include "sourcemodel/model/Module.h"

// Whether a Pascal type, as code of a module names it, holds its values itself: a copy doesn't see what changes them, and
// nobody frees them.
bool IsPascalRecord(const TModuleItem&, std::wstring_view typeName);

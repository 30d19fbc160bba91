#pragma once
#include "engine/editor/ModuleEditor.h"

// The body of a class with its members in a new order. What stands between two members belongs to the lower one; those
// that a line or a compiler directive holds together stay together.
TLines SortPascalClass(const TModuleEditor&, const TClassItem&, const TItemList& members, bool reformat);

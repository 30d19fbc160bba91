#pragma once
#include "refactoring/pascal/OrvelEditor.h"

// The body of a class with its members in a new order. What stands between two members belongs to the lower one; those
// that a line or a compiler directive holds together stay together. Sections keep their words, also when nothing is in them.
TLines SortPascalClass(const TOrvelEditor&, const TClassItem&, const TItemList& members, bool reformat);

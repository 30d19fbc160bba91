#pragma once
#include "refactoring/pascal/OrvelEditor.h"

// Where "List.Count", or "Count" below "with List", names no member of this class, as List is declared with another type.
// "inClass": only the class and its descendants have the member; otherwise all types of the module that have one of this
// name.
void SpareOtherObjects(const TOrvelEditor&, const TClassItem&, const std::wstring& member, bool inClass, TRename&);

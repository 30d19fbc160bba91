#pragma once
#include "rtl/text/Strings.h"

class TCodeItem;
class TModuleItem;

// A check for debug builds: the items of a model whose lines have been shifted stand where a fresh parse finds them.
// Items that the text does not have exactly once prove nothing, nor does "except". Raises std::logic_error.
void CheckShiftedLines(const TModuleItem& model, const TLines& text, const TCodeItem* except);

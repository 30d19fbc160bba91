#pragma once
#include "engine/editor/ModuleEditor.h"

// Selects the whole expression at the caret, within the brackets that are open there. Nothing happens where code has none.
void SelectExpression(TModuleEditor&);

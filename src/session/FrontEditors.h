#pragma once
#include "session/TopModuleTracker.h"

// For whoever carries out commands: the editor of the module in front, and what only some languages can do there.
namespace front_editors {
inline TModuleEditor& Editor() { return FrontModule().GetModuleEditor(); }
inline IClassModuleEditor& Types() { return FrontModule().GetClassEditor(); }
inline IRefactoringModuleEditor& Refactoring() { return FrontModule().GetRefactoringEditor(); }
inline IPascalModuleEditor& Pascal() { return FrontModule().GetPascalEditor(); }
}

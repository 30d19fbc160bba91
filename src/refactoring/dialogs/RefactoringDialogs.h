#pragma once
#include "engine/EngineServices.h"

// The small dialogs that adjust a refactoring before it runs. Whoever brings other dialogs of the engine derives from this.
struct TRefactoringDialogs : TEngineDialogs {
    bool FieldToProperty(TFieldToPropertyOptions&) override;
};
void RegisterRefactoringDialogs();   // at start-up

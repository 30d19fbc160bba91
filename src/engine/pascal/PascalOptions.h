#pragma once
#include "engine/EditorOptions.h"

class TPascalEditorOptions : public TModuleEditorOptions {
public:
    TPascalEditorOptions() : TModuleEditorOptions(lanPascal) {}
    // Units that are added to the interface leave the uses clause of the implementation.
    OPTION(TFeatureConfirmationMode, RemoveModuleFromImplUses, afmConfirm);
};
void RegisterPascalOptions();   // at start-up

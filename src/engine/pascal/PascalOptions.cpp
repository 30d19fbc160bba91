#include "engine/pascal/PascalOptions.h"

void RegisterPascalOptions() {
    TModuleEditorOptions::Register(
        lanPascal, []() -> std::unique_ptr<TModuleEditorOptions> { return std::make_unique<TPascalEditorOptions>(); });
}

#include "engine/csharp/CSharpOptions.h"

// What differs from other languages
TCSharpEditorOptions::TCSharpEditorOptions() : TModuleEditorOptions(lanCSharp) {
    UseTabs = true;
    ImplementInterfaceVisibility = scPublic;
    ExplicitlyImplementInterfaces = true;
    AutoCompleteUsedUnits = false;
}

void RegisterCSharpOptions() {
    TModuleEditorOptions::Register(
        lanCSharp, []() -> std::unique_ptr<TModuleEditorOptions> { return std::make_unique<TCSharpEditorOptions>(); });
}

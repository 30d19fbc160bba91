#include "engine/Engine.h"
#include "engine/csharp/CSharpOptions.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/PascalOptions.h"

void RegisterEngine() {
    RegisterPropertyLinks();
    RegisterPascalOptions();
    RegisterCSharpOptions();
}

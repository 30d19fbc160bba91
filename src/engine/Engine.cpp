#include "engine/Engine.h"
#include "engine/pascal/PascalOptions.h"
#include "engine/PropertyLinks.h"

void RegisterEngine() {
    RegisterPropertyLinks();
    RegisterPascalOptions();
}

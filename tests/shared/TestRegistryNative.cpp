/*
 * Empties the Software key beforehand and leaves what a test writes there.
 */
#include "shared/TestRegistry.h"

TTestRegistry::TTestRegistry() { TRegistryStore(L"Software").EraseSection(L""); }
TTestRegistry::~TTestRegistry() = default;

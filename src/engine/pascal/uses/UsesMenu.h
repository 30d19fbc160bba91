#pragma once
#include "engine/pascal/uses/UsesPresets.h"
#include "ui/Actions.h"

// The presets of units, each to be added to its uses clause, and an entry that opens their file.
TMenu UsesPresetsMenu();

bool AskUnitsInBox(std::wstring& units);   // where no dialog offers more

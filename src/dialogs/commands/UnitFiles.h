#pragma once
#include "rtl/text/Strings.h"
#include <map>

// The units that a user may mean, with their files: those of the host's projects, and those in its search paths.
using TUnitFiles = std::map<std::wstring, std::wstring, TNoCase>;
TUnitFiles FindUnits();         // by their names; compiled ones, too, and those that were used before
TUnitFiles FindFilesToOpen();   // by their file names
TLines& UsedUnitsHistory();

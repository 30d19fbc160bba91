#pragma once
#include "rtl/text/Strings.h"
#include "shared/text/TextPlaces.h"

class TConditionals;

// The source as one compilation reads it, so that its brackets match: of each conditional it has the branch around the
// place, or else the first one. The lines of the others are empty.
TLines OneBranchOfEach(const TLines& source, const TConditionals&, TTextPos);

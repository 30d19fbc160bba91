#pragma once
#include "sourcemodel/model/Members.h"

// Whether what a method overrides has code that it can call. Where nobody knows, it has.
bool InheritsCode(const TMethodItem&);

#pragma once
#include "engine/CopyBuffer.h"

// Writes entities of a Pascal module as a copy buffer: a small unit of its own, which the parser can read when it is
// pasted. Routines copied alone have no unit around them.
TLines CopyPascalEntities(const TItemList&, TCopyKind, const TLines& source);
bool IsCopiedPascalEntity(const TCodeItem&);   // others are left out

#pragma once
#include "sourcemodel/services/ParamLists.h"

// Parameters on the clipboard: as plain text for all programs, and with their language for us.
void CopyParamsToClipboard(const TParamList&);
bool CanPasteParams();
void PasteParamsFromClipboard(TParamList&);   // asks before it takes plain text; refuses those of another language

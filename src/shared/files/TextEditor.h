#pragma once
#include "rtl/system/Files.h"

// Opens a file in the system's plain editor, whatever program its kind usually opens in.
void EditAsText(const std::wstring& fileName);

TPath PlainEditor();   // by its full path: a bare name may be somebody else's program

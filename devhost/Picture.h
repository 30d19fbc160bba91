#pragma once
#include "rtl/system/Files.h"
#include <windows.h>

void SavePicture(HWND window, const TPath& file);   // as PNG: what the screen shows of it

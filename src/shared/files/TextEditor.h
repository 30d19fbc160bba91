#pragma once
#include <string>

// Opens a file in the system's plain editor, whatever program its kind usually opens in.
void EditAsText(const std::wstring& fileName);

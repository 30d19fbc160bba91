#include "rtl/system/Services.h"
#include "shared/files/TextEditor.h"

void EditAsText(const std::wstring& fileName) { Programs().Open(fileName); }

#include "shared/files/TextEditor.h"
#include "rtl/system/Services.h"

void EditAsText(const std::wstring& fileName) {
    if (!Programs().Run(PlainEditor(), L'"' + fileName + L'"')) Programs().Open(fileName);
}

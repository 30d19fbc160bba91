#include "rtl/system/Services.h"
#include "shared/files/TextEditor.h"
#include <windows.h>

void EditAsText(const std::wstring& fileName) {
    wchar_t folder[MAX_PATH];
    const UINT size = GetSystemWindowsDirectoryW(folder, MAX_PATH);
    if (!Programs().Run(TPath(std::wstring(folder, size)) / L"notepad.exe", L'"' + fileName + L'"'))
        Programs().Open(fileName);
}

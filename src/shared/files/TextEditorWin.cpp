#include "shared/files/TextEditor.h"
#include <windows.h>

TPath PlainEditor() {
    wchar_t folder[MAX_PATH];
    const UINT size = GetSystemWindowsDirectoryW(folder, MAX_PATH);
    return TPath(std::wstring(folder, size)) / L"notepad.exe";
}

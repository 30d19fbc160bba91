#include "rtl/system/SharedFiles.h"
#include <windows.h>

static HANDLE Of(std::intptr_t handle) { return reinterpret_cast<HANDLE>(handle); }

TSharedFilesLock::TSharedFilesLock()
    : Handle(reinterpret_cast<std::intptr_t>(CreateMutexW(nullptr, FALSE, L"Loomwright Source Atlas' shared files"))) {
    const DWORD answer = WaitForSingleObject(Of(Handle), 3000);
    IsHeld = answer == WAIT_OBJECT_0 || answer == WAIT_ABANDONED;   // its holder may have crashed
}

TSharedFilesLock::~TSharedFilesLock() {
    if (IsHeld) ReleaseMutex(Of(Handle));
    if (Handle) CloseHandle(Of(Handle));
}

#pragma once
#include <windows.h>
#include <string>

// Gives this program a focus and a clipboard of its own, so that tests with windows can run side by side.
// Call it before there is any window.
inline void TakeOwnDesktop() {
    wchar_t given[100];
    GetUserObjectInformationW(GetThreadDesktop(GetCurrentThreadId()), UOI_NAME, given, sizeof given, nullptr);
    if (given != std::wstring(L"Default")) return;   // somebody has made one, to look at the program there
    auto name = L"Test" + std::to_wstring(GetCurrentProcessId());
    SetProcessWindowStation(CreateWindowStationW(name.c_str(), 0, GENERIC_ALL, nullptr));
    SetThreadDesktop(CreateDesktopW(L"Default", nullptr, nullptr, 0, GENERIC_ALL, nullptr));
}

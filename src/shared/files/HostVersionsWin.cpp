#include "shared/files/HostVersions.h"
#include <windows.h>
#include <vector>

static int MajorVersionOf(const wchar_t* program) {
    std::vector<char> data(GetFileVersionInfoSizeW(program, nullptr));
    VS_FIXEDFILEINFO* info;
    UINT size;
    bool known = !data.empty() && GetFileVersionInfoW(program, 0, DWORD(data.size()), data.data()) &&
                 VerQueryValueW(data.data(), L"\\", reinterpret_cast<void**>(&info), &size);
    return known ? HIWORD(info->dwFileVersionMS) : 0;
}

std::optional<THostKind> GetHostVersion() {
    wchar_t program[MAX_PATH];
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    return HostKindOf(program, MajorVersionOf(program));
}

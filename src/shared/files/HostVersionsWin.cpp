#include "shared/files/HostVersions.h"
#include "shared/files/VersionRes.h"
#include <windows.h>

static int MajorVersionOf(const wchar_t* program) {
    try {
        return TVersionRes(program).File.Major;
    } catch (const ENoVersionResource&) {
        return 0;
    }
}

std::optional<THostKind> GetHostVersion() {
    wchar_t program[MAX_PATH];
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    return HostKindOf(program, MajorVersionOf(program));
}

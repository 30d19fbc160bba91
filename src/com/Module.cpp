// Facts about the module that libraries and programs need alike.
#include "com/ComServer.h"

extern "C" IMAGE_DOS_HEADER __ImageBase;   // the linker's: where this module is loaded

std::wstring ModulePath() {
    wchar_t path[32768];   // longer than any
    return {path, GetModuleFileNameW(reinterpret_cast<HINSTANCE>(&__ImageBase), path, DWORD(std::size(path)))};
}

void KeepModuleLoaded() {
    HMODULE module;
    GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_PIN | GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
                       reinterpret_cast<const wchar_t*>(&__ImageBase), &module);
}

TComPtr<ITypeLib> TypeLibrary() {
    TComPtr<ITypeLib> library;
    Check(LoadTypeLibEx(ModulePath().c_str(), REGKIND_NONE, library.Out()));
    return library;
}

TComPtr<ITypeInfo> TypeInfoOf(REFGUID id) {
    TComPtr<ITypeInfo> info;
    Check(TypeLibrary()->GetTypeInfoOfGuid(id, info.Out()));
    return info;
}

#include "rtl/text/Format.h"
#include "shared/files/VersionRes.h"
#include <windows.h>

template <class T> static const T* Find(const std::string& data, const std::wstring& path, UINT& size) {
    void* found = nullptr;
    return VerQueryValueW(data.data(), path.c_str(), &found, &size) && size ? static_cast<const T*>(found) : nullptr;
}

static TVersionNumbers Numbers(DWORD high, DWORD low) { return {HIWORD(high), LOWORD(high), HIWORD(low), LOWORD(low)}; }

TVersionRes::TVersionRes(const TPath& program) : Data(GetFileVersionInfoSizeW(program.c_str(), nullptr), 0) {
    if (Data.empty() || !GetFileVersionInfoW(program.c_str(), 0, DWORD(Data.size()), Data.data()))
        throw ENoVersionResource();
    UINT size;
    if (auto info = Find<VS_FIXEDFILEINFO>(Data, L"\\", size)) {
        File = Numbers(info->dwFileVersionMS, info->dwFileVersionLS);
        Product = Numbers(info->dwProductVersionMS, info->dwProductVersionLS);
    }
    if (auto translation = Find<uint16_t>(Data, L"\\VarFileInfo\\Translation", size); translation && size >= 4) {
        Language = translation[0];
        CodePage = translation[1];
    }
}

std::wstring TVersionRes::GetStringValue(const std::wstring& key) const {
    UINT size;
    auto text = Find<wchar_t>(Data, Format(L"\\StringFileInfo\\%.4x%.4x\\%s", Language, CodePage, key), size);
    return text ? std::wstring(text, wcsnlen(text, size)) : L"";
}

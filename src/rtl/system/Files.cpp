#include "rtl/system/Files.h"

std::string LoadBytes(const TPath& path) {
    TFile file(path, TFileMode::Read);
    std::string bytes(size_t(file.Size()), 0);
    bytes.resize(file.Read(bytes.data(), bytes.size()));
    return bytes;
}

static TPath NewFileBeside(const TPath& path) {
    for (int i = 0;; i++) {
        TPath name = path;
        name += L".~" + std::to_wstring(i);
        if (!FileExists(name)) return name;
    }
}

static bool HasBytes(const TPath& path, std::string_view bytes) {
    try {
        return FileExists(path) && LoadBytes(path) == bytes;
    } catch (const EError&) {
        return false;
    }
}

void SaveBytes(const TPath& path, std::string_view bytes) {
    if (HasBytes(path, bytes)) return;
    TPath newer = NewFileBeside(path);
    try {
        TFile file(newer, TFileMode::Create);
        file.Write(bytes);
        file.Flush();
    } catch (EError& error) {
        RemoveFile(newer);
        error.SetMessage(L"Cannot write file \"" + path.wstring() + L"\"");   // the user knows no other name
        throw;
    }
    ReplaceWith(newer, path);
}

void SetAside(const TPath& path) { ReplaceWith(path, TPath(path) += ".bad"); }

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

void SaveBytes(const TPath& path, std::string_view bytes) {
    TPath newer = NewFileBeside(path);
    try {
        TFile file(newer, TFileMode::Create);
        file.Write(bytes);
        file.Flush();
    } catch (...) {
        RemoveFile(newer);
        throw;
    }
    ReplaceWith(newer, path);
}

void SetAside(const TPath& path) { ReplaceWith(path, TPath(path) += ".bad"); }

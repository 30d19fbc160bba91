#include "shared/files/FileUtil.h"

static size_t NameStart(std::wstring_view path) { return path.find_last_of(L"\\/:") + 1; }   // npos + 1 is 0

std::wstring ExtractFileName(std::wstring_view path) { return std::wstring(path.substr(NameStart(path))); }
std::wstring ExtractFilePath(std::wstring_view path) { return std::wstring(path.substr(0, NameStart(path))); }

std::wstring ExtractFileNameOnly(std::wstring_view path) {
    auto name = ExtractFileName(path);
    return name.substr(0, name.rfind('.'));
}

std::wstring ExtractFileExt(std::wstring_view path) {
    auto name = ExtractFileName(path);
    size_t dot = name.rfind('.');
    return dot == name.npos ? L"" : name.substr(dot);
}

std::wstring EnsureTrailingBackslash(std::wstring_view path) {
    bool ends = path.empty() || path.ends_with('\\') || path.ends_with('/');
    return std::wstring(path) + (ends ? L"" : L"\\");
}

bool IsAbsolutePath(std::wstring_view path) { return path.find(':') != path.npos || path.starts_with(L"\\\\"); }

std::wstring FullPath(const std::wstring& path) {
    return path.empty() ? path : std::filesystem::absolute(path).lexically_normal().wstring();
}

bool CopyFileContents(const TPath& source, const TPath& dest) {
    if (!FileExists(source)) return false;
    SaveBytes(dest, LoadBytes(source));
    return true;
}

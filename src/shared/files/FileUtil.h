#pragma once
#include "rtl/system/Files.h"

// Names of files as text, with "\" or "/" between the folders.
std::wstring ExtractFileName(std::wstring_view path);           // Unit1.pas
std::wstring ExtractFileNameOnly(std::wstring_view path);       // Unit1
std::wstring ExtractFileExt(std::wstring_view path);            // .pas
std::wstring ExtractFilePath(std::wstring_view path);           // up to the last backslash, with it
std::wstring EnsureTrailingBackslash(std::wstring_view path);   // an empty path stays empty
bool IsAbsolutePath(std::wstring_view path);
std::wstring FullPath(const std::wstring& path);   // without ".." in it, as the host names its files

bool CopyFileContents(const TPath& source, const TPath& dest);   // false: there is no source

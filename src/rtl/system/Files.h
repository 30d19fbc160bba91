#pragma once
#include "rtl/text/Text.h"
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <vector>

// Files by names of any length; "\" parts folders on every platform. Failures raise EFOpenError or EInOutError.
using TPath = std::filesystem::path;

enum class TFileMode : uint8_t {
    Read,     // others may read as well, and not write
    Write,    // an existing file, for us alone
    Create,   // a new or emptied file, for us alone
    Append,   // made when missing; others may write too, and each writes at the end
};

class TFile {
public:
    TFile(const TPath&, TFileMode);
    ~TFile();
    TFile(const TFile&) = delete;

    int64_t Size() const;
    size_t Read(char* buffer, size_t size);   // less than size at the end only
    void Write(std::string_view bytes);
    void Flush();   // to the disk itself

private:
    std::wstring Name;
    std::intptr_t Handle;
};

std::string LoadBytes(const TPath&);
// The file is written whole or not at all: a new one takes its place. A read-only file stays as it is.
void SaveBytes(const TPath&, std::string_view bytes);

bool FileExists(const TPath&);   // and is no folder
bool FolderExists(const TPath&);
bool MakeFolders(const TPath&);   // with those above it; false when it doesn't exist then
bool RemoveFile(const TPath&);
void ReplaceWith(const TPath& newer, const TPath&);   // moves a file to where another may be
void SetAside(const TPath&);                          // as "name.bad", before something overwrites it

struct TFolderEntry {
    std::wstring Name;
    bool IsFolder, IsLink;
};
// In the system's order; empty: nothing there, or no right to look
std::vector<TFolderEntry> ListFolder(const TPath&);

struct TTimesOfFile {
    std::chrono::system_clock::time_point Created, Modified;
    int64_t Size;
};
std::optional<TTimesOfFile> TimesOf(const TPath&);   // nothing: no such file
bool SetCreationTime(const TPath&, std::chrono::system_clock::time_point);

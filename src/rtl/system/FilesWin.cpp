#include "rtl/system/Files.h"
#include <windows.h>
#include <algorithm>

// Longer names than 259 characters need a prefix, behind which Windows takes them as they stand.
static std::wstring Native(const TPath& path) {
    std::wstring name = path.wstring();
    std::replace(name.begin(), name.end(), L'/', L'\\');
    if (name.size() < 240 || name.starts_with(L"\\\\?\\")) return name;
    if (name.starts_with(L"\\\\")) return L"\\\\?\\UNC" + name.substr(1);
    return name.substr(1, 2) == L":\\" ? L"\\\\?\\" + name : name;
}

// Without it, Windows itself may ask the user for a disk.
struct TNoBoxes {
    UINT Former = SetErrorMode(SEM_FAILCRITICALERRORS | SEM_NOOPENFILEERRORBOX);
    ~TNoBoxes() { SetErrorMode(Former); }
};

static HANDLE Of(std::intptr_t handle) { return reinterpret_cast<HANDLE>(handle); }

TFile::TFile(const TPath& path, TFileMode mode) : Name(path.wstring()) {
    static const struct {
        DWORD Access, Share, Creation;
    } modes[] = {
        {GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_DELETE, OPEN_EXISTING},   // a new file may take its place meanwhile
        {GENERIC_READ | GENERIC_WRITE, 0, OPEN_EXISTING},
        {GENERIC_READ | GENERIC_WRITE, 0, CREATE_ALWAYS},
        {FILE_APPEND_DATA | SYNCHRONIZE, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_ALWAYS},
    };
    auto& m = modes[int(mode)];
    TNoBoxes noBoxes;
    HANDLE file = CreateFileW(Native(path).c_str(), m.Access, m.Share, nullptr, m.Creation, FILE_ATTRIBUTE_NORMAL,
                              nullptr);
    if (file == INVALID_HANDLE_VALUE) throw EFOpenError(L"Cannot open file \"" + Name + L"\"");
    Handle = reinterpret_cast<std::intptr_t>(file);
}

TFile::~TFile() { CloseHandle(Of(Handle)); }

int64_t TFile::Size() const {
    LARGE_INTEGER size{};
    GetFileSizeEx(Of(Handle), &size);
    return size.QuadPart;
}

constexpr size_t Piece = 1 << 24;

size_t TFile::Read(char* buffer, size_t size) {
    size_t done = 0;
    while (done < size) {
        DWORD n = 0;
        if (!::ReadFile(Of(Handle), buffer + done, DWORD(std::min(size - done, Piece)), &n, nullptr))
            throw EInOutError(L"Cannot read file \"" + Name + L"\"");
        if (n == 0) break;
        done += n;
    }
    return done;
}

void TFile::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        DWORD n = 0;
        if (!::WriteFile(Of(Handle), bytes.data(), DWORD(std::min(bytes.size(), Piece)), &n, nullptr) || !n)
            throw EInOutError(L"Cannot write file \"" + Name + L"\"");
        bytes.remove_prefix(n);
    }
}

void TFile::Flush() {
    if (!FlushFileBuffers(Of(Handle))) throw EInOutError(L"Cannot write file \"" + Name + L"\"");
}

static bool HasType(const TPath& path, bool folder) {
    TNoBoxes noBoxes;
    DWORD attributes = GetFileAttributesW(Native(path).c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && bool(attributes & FILE_ATTRIBUTE_DIRECTORY) == folder;
}

bool FileExists(const TPath& path) { return HasType(path, false); }
bool FolderExists(const TPath& path) { return HasType(path, true); }

bool MakeFolders(const TPath& path) {
    std::wstring name = path.wstring();
    for (size_t end = 0; end < name.size();) {
        end = std::min(name.size(), name.find_first_of(L"\\/", end + 1));
        CreateDirectoryW(Native(name.substr(0, end)).c_str(), nullptr);   // most are there
    }
    return FolderExists(path);
}

bool RemoveFile(const TPath& path) { return DeleteFileW(Native(path).c_str()); }

// Keeps the creation time, the attributes and the rights of the former file, and refuses a read-only one.
static bool Replace(const std::wstring& newer, const std::wstring& name) {
    return FileExists(name)
               ? ReplaceFileW(name.c_str(), newer.c_str(), nullptr, REPLACEFILE_IGNORE_MERGE_ERRORS, nullptr, nullptr)
               : MoveFileExW(newer.c_str(), name.c_str(), MOVEFILE_WRITE_THROUGH);
}

void ReplaceWith(const TPath& newer, const TPath& path) {
    for (int tries = 0; tries < 10; tries++) {
        if (Replace(Native(newer), Native(path))) return;
        DWORD error = GetLastError();
        if (error == ERROR_ACCESS_DENIED && GetFileAttributesW(Native(path).c_str()) & FILE_ATTRIBUTE_READONLY) break;
        Sleep(20);   // virus scanners hold new files for moments
    }
    RemoveFile(newer);
    throw EInOutError(L"Cannot write file \"" + path.wstring() + L"\"");
}

std::vector<TFolderEntry> ListFolder(const TPath& path) {
    std::vector<TFolderEntry> entries;
    TNoBoxes noBoxes;
    WIN32_FIND_DATAW found;
    HANDLE search = FindFirstFileW((Native(path) + L"\\*").c_str(), &found);
    if (search == INVALID_HANDLE_VALUE) return entries;
    do {
        std::wstring_view name = found.cFileName;
        if (name != L"." && name != L"..")
            entries.push_back({found.cFileName, bool(found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY),
                               bool(found.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT)});
    } while (FindNextFileW(search, &found));
    FindClose(search);
    return entries;
}

// File times count steps of 100 ns from the year 1601.
using TSteps = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
constexpr TSteps To1970 = std::chrono::seconds(11'644'473'600);

static std::chrono::system_clock::time_point TimeOf(FILETIME time) {
    TSteps since1601(int64_t(time.dwHighDateTime) << 32 | time.dwLowDateTime);
    return std::chrono::system_clock::time_point(
        std::chrono::duration_cast<std::chrono::system_clock::duration>(since1601 - To1970));
}

std::optional<TTimesOfFile> TimesOf(const TPath& path) {
    WIN32_FILE_ATTRIBUTE_DATA data;
    if (!GetFileAttributesExW(Native(path).c_str(), GetFileExInfoStandard, &data)) return {};
    return TTimesOfFile{TimeOf(data.ftCreationTime), TimeOf(data.ftLastWriteTime),
                        int64_t(data.nFileSizeHigh) << 32 | data.nFileSizeLow};
}

bool SetCreationTime(const TPath& path, std::chrono::system_clock::time_point time) {
    HANDLE file = CreateFileW(Native(path).c_str(), FILE_WRITE_ATTRIBUTES, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                              OPEN_EXISTING, 0, nullptr);
    if (file == INVALID_HANDLE_VALUE) return false;
    int64_t steps = (std::chrono::duration_cast<TSteps>(time.time_since_epoch()) + To1970).count();
    FILETIME created{DWORD(steps), DWORD(steps >> 32)};
    bool done = SetFileTime(file, &created, nullptr, nullptr);
    CloseHandle(file);
    return done;
}

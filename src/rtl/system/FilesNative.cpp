#include "rtl/system/Files.h"
#include <algorithm>
#include <dirent.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

static std::string Native(const TPath& path) {
    std::string name = path.string();
    std::replace(name.begin(), name.end(), '\\', '/');
    return name;
}

static bool IsFolder(int fd) {
    struct stat info {};
    fstat(fd, &info);
    return S_ISDIR(info.st_mode);
}

// false: somebody else uses it
static bool LockFor(int fd, TFileMode mode) {
    static const int locks[] = {LOCK_SH, LOCK_EX, LOCK_EX, 0};
    const int lock = locks[int(mode)];
    return !lock || flock(fd, lock | LOCK_NB) == 0;
}

TFile::TFile(const TPath& path, TFileMode mode) : Name(path.wstring()) {
    static const int flags[] = {O_RDONLY, O_RDWR, O_RDWR | O_CREAT, O_RDWR | O_CREAT | O_APPEND};
    const int fd = open(Native(path).c_str(), flags[int(mode)] | O_CLOEXEC, 0666);
    const bool isFile = fd >= 0 && !IsFolder(fd);
    const bool isOurs = isFile && LockFor(fd, mode);
    const bool isReady = isOurs && (mode != TFileMode::Create || ftruncate(fd, 0) == 0);
    if (!isReady) {
        if (fd >= 0) close(fd);
        throw EFOpenError(L"Cannot open file \"" + Name + L"\"");
    }
    Handle = fd;
}

TFile::~TFile() { close(int(Handle)); }

int64_t TFile::Size() const {
    struct stat info {};
    fstat(int(Handle), &info);
    return info.st_size;
}

size_t TFile::Read(char* buffer, size_t size) {
    size_t done = 0;
    while (done < size) {
        ssize_t n = read(int(Handle), buffer + done, size - done);
        if (n < 0) throw EInOutError(L"Cannot read file \"" + Name + L"\"");
        if (n == 0) break;
        done += size_t(n);
    }
    return done;
}

void TFile::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t n = write(int(Handle), bytes.data(), bytes.size());
        if (n < 0) throw EInOutError(L"Cannot write file \"" + Name + L"\"");
        bytes.remove_prefix(size_t(n));
    }
}

void TFile::Flush() {
    if (fsync(int(Handle))) throw EInOutError(L"Cannot write file \"" + Name + L"\"");
}

static bool HasType(const TPath& path, bool folder) {
    struct stat info;
    return !stat(Native(path).c_str(), &info) && S_ISDIR(info.st_mode) == folder;
}

bool FileExists(const TPath& path) { return HasType(path, false); }
bool FolderExists(const TPath& path) { return HasType(path, true); }

bool MakeFolders(const TPath& path) {
    std::error_code failed;
    std::filesystem::create_directories(Native(path), failed);
    return FolderExists(path);
}

bool RemoveFile(const TPath& path) { return !unlink(Native(path).c_str()); }

void ReplaceWith(const TPath& newer, const TPath& path) {
    std::string name = Native(path);
    struct stat info;
    bool exists = !stat(name.c_str(), &info);
    bool allowed = !exists || (info.st_mode & S_IWUSR && !access(name.c_str(), W_OK));
    if (exists && allowed) chmod(Native(newer).c_str(), info.st_mode & 07777);
    if (allowed && !rename(Native(newer).c_str(), name.c_str())) return;
    RemoveFile(newer);
    throw EInOutError(L"Cannot write file \"" + path.wstring() + L"\"");
}

std::vector<TFolderEntry> ListFolder(const TPath& path) {
    // The library's own iterator ends the program when it finds no memory.
    struct TFolder {
        DIR* const Handle;
        ~TFolder() {
            if (Handle) closedir(Handle);
        }
    } folder{opendir(Native(path).c_str())};
    std::vector<TFolderEntry> entries;
    while (auto* entry = folder.Handle ? readdir(folder.Handle) : nullptr) {
        const TPath name = entry->d_name;
        if (name == "." || name == "..") continue;
        entries.push_back({name.wstring(), FolderExists(path / name), entry->d_type == DT_LNK});
    }
    return entries;
}

// Files have no creation time that could be set here: the last change stands for it.
std::optional<TTimesOfFile> TimesOf(const TPath& path) {
    struct stat info;
    if (stat(Native(path).c_str(), &info)) return {};
    auto time = std::chrono::system_clock::from_time_t(info.st_mtim.tv_sec) +
                std::chrono::nanoseconds(info.st_mtim.tv_nsec);
    return TTimesOfFile{time, time, info.st_size};
}

bool SetCreationTime(const TPath& path, std::chrono::system_clock::time_point time) {
    timespec to{std::chrono::system_clock::to_time_t(time), 0}, times[] = {to, to};
    return !utimensat(AT_FDCWD, Native(path).c_str(), times, 0);
}

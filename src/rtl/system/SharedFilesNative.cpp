#include "rtl/system/SharedFiles.h"
#include <chrono>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

static int OpenLockFile() {
    const auto name = std::filesystem::temp_directory_path() / ("source-atlas-" + std::to_string(getuid()) + ".lock");
    return open(name.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
}

TSharedFilesLock::TSharedFilesLock() : Handle(OpenLockFile()) {
    for (int tries = 0; tries < 300 && !IsHeld; tries++) {
        IsHeld = flock(int(Handle), LOCK_EX | LOCK_NB) == 0;
        if (!IsHeld) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

TSharedFilesLock::~TSharedFilesLock() {
    if (Handle >= 0) close(int(Handle));
}

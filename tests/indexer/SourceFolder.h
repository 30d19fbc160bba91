#pragma once
#include "rtl/system/Files.h"
#include "rtl/system/Services.h"
#include <random>
#include <thread>

// A folder with sources, for one test.
struct TSourceFolder {
    const TPath Folder = std::filesystem::temp_directory_path() /
                         (L"IndexerTest" + std::to_wstring(std::random_device()()));
    ~TSourceFolder() { std::filesystem::remove_all(Folder); }
    void Write(const std::string& name, std::string_view text) const {
        MakeFolders((Folder / name).parent_path());
        SaveBytes(Folder / name, text);
    }
};

// Serves the main thread until it comes true, or for ten seconds.
inline bool Serve(TMainThread& queue, const std::function<bool()>& done) {
    for (int tries = 0; tries < 10'000 && !done(); tries++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        queue.Run();
    }
    return done();
}

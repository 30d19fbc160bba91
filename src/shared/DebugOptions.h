#pragma once

// What the module cache does by itself; a test or a hunt for a fault switches parts of it off.
struct TDebugOptions {
    bool BkGndParsing = true;   // parse waiting modules in the background
    bool CreateThread = true;
    bool AppEvents = true;       // go on when the host is idle
    bool FileSyncCheck = true;   // look for changed files
    bool CheckTimeStamps = true;
};

inline TDebugOptions& DebugOptions() {
    static TDebugOptions options;
    return options;
}

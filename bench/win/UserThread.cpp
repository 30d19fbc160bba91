// For how long at a time the user's thread is busy while the indexer reads the folder that INDEXER_SOURCES names.
#include "Host.h"
#include "rtl/settings/Registry.h"
#include "shared/EngineDefs.h"
#include "shared/files/HostVersions.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

static void ChooseSources(const wchar_t* folder) {
    TRegistryStore store(ProductRegistryKeyOfVersion(ProductVersion) + L"\\SourceIndexer\\" +
                         HostVersionName(*GetHostVersion()));
    store.WriteString({}, L"SearchPath", folder);
    store.WriteString({}, L"FileType", L"*.cs;*.pas;*.inc;*.pp");
    store.WriteString({}, L"AutoScan", L"True");
    store.WriteString({}, L"ScanDelay", L"0");
}

static BOOL CALLBACK LookForEnd(HWND window, LPARAM found) {
    wchar_t text[100];
    GetWindowTextW(window, text, 100);
    if (std::wstring_view(text).starts_with(L"Enter search string")) *reinterpret_cast<bool*>(found) = true;
    return TRUE;
}

// The times of all messages from the start of the indexer until its scan is done, the longest one first.
static std::vector<double> Scan(THost& host, HWND hostWindow) {
    using TClock = std::chrono::steady_clock;
    std::vector<double> times;
    host.Perform({{}, L"show indexer", {}, {}});
    for (bool isDone = false; !isDone; EnumChildWindows(hostWindow, LookForEnd, LPARAM(&isDone))) {
        MSG message;
        GetMessageW(&message, nullptr, 0, 0);
        const auto start = TClock::now();
        DispatchMessageW(&message);
        times.push_back(std::chrono::duration<double, std::milli>(TClock::now() - start).count());
    }
    host.Perform({{}, L"show indexer", {}, {}});
    std::ranges::sort(times, std::greater());
    return times;
}

int main() try {
    const wchar_t* folder = _wgetenv(L"INDEXER_SOURCES");
    if (!folder) throw std::runtime_error("INDEXER_SOURCES names no folder");
    Check(OleInitialize(nullptr));
    ChooseSources(folder);
    THost host;
    // Other programs interrupt this one now and then, but not at the same message each time.
    for (int run = 0; run < 5; run++) {
        const auto times = Scan(host, GetActiveWindow());
        std::printf("%d messages; the longest took %.1f, %.1f and %.1f ms\n", int(times.size()), times[0], times[1],
                    times[2]);
    }
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}

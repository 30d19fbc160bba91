#pragma once
#include "rtl/system/Files.h"
#include <functional>

// Does these jobs in processes of their own, one for each processor at a time, so that a crash ends one job alone. "done" hears
// what a job has written and its result, or Crashed, as soon as it ends.
constexpr int Crashed = 1;
void DoJobs(size_t count, const std::function<int(size_t job)>& run,
            const std::function<void(size_t job, int result, const std::string& output)>& done);

// A folder that is gone with its object.
class TWorkFolder {
public:
    TWorkFolder();
    ~TWorkFolder();
    TWorkFolder(const TWorkFolder&) = delete;
    const TPath Path;
};

struct TProgramResult {
    bool Succeeded;
    std::string Output;
};
TProgramResult RunProgram(const std::vector<std::string>& arguments);

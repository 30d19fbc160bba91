#pragma once
#include "rtl/system/Services.h"
#include "shared/EngineDefs.h"
#include <array>

// How often a command was used.
struct TUsageLogEntry {
    std::wstring Category, Name, Caption;   // the name is its key, without case; the others are for the report
    std::array<int, 3> Counters{};          // by TSourceLanguageKind
    int Total() const { return Counters[0] + Counters[1] + Counters[2]; }
};

// Counts the uses of all commands. The file holds a line Name=0;3;2 for each, and as its time of creation the date
// from which they were counted.
class TUsageLogger {
public:
    explicit TUsageLogger(TPath fileName) : FileName(std::move(fileName)) {}

    void RegisterEntry(std::wstring_view category, std::wstring_view name, std::wstring_view caption = {});
    bool LogUsage(std::wstring_view name, TSourceLanguageKind);   // false: there is no such entry
    const std::vector<TUsageLogEntry>& Entries() const { return All; }
    TClock::TTime StartDate() const { return Start; }

    void RestartCounting();   // after a report was sent
    std::wstring GetReportText() const;
    void LoadFromFile();   // once all entries are registered: others are forgotten
    void SaveToFile() const;

private:
    TUsageLogEntry* Find(std::wstring_view name);

    TPath FileName;
    std::vector<TUsageLogEntry> All;
    TClock::TTime Start = Clock().Now();
    bool Unread = false;   // the file's counters could not be read, and must not be saved over
};
TUsageLogger& UsageLogger();   // the product's, with a file among its local data

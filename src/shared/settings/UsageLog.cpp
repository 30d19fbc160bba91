/*
 * Counts command uses per source language in a list of registered entries and exchanges these
 * counters with a text file. Loading fills in entries that already exist, so registration has to
 * come first. The start of counting isn't in the text but in the file's creation time, which is
 * why restarting and saving both set it. A failed read can block later saving, to keep the
 * counters in the file.
 */
#include "shared/settings/UsageLog.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "rtl/text/TextFile.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/text/Dictionary.h"
#include <algorithm>

TUsageLogger& UsageLogger() {
    static TUsageLogger logger(ProductLocalAppDataDir() + ExtractFileName(Folders().ThisModule()) + L".usage");
    return logger;
}

// The pointer is good until the next registration, which may move the entries in memory.
TUsageLogEntry* TUsageLogger::Find(std::wstring_view name) {
    auto at = std::find_if(All.begin(), All.end(), [&](auto& entry) { return SameText(entry.Name, name); });
    return at == All.end() ? nullptr : &*at;
}

void TUsageLogger::RegisterEntry(std::wstring_view category, std::wstring_view name, std::wstring_view caption) {
    // Registering a name again keeps the first entry with its counters.
    if (!Find(name))
        All.push_back({std::wstring(category), std::wstring(name), std::wstring(caption.empty() ? name : caption)});
}

bool TUsageLogger::LogUsage(std::wstring_view name, TSourceLanguageKind language) {
    auto entry = Find(name);
    if (entry) entry->Counters[language]++;
    return entry;
}

void TUsageLogger::RestartCounting() {
    for (auto& entry : All)
        entry.Counters = {};
    Start = Clock().Now();
    if (FileExists(FileName)) FileTimes().SetCreated(FileName, Start);
}

std::wstring TUsageLogger::GetReportText() const {
    TDictionary lines;
    for (auto& entry : All)
        lines.Add(entry.Name, Format(L"%d;%d;%d", entry.Counters[0], entry.Counters[1], entry.Counters[2]));
    return lines.Text();
}

static void AddCounters(std::wstring_view text, std::array<int, 3>& counters) {
    for (int& counter : counters) {
        // Without a further semicolon the end is that of the text, and what then remains is empty
        // and counts as 0: "4;1" adds 4, 1 and 0.
        size_t end = std::min(text.size(), text.find(L';'));
        counter += IntegerDef(text.substr(0, end), 0);
        text.remove_prefix(std::min(text.size(), end + 1));
    }
}

void TUsageLogger::LoadFromFile() {
    // A later load that succeeds permits saving again.
    Unread = false;
    if (!FileExists(FileName)) return;
    try {
        TDictionary lines;
        lines.SetText(TTextFile::Load(FileName).Text);
        // Cleared after the file was read, so a failure there keeps the present counters.
        // AddCounters adds, and without this a second load would count everything twice.
        for (auto& entry : All)
            entry.Counters = {};
        for (auto& line : lines)
            if (auto entry = Find(line.Name)) AddCounters(line.Value, entry->Counters);
        Start = FileTimes().Created(FileName).value_or(Clock().Now());
    } catch (const EUnsupportedTextEncoding& e) {
        // The file is out of the way then, so Unread stays false and saving may write a new one.
        SetAside(FileName);
        Prompts().ShowError(e.Message());
    } catch (const EError& e) {
        Unread = true;
        Prompts().ShowError(e.Message());
    }
}

void TUsageLogger::SaveToFile() const {
    // The counters in memory lack those of the file, and saving them would lose the latter.
    if (Unread) return;
    try {
        TTextFile{GetReportText(), teAnsi, false}.Save(FileName);
        FileTimes().SetCreated(FileName, Start);   // saving puts a new file in the place of the old one
    } catch (const EError& e) {
        Prompts().ShowError(e.Message());
    }
}

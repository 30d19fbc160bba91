#pragma once
#include "rtl/settings/Store.h"

// What the user typed into the combo boxes before, the latest first: one list for each history key.
class THistoryManager {
public:
    TLines& GetHistory(std::wstring_view key);   // made when missing; stays where it is until it is deleted
    void DeleteHistory(std::wstring_view key) { Histories.erase(Trim(key)); }
    void Clear() { Histories.clear(); }

    // Each section of the store is a history.
    void LoadFromStore(const TStore&);
    void SaveToStore(TStore&) const;

private:
    std::map<std::wstring, TLines, TNoCase> Histories;
};
THistoryManager& HistoryManager();

// Put an entry on top and drop the oldest ones. A max of -1 keeps 60 entries, 0 keeps 30.
void AddHistoryEntry(std::wstring_view text, TLines& history, int max = -1);
void AddHistoryNameValue(std::wstring_view name, std::wstring_view value, TLines& history, int max = -1);

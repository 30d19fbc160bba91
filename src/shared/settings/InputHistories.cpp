#include "shared/settings/InputHistories.h"
#include <algorithm>

THistoryManager& HistoryManager() {
    static THistoryManager manager;
    return manager;
}

static size_t MaxEntries(int max) {
    if (max == -1) return 60;
    if (max == 0) return 30;
    return size_t(std::max(max, 1));
}

static void Cut(TLines& history, int max) {
    if (history.size() > MaxEntries(max)) history.resize(MaxEntries(max));
}

TLines& THistoryManager::GetHistory(std::wstring_view key) { return Histories[Trim(key)]; }

void THistoryManager::LoadFromStore(const TStore& store) {
    Clear();
    for (auto& section : store.ReadSections()) {
        if (Trim(section).empty()) continue;
        auto& history = GetHistory(section) = store.ReadStrings(section);
        Cut(history, -1);
    }
}

void THistoryManager::SaveToStore(TStore& store) const {
    for (auto& section : store.ReadSections())
        if (!Histories.contains(Trim(section))) store.EraseSection(section);
    for (auto& [key, history] : Histories)
        store.WriteStrings(key, history);
}

void AddHistoryEntry(std::wstring_view text, TLines& history, int max) {
    if (text.empty()) return;
    if (history.empty() || !SameText(history[0], text)) {
        std::wstring entry(text);   // the text may stand in the history itself
        std::erase_if(history, [&](auto& old) { return SameText(old, entry); });
        history.insert(history.begin(), std::move(entry));
    }
    Cut(history, max);
}

void AddHistoryNameValue(std::wstring_view name, std::wstring_view value, TLines& history, int max) {
    auto isNamed = [&](std::wstring_view entry) { return SameText(entry.substr(0, entry.find(L'=')), name); };
    if (auto old = std::find_if(history.begin(), history.end(), isNamed); old != history.end()) history.erase(old);
    history.insert(history.begin(), std::wstring(name) + L'=' + std::wstring(value));
    Cut(history, max);
}

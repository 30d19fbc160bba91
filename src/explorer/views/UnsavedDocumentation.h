#pragma once
#include "rtl/settings/Store.h"
#include "rtl/system/Observers.h"
#include "session/history/HistoryManager.h"

// What the user has written in a documentation pane and not saved yet, with the texts that stood there before.
struct TUnsavedDocumentation {
    TLWQHistoryItem Entity;
    TSourceLanguageKind Language = lanUndefined;
    std::wstring FormerText, FormerOneLiner;
    std::wstring Text, OneLiner;
};

// That of explorers that were closed, until one opens again: it is kept among the settings.
class TUnsavedDocumentations {
public:
    void Keep(TUnsavedDocumentation text) { Texts.push_back(std::move(text)); }
    std::optional<TUnsavedDocumentation> Take();   // the one that was kept last
    TSubject<> OnSessionEnd;                       // nobody will close the open panes: they keep their texts now

    void LoadFrom(const TStore&);
    void SaveTo(TStore&) const;

private:
    std::vector<TUnsavedDocumentation> Texts;
};
TUnsavedDocumentations& UnsavedDocumentation();

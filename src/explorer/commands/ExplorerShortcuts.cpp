#include "explorer/commands/ExplorerShortcuts.h"

TExplorerShortcuts& ExplorerShortcuts() {
    static TExplorerShortcuts shortcuts;
    return shortcuts;
}

TKey TExplorerShortcuts::Of(const TExplorerCommand& command) const {
    auto found = Changed.find(&command);
    return found == Changed.end() ? command.ShortCut : found->second;
}

void TExplorerShortcuts::Put(const TExplorerCommand& command, TKey key) {
    if (key == command.ShortCut)
        Changed.erase(&command);
    else
        Changed[&command] = key;
}

void TExplorerShortcuts::Set(const TExplorerCommand& command, TKey key) {
    Put(command, key);
    OnChange.Notify();
}

static constexpr struct {
    TExplorerPart Part;
    const wchar_t *Section, *FormerSection;   // earlier versions had the second one
} Parts[] = {
    {epForm, L"Explorer\\MainShortcutsEx", L"Explorer\\MainShortcuts"},
    {epContents, L"Explorer\\ContentsShortcutsEx", L"Explorer\\ContentsShortcuts"},
    {epMembers, L"Explorer\\DetailsShortcutsEx", L"Explorer\\DetailsShortcuts"},
    {epDocumentation, L"Explorer\\DocShortcutsEx", L"Explorer\\DocShortcuts"},
};

void TExplorerShortcuts::LoadFrom(const TStore& store) {
    Changed.clear();
    for (auto& [part, section, formerSection] : Parts) {
        const bool isNew = !store.ReadSection(section).empty();
        for (auto& command : ExplorerCommands(part))
            if (auto text = store.Find(isNew ? section : formerSection, command.Name))
                Put(command, StoredTextToShortCut(*text));
    }
    OnChange.Notify();
}

void TExplorerShortcuts::SaveTo(TStore& store) const {
    for (auto& [part, section, formerSection] : Parts)
        for (auto& command : ExplorerCommands(part))
            store.WriteString(section, command.Name, ShortCutToStoredText(Of(command)));
}

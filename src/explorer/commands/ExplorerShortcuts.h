#pragma once
#include "explorer/commands/ExplorerCommands.h"
#include "rtl/settings/Store.h"
#include "rtl/system/Observers.h"

// The keys of the explorer's commands, as the user has them.
class TExplorerShortcuts {
public:
    TKey Of(const TExplorerCommand&) const;
    void Set(const TExplorerCommand&, TKey);   // 0: none

    void LoadFrom(const TStore&);
    void SaveTo(TStore&) const;

    TSubject<> OnChange;

private:
    void Put(const TExplorerCommand&, TKey);

    std::map<const TExplorerCommand*, TKey> Changed;   // not by their names: two parts can have the same ones
};
TExplorerShortcuts& ExplorerShortcuts();

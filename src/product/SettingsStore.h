#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/settings/Registry.h"
#include "shared/EngineDefs.h"

// Loads all settings when the product starts, and saves them when it ends or when the user has changed options.
//
// Each group stands for itself: one that can't be read costs no other, and is not saved over. In the registry only what has
// changed here is written: another host may run beside this one, and the user may have changed something else there.
class TLWQSettingsStore {
public:
    TLWQSettingsStore(std::wstring rootKey, std::wstring hostVersion);   // with the groups of the layers below

    using TAccess = std::function<void()>;
    void AddGroup(std::wstring name, TAccess load, TAccess save);   // keeps its settings by itself
    void AddOptions(const std::wstring& section, TPersistent& options);

    TLines LoadSettings();   // what went wrong, for the user
    TLines SaveSettings();   // what was not kept: also the groups that were left as they are because they can't be read

    const std::wstring RootKey;

private:
    using TLoad = std::function<void(const TStore&)>;
    using TSave = std::function<void(TStore&)>;
    void AddKeptGroup(std::wstring name, const std::wstring& key, TLoad load, TSave save);
    void AddLanguage(TSourceLanguageKind language, const std::wstring& hostVersion);

    struct TGroup {
        std::wstring Name;
        TAccess Load, Save;
        bool Loaded = false;
    };
    std::vector<TGroup> Groups;
};

// The files that come with the library go to the user's folders, where he may change them. What is there already stays.
void CopyDefaultFiles(const std::wstring& libraryFolder);

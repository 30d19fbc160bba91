#pragma once
#include "commands/EditorToolsDataModule.h"
#include "host/HostPrompts.h"
#include "host/IntegrationOptions.h"
#include "host/VSServices.h"
#include "product/SettingsStore.h"
#include "rtl/system/WindowsServices.h"
#include "session/MainOptions.h"
#include "shared/WindowsTicker.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"
#include "ui/pictures/ImageLists.h"

// The product while it runs: it starts with the first control of any kind and ends with the last one.
// Its members are the subsystems, in the order in which they start; they end in reverse.
class TVSIDEExpert {
public:
    TVSIDEExpert();
    ~TVSIDEExpert();
    static TVSIDEExpert* Get();   // null: not running

    // Throws in a host that the product does not know.
    void CheckHost() const;
    void SaveAllSettings();

private:
    struct TStart {
        TStart();
    } Start;
    TWindowsServices Services{L"Loomwright Source Atlas"};
    TWindowsTicker Ticker;

public:
    THostPrompts Prompts{::Prompts()};
    TVSIntegrationOptions IntegrationOptions;

private:
    const std::optional<THostKind> Host = GetHostVersion();
    TLWQVSMessageServer Messages;
    TVSModuleTexts ModuleTexts;
    TVSIDEServices IDEServices{Host.value_or(hkVS2003)};
    TLWQVSUseUnitsServices UseUnits;
    TModuleCache Cache;
    TModCacheCodeItemModel CodeItemModel;

    TORVELOptionsObserver ImageStyle{MainOptions(), [](auto) { UseVSPictures(MainOptions().UseVSImages); }};

    std::unique_ptr<TLWQSettingsStore> LoadAllSettings();
    // null in a host that the product does not know
    const std::unique_ptr<TLWQSettingsStore> Settings = LoadAllSettings();
    TTopModuleTracker FrontModule;
    TCurrentEntityTracker CurrentEntity;
    TVSEditorToolsDataModule Commands;
};

// Whoever needs the product holds one of these.
class TProductUse {
public:
    TProductUse();
    ~TProductUse();
    TProductUse(const TProductUse&) = delete;
};

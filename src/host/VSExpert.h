#pragma once
#include "com/MainThreadWindow.h"
#include "host/HostPrompts.h"
#include "host/IntegrationOptions.h"
#include "rtl/WindowsServices.h"
#include "shared/HostVersions.h"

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
    TWindowsServices Services{L"Loomwright Source Atlas"};
    TMainThreadWindow MainThread;

public:
    THostPrompts Prompts{::Prompts()};
    TVSIntegrationOptions IntegrationOptions;

private:
    void LoadAllSettings();
    const std::optional<THostKind> Host = GetHostVersion();
    bool SettingsLoaded = false;
};

// Whoever needs the product holds one of these.
class TProductUse {
public:
    TProductUse();
    ~TProductUse();
    TProductUse(const TProductUse&) = delete;
};

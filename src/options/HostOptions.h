#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/system/Services.h"

// What the host keeps, and the user can change among the product's options.
struct THostOptions : TService<THostOptions> {
    struct TKeyBinding {
        std::wstring Command, Default, Assigned;
    };
    virtual ~THostOptions() = default;
    virtual std::wstring Version() { return {}; }
    virtual TPersistent* IntegrationOptions() { return nullptr; }
    virtual std::vector<TKeyBinding> KeyBindings() { return {}; }   // of the product's commands
    virtual void RemoveKeyBindings() {}
    virtual void EraseCommands() {}
};
inline THostOptions& HostOptions() { return THostOptions::Get(); }

#include "host/ToolControls.h"
#include "host/VSExpert.h"
#include "rtl/settings/Registry.h"
#include "shared/EngineDefs.h"
#include "shared/files/HostVersions.h"
#include "ui/toolbars/DockConfigs.h"

// Each version of the host has its own layout.
static TRegistryStore DockLayoutStore() {
    return TRegistryStore(ProductRegistryKeyOfVersion(ProductVersion) + L"\\EditorTools\\" +
                          HostVersionName(*GetHostVersion()));
}

STDMETHODIMP TLWQVSToolWindow::Connect() {
    return Answer([&] {
        if (!Tools) throw EComError(E_UNEXPECTED, L"This control was disconnected; the toolbars need a new one");
        TVSIDEExpert::Get()->CheckHost();
        TDockConfiguration layout;
        layout.LoadFrom(DockLayoutStore());
        layout.Apply(Tools->DefaultDock);
        Connected = true;
    });
}

STDMETHODIMP TLWQVSToolWindow::Disconnect() {
    return Answer([&] {
        if (std::exchange(Connected, false)) {
            TDockConfiguration layout;
            layout.Capture(Tools->DefaultDock);
            auto store = DockLayoutStore();
            layout.SaveTo(store);
        }
        Tools.reset();
        SetForm({});
    });
}

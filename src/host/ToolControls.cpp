#include "host/ToolControls.h"
#include "host/VSClient.h"
#include "host/VSExpert.h"
#include "rtl/settings/Registry.h"
#include "rtl/text/Format.h"
#include "shared/EngineDefs.h"
#include "shared/files/HostVersions.h"
#include "ui/toolbars/DockLayouts.h"
#include <algorithm>

// Each version of the host has its own layout.
static TRegistryStore DockLayout() {
    return TRegistryStore(ProductRegistryKeyOfVersion(ProductVersion) + L"\\EditorTools\\" +
                          HostVersionName(*GetHostVersion()));
}

STDMETHODIMP TLWQVSToolWindow::Connect() {
    return Answer([&] {
        if (!Tools) throw EComError(E_UNEXPECTED, L"This control was disconnected; the toolbars need a new one");
        TVSIDEExpert::Get()->CheckHost();
        LoadDockLayout(Tools->DefaultDock, DockLayout());
        Connected = true;
    });
}

STDMETHODIMP TLWQVSToolWindow::Disconnect() {
    return Answer([&] {
        if (std::exchange(Connected, false)) {
            auto layout = DockLayout();
            SaveDockLayout(Tools->DefaultDock, layout);
        }
        Tools.reset();
        SetForm({});
    });
}

STDMETHODIMP TVSSourceIndexerForm::Connect() {
    return Answer([&] {
        if (Disconnected) throw EComError(E_UNEXPECTED, L"This control was disconnected; the indexer needs a new one");
    });
}

STDMETHODIMP TVSSourceIndexerForm::Disconnect() {
    return Answer([&] {
        Disconnected = true;
        SetForm({});
    });
}

STDMETHODIMP TVSSourceIndexerForm::Command(LONG id) {
    static constexpr long known[] = {0, 1, 2, 10, 11};
    Answer([&] {
        if (!Disconnected && std::ranges::find(known, id) == std::end(known))
            VSClient().ShowError(Format(L"Unknown command %d received", id));
    });
    return S_OK;
}

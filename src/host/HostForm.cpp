#include "host/HostForm.h"
#include "host/EditorCommands.h"
#include "host/VSExpert.h"
#include "ui/win/Window.h"

TLWQVSHostForm::TLWQVSHostForm(IUnknown* outer) : TToolControl(outer) { SetForm(Explorer); }

STDMETHODIMP TLWQVSHostForm::Connect(ILWQVSClient* client) {
    return Answer([&] {
        if (!client) throw EComError(E_INVALIDARG, L"Connect needs a client");
        if (!Explorer) throw EComError(E_UNEXPECTED, L"This control was disconnected; the explorer needs a new one");
        TVSIDEExpert::Get()->CheckHost();
        Host.emplace(client);
        try {
            ShowModule(VSClient().GetTopModule());
            MainWindow() = VSClient().GetParentWnd();
            TVSIDEExpert::Get()->IntegrationOptions.SendToHost();
        } catch (...) {
            Host.reset();   // it will take us for not connected
            throw;
        }
        CommandsDisabled = false;
        TVSIDEExpert::Get()->Prompts.HostConnected();
    });
}

STDMETHODIMP TLWQVSHostForm::Disconnect() {
    return Answer([&] {
        if (!Host) return;
        Host.reset();
        CommandsDisabled = VSClient().IsNull();   // another explorer's host may still want them
        Explorer.reset();
        SetForm({});
    });
}

STDMETHODIMP TLWQVSHostForm::TopModuleChange(BSTR fileName) {
    return Answer([&] { ShowModule(TextOf(fileName)); });
}

// The host reports the closed editor before the next one comes to the front.
STDMETHODIMP TLWQVSHostForm::ModuleClosed(BSTR) {
    return Answer([&] {
        MainThread().Post([this, held = TComPtr<ILWQVSHostForm>(this)] {
            if (VSClient().GetTopModule().empty()) ShowModule({});
        });
    });
}

STDMETHODIMP TLWQVSHostForm::EditorCommand(LONG id) {
    Answer([&] { ExecuteEditorCommand(id); });
    return S_OK;   // the host has shown what went wrong
}

STDMETHODIMP TLWQVSHostForm::SpecialKeyDown(LONG, VARIANT_BOOL* handled) {
    *handled = VARIANT_FALSE;
    return S_OK;
}

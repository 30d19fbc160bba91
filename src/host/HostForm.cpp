#include "host/HostForm.h"
#include "commands/EditorToolsDataModule.h"
#include "host/EditorCommands.h"
#include "host/VSExpert.h"
#include "host/VSModuleLink.h"
#include "rtl/settings/Values.h"
#include "ui/win/Window.h"

TLWQVSHostForm::TLWQVSHostForm(IUnknown* outer) : TToolControl(outer) {
    Explorer->OnRenameCancelled = [] { VSClient().SetClientData(cdExplorerTookFocus); };
    SetForm(Explorer);
}

STDMETHODIMP TLWQVSHostForm::Connect(ILWQVSClient* client) {
    return Answer([&] {
        if (!client) throw EComError(E_INVALIDARG, L"Connect needs a client");
        if (!Explorer) throw EComError(E_UNEXPECTED, L"This control was disconnected; the explorer needs a new one");
        TVSIDEExpert::Get()->CheckHost();
        Host.emplace(client);
        try {
            TopModuleTracker().SetTopModule(VSClient().GetTopModule());
            MainWindow() = VSClient().GetParentWnd();
            TVSIDEExpert::Get()->IntegrationOptions.SendToHost();
            TellTip();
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
        if (CommandsDisabled) {
            TopModuleTracker().SetTopModule(L"");
            MainWindow() = nullptr;
        }
        Explorer.reset();
        SetForm({});
        if (CommandsDisabled) TVSIDEExpert::Get()->Product.Save();   // this may be the last that we hear of the host
    });
}

// What happens in the host

STDMETHODIMP TLWQVSHostForm::TopModuleChange(BSTR fileName) {
    return Answer([&] { TopModuleTracker().SetTopModule(TextOf(fileName)); });
}

STDMETHODIMP TLWQVSHostForm::ModuleModified(BSTR fileName) {
    return Answer([&] {
        ModuleWasModified(TextOf(fileName));
        Modified = true;
    });
}

STDMETHODIMP TLWQVSHostForm::ModuleOpened(BSTR fileName) {
    return Answer([&] { ModuleWasOpened(TextOf(fileName)); });
}

// The host reports the closed editor before the next one comes to the front.
STDMETHODIMP TLWQVSHostForm::ModuleClosed(BSTR fileName) {
    return Answer([&] {
        ModuleWasClosed(TextOf(fileName));
        MainThread().Post([] {
            if (VSClient().GetTopModule().empty()) TopModuleTracker().SetTopModule(L"");
        });
    });
}

STDMETHODIMP TLWQVSHostForm::ApplicationIdle() {
    return Answer([this] {
        ModuleCache().ApplyPendingResults();
        EditorToolsDataModule().Update();
        TVSIDEExpert::Get()->Product.SaveInIdleTime();
        if (!std::exchange(Modified, false)) return;
        ReadLastEditPosition();
        ShowCurrentModule();
    });
}

// The host names the first visible line, the line and the file, with points between them.
void TLWQVSHostForm::ReadLastEditPosition() {
    auto text = VSClient().GetClientData(cdLastEditPosition);
    auto first = text.find(L'.');
    if (first == text.npos) return;
    auto second = text.find(L'.', first + 1);
    if (second == text.npos) return;
    auto fileName = text.substr(second + 1);
    if (!FileExists(fileName)) return;
    NavigationHistory().SetLastEditPosition(fileName, IntegerDef(text.substr(0, first), -1),
                                            IntegerDef(text.substr(first + 1, second - first - 1), -1));
}

STDMETHODIMP TLWQVSHostForm::ApplicationActivate() {
    return Answer([] { ModuleCache().CheckAllModules(); });
}

void TLWQVSHostForm::FocusMoved() {
    TToolControl::FocusMoved();
    ShowCurrentModule();
}

// While the user works here he looks at it, and nobody types into the editor.
void TLWQVSHostForm::ShowCurrentModule() {
    if (HasFocus && !FrontModule().HasCurrentModule()) FrontModule().EnsureModuleCurrent();
}

STDMETHODIMP TLWQVSHostForm::EditorCommand(LONG id) {
    if (!IsUserThread()) return RPC_E_WRONG_THREAD;
    Answer([&] { ExecuteEditorCommand(id); });
    return S_OK;   // the host has shown what went wrong
}

STDMETHODIMP TLWQVSHostForm::SpecialKeyDown(LONG, VARIANT_BOOL* handled) { return AnswerWith(handled, VARIANT_FALSE); }

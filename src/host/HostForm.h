#pragma once
#include "com/FormControl.h"
#include "explorer/ExplorerForm.h"
#include "host/VSClient.h"

// The explorer's control: the host shows it in a tool window, connects it and reports its editor events to it.
class TLWQVSHostForm : public TToolControl<LWQVSHostForm, ILWQVSHostForm, ILWQVSHostFormEvents, 205, 207> {
public:
    explicit TLWQVSHostForm(IUnknown* outer);
    ~TLWQVSHostForm() { TLWQVSHostForm::Disconnect(); }   // not every host says good-bye

    STDMETHODIMP Connect(ILWQVSClient* client) override;
    STDMETHODIMP Disconnect() override;   // for good: the host makes a new control to show the explorer again
    STDMETHODIMP TopModuleChange(BSTR fileName) override;
    STDMETHODIMP ModuleModified(BSTR fileName) override;
    STDMETHODIMP ModuleOpened(BSTR fileName) override;
    STDMETHODIMP ModuleClosed(BSTR fileName) override;
    STDMETHODIMP EditorCommand(LONG id) override;
    STDMETHODIMP ApplicationIdle() override;
    STDMETHODIMP ApplicationActivate() override;
    STDMETHODIMP SpecialKeyDown(LONG, VARIANT_BOOL* handled) override;

private:
    void FocusMoved() override;
    void ReadLastEditPosition();
    void ShowCurrentModule();

    std::shared_ptr<TLWExplorerForm> Explorer = std::make_shared<TLWExplorerForm>();   // none: disconnected
    std::optional<TVSConnection> Host;
    bool Modified = false;   // a module, since the host was idle
};

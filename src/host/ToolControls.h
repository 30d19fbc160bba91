// The controls that the host shows beside the explorer.
#pragma once
#include "com/FormControl.h"
#include "explorer/insight/EditorToolsPane.h"
#include "LWQVSHost.h"

// The strip of toolbars above the host's editor.
class TLWQVSToolWindow : public TToolControl<LWQVSToolWindow, ITLWQVSToolWindow, ITLWQVSToolWindowEvents, 201, 206> {
public:
    explicit TLWQVSToolWindow(IUnknown* outer) : TToolControl(outer) { SetForm(Tools); }
    ~TLWQVSToolWindow() { TLWQVSToolWindow::Disconnect(); }   // not every host says good-bye
    STDMETHODIMP Connect() override;
    STDMETHODIMP Disconnect() override;   // for good, also when it was not connected
    STDMETHODIMP Command(LONG) override { return S_OK; }

private:
    std::shared_ptr<TEditorToolsPane> Tools = std::make_shared<TEditorToolsPane>();   // none: disconnected
    bool Connected = false;
};

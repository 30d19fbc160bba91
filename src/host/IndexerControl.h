// The source indexer in a tool window of the host.
#pragma once
#include "com/FormControl.h"
#include "commands/ToolServices.h"
#include "indexer/IndexerServices.h"
#include "LWQVSHost.h"

class TSourceIndexerForm;

class TVSSourceIndexerForm
    : public TToolControl<VSSourceIndexerForm, IVSSourceIndexerForm, IVSSourceIndexerFormEvents, 201, 206> {
public:
    explicit TVSSourceIndexerForm(IUnknown* outer);
    ~TVSSourceIndexerForm() { TVSSourceIndexerForm::Disconnect(); }   // not every host says good-bye
    STDMETHODIMP Connect() override;
    STDMETHODIMP Disconnect() override;   // for good, also when it was not connected
    STDMETHODIMP Command(LONG id) override;

private:
    std::shared_ptr<TSourceIndexerForm> Indexer;   // null: disconnected
};

void SaveIndexerSettings();   // of all that are open

struct TVSIndexerServices : ISourceIndexerServices {
    bool CanOpenFiles() const override { return true; }
    void ShowIndexerWindow() override;
    std::wstring GetTopModule() override;
    std::wstring GetRegistryKey() const override;
    bool IsDebuggerRunning() const override;
};

// What commands and the explorer want of the indexer. It shows its window first: the host may make the control only then.
struct TVSIndexerInterface : IIndexerInterface {
    bool IsNull() const override { return false; }
    void Activate(bool wordAtCursor) override;
    void Search(const std::wstring& text) override;
    void SearchInFile(const std::wstring& text) override;
    void FindInFile() override;
    void NextMatch(bool forward) override;
};

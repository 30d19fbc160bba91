#include "host/IndexerControl.h"
#include "host/VSClient.h"
#include "host/VSExpert.h"
#include "indexer/IndexerForm.h"
#include "product/Product.h"
#include "rtl/text/Format.h"
#include "shared/files/HostVersions.h"
#include "shared/files/Paths.h"

static std::vector<std::weak_ptr<TSourceIndexerForm>> Indexers;   // of all controls; the last one answers to commands

TVSSourceIndexerForm::TVSSourceIndexerForm(IUnknown* outer)
    : TToolControl(outer), Indexer(std::make_shared<TSourceIndexerForm>()) {
    SetForm(Indexer);
    Indexers.push_back(Indexer);
}

STDMETHODIMP TVSSourceIndexerForm::Connect() {
    return Answer([&] {
        if (!Indexer) throw EComError(E_UNEXPECTED, L"This control was disconnected; the indexer needs a new one");
        Indexer->Connected();
    });
}

STDMETHODIMP TVSSourceIndexerForm::Disconnect() {
    return Answer([&] {
        const auto indexer = std::exchange(Indexer, {});
        if (!indexer) return;
        std::erase_if(Indexers, [&](auto& known) { return known.lock() == indexer; });
        SetForm({});
        indexer->SaveSettings();
    });
}

void SaveIndexerSettings() {
    for (auto& known : Indexers)
        if (auto indexer = known.lock()) indexer->SaveSettings();
}

static void SearchInFrontModule(TSourceIndexerForm& indexer, const std::wstring& text) {
    indexer.SearchInFile(VSClient().GetTopModule(), text);
    indexer.FocusSearchOrView();
}

static void Execute(TSourceIndexerForm& indexer, long command) {
    switch (command) {
    case 1: indexer.SearchWordAtCursor(); [[fallthrough]];
    case 0: return indexer.FocusSearchOrView();
    case 2: return SearchInFrontModule(indexer, FrontModule().EditorInterface().GetSelText());
    case 10: return indexer.StepMatch(sdNext);
    case 11: return indexer.StepMatch(sdPrevious);
    default: throw EZERavuvException(Format(L"Unknown command %d received", command));
    }
}

STDMETHODIMP TVSSourceIndexerForm::Command(LONG id) {
    if (!IsUserThread()) return RPC_E_WRONG_THREAD;
    Answer([&] {
        const auto indexer = Indexer;   // the command may make the host close this control
        if (!indexer) return;
        const TProductUse use;
        try {
            Execute(*indexer, id);
        } catch (const EAbort&) {
        } catch (const std::exception& error) {
            TVSIDEExpert::Get()->Prompts.ShowInHost(Wide(error.what()));
        }
    });
    return S_OK;   // the host has shown what went wrong
}

// What others want of it

static std::shared_ptr<TSourceIndexerForm> ShownIndexer() {
    VSClient().ForceVisible(htIndexer);
    if (Indexers.empty()) throw EAbort();
    return Indexers.back().lock();
}

void TVSIndexerInterface::Activate(bool wordAtCursor) { Execute(*ShownIndexer(), wordAtCursor ? 1 : 0); }
void TVSIndexerInterface::FindInFile() { Execute(*ShownIndexer(), 2); }

// Who steps through the matches in the editor stays there: a host may give the focus to what it shows.
void TVSIndexerInterface::NextMatch(bool forward) {
    auto& editor = FrontModule().EditorInterface();
    const bool inEditor = editor.IsEditorFocused();
    ShownIndexer()->StepMatch(forward ? sdNext : sdPrevious);
    if (inEditor && !editor.IsEditorFocused()) editor.FocusEditor();
}

void TVSIndexerInterface::SearchInFile(const std::wstring& text) { SearchInFrontModule(*ShownIndexer(), text); }
void TVSIndexerInterface::Search(const std::wstring& text) {
    const auto indexer = ShownIndexer();
    indexer->SearchFor(text);
    indexer->FocusSearchOrView();
}

// What it wants of the host

void TVSIndexerServices::ShowIndexerWindow() { VSClient().ForceVisible(htIndexer); }
std::wstring TVSIndexerServices::GetTopModule() { return VSClient().GetTopModule(); }
bool TVSIndexerServices::IsDebuggerRunning() const { return IsDebuggerPresent(); }

std::wstring TVSIndexerServices::GetRegistryKey() const {
    const auto host = GetHostVersion();
    if (!host) return {};
    return ProductRegistryKeyOfVersion(ProductVersion) + L"\\SourceIndexer\\" + HostVersionName(*host);
}

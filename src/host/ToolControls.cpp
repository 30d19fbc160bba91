#include "host/ToolControls.h"
#include "host/VSClient.h"
#include "rtl/text/Format.h"
#include <algorithm>

STDMETHODIMP TLWQVSToolWindow::Disconnect() {
    return Answer([&] { SetForm({}); });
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

#include "host/EditorCommands.h"
#include "commands/EditorToolsDataModule.h"
#include "host/VSClient.h"
#include "host/VSExpert.h"

void ExecuteEditorCommand(long id) {
    if (CommandsDisabled || !TVSIDEExpert::Get() || IsHostBlocked()) return;
    const TProductUse use;   // the host may let go of its controls while a dialog of the command is open
    try {
        EditorToolsDataModule().ExecuteCommand(id);
    } catch (const EAbort&) {
    } catch (const std::exception& error) {
        if (VSClient().IsNull()) throw;
        TVSIDEExpert::Get()->Prompts.ShowInHost(Wide(error.what()));
    }
}

// Hosts that call us directly rely on S_OK. A script can do something with the error.
STDMETHODIMP TLWQVSEditorCommands::ExecuteCommand(LONG id) {
    if (!IsUserThread()) return RPC_E_WRONG_THREAD;
    HRESULT result = Answer([&] { ExecuteEditorCommand(id); });
    return LateBound ? result : S_OK;
}

STDMETHODIMP TLWQVSEditorCommands::Invoke(DISPID id, REFIID face, LCID locale, WORD flags, DISPPARAMS* arguments,
                                          VARIANT* result, EXCEPINFO* error, UINT* badArgument) {
    LateBound = true;
    HRESULT done = TLateBound::Invoke(id, face, locale, flags, arguments, result, error, badArgument);
    LateBound = false;
    return done;
}

// The editor commands, reached by number: from the host form, from typed hosts and from scripts.
#pragma once
#include "com/ComObject.h"
#include "LWQVSHost.h"

inline bool CommandsDisabled = false;   // since Passivate, or since the last host disconnected

// Runs a command. The host shows what went wrong; while none is connected the error goes to the caller.
void ExecuteEditorCommand(long id);

class TLWQVSEditorCommands : public TComObject<TLateBound<ILWQVSEditorCommands, IDispatch>> {
public:
    using TComObject::TComObject;

    STDMETHODIMP ExecuteCommand(LONG id) override;
    STDMETHODIMP Passivate() override {
        CommandsDisabled = true;
        return S_OK;
    }
    STDMETHODIMP Invoke(DISPID id, REFIID, LCID, WORD flags, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override;

private:
    bool LateBound = false;   // the call that runs now
};

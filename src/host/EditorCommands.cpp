#include "host/EditorCommands.h"
#include "host/VSClient.h"
#include "rtl/Format.h"
#include <algorithm>

// The numbers that hosts know, from first to last.
static constexpr struct {
    long First, Last;
} Known[] = {{0, 8},   {10, 14}, {20, 26}, {30, 32}, {34, 34}, {40, 46},
             {50, 51}, {53, 56}, {58, 80}, {82, 85}, {90, 90}, {96, 96}};

void ExecuteEditorCommand(long id) try {
    if (CommandsDisabled) return;
    bool known = std::ranges::any_of(Known, [=](auto& range) { return id >= range.First && id <= range.Last; });
    if (!known) throw EZERavuvException(Format(L"Unknown Command %d received", id));
} catch (const EAbort&) {
} catch (const std::exception& error) {
    auto host = VSClient();
    if (host.IsNull()) throw;
    host.ShowError(Wide(error.what()));
}

// Hosts that call us directly rely on S_OK. A script can do something with the error.
STDMETHODIMP TLWQVSEditorCommands::ExecuteCommand(LONG id) {
    HRESULT result = Answer([&] { ExecuteEditorCommand(id); });
    return LateBound ? result : S_OK;
}

STDMETHODIMP TLWQVSEditorCommands::Invoke(DISPID id, REFIID face, LCID locale, WORD flags, DISPPARAMS* arguments, VARIANT* result,
                                          EXCEPINFO* error, UINT* badArgument) {
    LateBound = true;
    HRESULT done = TLateBound::Invoke(id, face, locale, flags, arguments, result, error, badArgument);
    LateBound = false;
    return done;
}

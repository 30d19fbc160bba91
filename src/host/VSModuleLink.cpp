#include "host/VSModuleLink.h"
#include "host/VSClient.h"
#include "host/VSEditorInterface.h"
#include "host/VSSynchronizer.h"
#include "session/TopModuleTracker.h"

TVSModuleLink::TVSModuleLink(TModuleEditors editors)
    : TLWQModuleLink(std::make_unique<TVSModLinkEditorInterface>(*this),
                     std::make_unique<TVSModLinkSynchronizer>(*this), std::move(editors)) {}

// A host that can't tell of its changes has perhaps a newer text. Whoever wants to change it will hear what is wrong.
bool TVSModuleLink::EnsureModuleCurrent() {
    try {
        VSClient().ForceSynchronization();
    } catch (const std::exception&) {
        return false;
    }
    return TLWQModuleLink::EnsureModuleCurrent();
}

// To undo the last command would take back what the user has done since.
static void ForgetUndo() {
    auto& writer = FrontModule().Synchronizer();
    if (!writer.IsUpdating()) writer.ClearUndo();
}

void ModuleWasModified(const std::wstring& fileName) {
    ForgetUndo();
    auto module = ModuleCache().FindByFileName(fileName);
    if (!module) return;
    module->IsTouched = true;
    ModuleCache().MarkModuleModified(*module);
    ModuleCache().MoveToFront(*module);
}

void ModuleWasOpened(const std::wstring& fileName) {
    ForgetUndo();
    auto module = ModuleCache().FindOrAdd(fileName);
    if (!module) return;
    module->ViewState.reset();   // the user sees it anew
    module->IsTouched = false;
    if (module->IsCurrent()) ModuleCache().MarkModuleModified(*module);   // its file may have changed since it was read
}

void ModuleWasClosed(const std::wstring& fileName) { ModuleWasModified(fileName); }   // it is read from its file again

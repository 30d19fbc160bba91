#include "host/VSExpert.h"
#include "com/ComServer.h"
#include "com/MainThreadWindow.h"
#include "host/VSModuleLink.h"
#include "ui/win/Window.h"

// No static object owns it, as a host may end while it still holds a control. The product must not end then: its threads are
// gone, and so are the static objects that it would save.
static TVSIDEExpert* Expert = nullptr;
static int Uses = 0;

TVSIDEExpert* TVSIDEExpert::Get() { return Expert; }
bool IsUserThread() { return !Expert || Expert->Prompts.IsMainThread(); }

TVSIDEExpert::TStart::TStart() {
    KeepModuleLoaded();   // our windows and hooks must not outlive our code
    // It stays: the last control may go in work that its queue has just begun.
    [[maybe_unused]] static auto* const mainThread = new TMainThreadWindow;
    UseWindows();
}

TVSIDEExpert::TVSIDEExpert()
    : Product({.Kind = Host,
               .Options = &IntegrationOptions,
               .MakeModuleLink = [](auto editors) { return std::make_unique<TVSModuleLink>(std::move(editors)); },
               .MakeCommands = [] { return std::make_unique<TVSEditorToolsDataModule>(); }}) {
    if (Host) CommEndPoint.emplace();
}

void TVSIDEExpert::CheckHost() const {
    if (!Host)
        throw EZERavuvException(L"Loomwright Source Atlas works in Visual Studio 2003, 2005, 2008 and 2010 only.");
}

TProductUse::TProductUse() {
    if (!Uses) Expert = new TVSIDEExpert;
    Uses++;
}

TProductUse::~TProductUse() {
    Uses--;
    if (!Uses) delete std::exchange(Expert, nullptr);
}

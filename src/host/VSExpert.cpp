#include "host/VSExpert.h"
#include "com/ComServer.h"
#include "com/MainThreadWindow.h"
#include "host/VSModuleLink.h"
#include "ui/win/Window.h"

static std::unique_ptr<TVSIDEExpert> Expert;
static int Uses = 0;

TVSIDEExpert* TVSIDEExpert::Get() { return Expert.get(); }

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
    if (!Uses) Expert = std::make_unique<TVSIDEExpert>();
    Uses++;
}

TProductUse::~TProductUse() {
    Uses--;
    if (!Uses) Expert.reset();
}

#include "host/VSExpert.h"
#include "com/ComServer.h"
#include "host/VSClient.h"
#include "rtl/Registry.h"
#include "shared/EngineDefs.h"
#include "ui/win/Window.h"

static const std::wstring OptionsSection = L"Options";
static std::unique_ptr<TVSIDEExpert> Expert;
static int Uses = 0;

static TRegistryStore Settings() { return TRegistryStore(ProductRegistryKeyOfVersion(3)); }

TVSIDEExpert* TVSIDEExpert::Get() { return Expert.get(); }

TVSIDEExpert::TVSIDEExpert() {
    KeepModuleLoaded();   // our windows and hooks must not outlive our code
    UseWindows();
    if (Host) Guard([this] { LoadAllSettings(); });
}

TVSIDEExpert::~TVSIDEExpert() {
    Guard([this] { SaveAllSettings(); });
}

void TVSIDEExpert::CheckHost() const {
    if (!Host) throw EZERavuvException(L"Loomwright Source Atlas works in Visual Studio 2003, 2005, 2008 and 2010 only.");
}

void TVSIDEExpert::LoadAllSettings() {
    LoadProperties(IntegrationOptions, Settings(), OptionsSection);
    SettingsLoaded = true;
}

// What could not be read must not be overwritten.
void TVSIDEExpert::SaveAllSettings() {
    if (!SettingsLoaded) return;
    auto settings = Settings();
    SaveProperties(IntegrationOptions, settings, OptionsSection);
}

TProductUse::TProductUse() {
    if (!Uses) Expert = std::make_unique<TVSIDEExpert>();
    Uses++;
}

TProductUse::~TProductUse() {
    if (!--Uses) Expert.reset();
}

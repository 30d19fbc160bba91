// What the product's layers below ask of the host.
#pragma once
#include "commands/EditorToolsDataModule.h"
#include "engine/IDEServices.h"
#include "options/HostOptions.h"
#include "shared/files/HostVersions.h"
#include "shared/MessageServer.h"
#include "sourcemodel/cache/ModuleTexts.h"

struct TVSModuleTexts : TModuleTexts {
    bool IsOpenInHost(const std::wstring& fileName) override;
    std::optional<std::wstring> ReadTextFromHost(const std::wstring& fileName) override;
    bool ChangeModuleText(const std::wstring& fileName, const TChange&) override;
};

struct TLWQVSMessageServer : TLWQMessageServer {
    void AddMessageEx(const std::wstring& category, const std::wstring& text) override;
    void ShowMessages() override;
};

// The host's own tools, run on the name of an entity.
class TVSIDEServices : public TLWQIDEServices {
public:
    explicit TVSIDEServices(THostKind host) : Host(host) {}
    bool IsHostService() const override { return true; }
    TSet<TIDEService> AvailableServices() const override;
    void Run(TIDEService, TCodeItem*, TEditorInterface&) override;

private:
    const THostKind Host;
};

class TVSHostOptions : public THostOptions {
public:
    explicit TVSHostOptions(TPersistent& integration) : Integration(integration) {}
    std::wstring Version() override;
    TPersistent* IntegrationOptions() override { return &Integration; }
    std::vector<TKeyBinding> KeyBindings() override;
    void RemoveKeyBindings() override;
    void EraseCommands() override;

private:
    TPersistent& Integration;
};

struct TLWQVSUseUnitsServices : TUseUnitsServices {
    TLines GetProjectFiles() override;
    void OpenFile(const std::wstring& fileName) override;
};

class TVSEditorToolsDataModule : public TEditorToolsDataModule {
public:
    TExplorerWindow& GetExplorer() override;
    void CatchUp() override;
};

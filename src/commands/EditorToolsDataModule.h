#pragma once
#include "commands/CommandTable.h"
#include "commands/ToolServices.h"
#include "session/EntityTracker.h"
#include "ui/Actions.h"
#include <deque>

// A command as it stands now, for all buttons and menus that show it.
class TCommandAction : public TAction {
public:
    explicit TCommandAction(const TEditorCommand&);
    const TEditorCommand& Command;
};

// The commands of the editor. They follow the entity at the caret and the language of the front module.
class TEditorToolsDataModule : public TService<TEditorToolsDataModule> {
public:
    TEditorToolsDataModule();
    virtual ~TEditorToolsDataModule() = default;

    std::deque<TCommandAction> LWQActions;   // in the order of the table
    TCommandAction* FindAction(std::wstring_view name);

    void ExecuteCommand(long id);    // of the host; raises what the user has to be told
    void Execute(TCommandAction&);   // as buttons and menus do
    void Update();                   // the host is idle
    TSubject<> OnChange;             // actions look different now
    // The user may have typed, or gone to another place or file, a moment ago. He means what he sees now.
    virtual void CatchUp();
    virtual TExplorerWindow& GetExplorer() { return ExplorerWindow(); }   // and shows it

private:
    void UpdateEntityActions(const TCurrentEntityInfo&);
    void UpdateLanguageActions();
    void UpdateActions();

    TCommandContext Context;
    TLWQModuleLink::TObserver LinkObserver{FrontModule(), [this](TModuleEvent event) {
                                               if (event == meLanguageChange) UpdateLanguageActions();
                                           }};
    TSubject<const TCurrentEntityInfo&>::TObserver EntityObserver{
        CurrentEntityTracker().OnEntityChanged,
        [this](const TCurrentEntityInfo& entity) { UpdateEntityActions(entity); }};
};
inline TEditorToolsDataModule& EditorToolsDataModule() { return TEditorToolsDataModule::Get(); }

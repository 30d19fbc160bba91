#include "commands/EditorToolsDataModule.h"
#include "rtl/text/Format.h"
#include "rtl/text/Words.h"
#include "shared/settings/UsageLog.h"
#include "ui/pictures/ImageLists.h"

static const TCommandText& TextOf(const TEditorCommand& command) {
    return command.Text.Caption ? command.Text : *FindCommandText(command.Text.Number);
}

static void Run(const TEditorCommand& command) {
    if (!command.Flags.Has(cfUncounted)) UsageLogger().LogUsage(command.Name, TopModuleTracker().GetLanguageKind());
    command.Run();
}

TCommandAction::TCommandAction(const TEditorCommand& command)
    : TAction(TextOf(command).Caption, [&command] { Run(command); }), Command(command) {
    Name = command.Name;
    Hint = DecodeLineBreaks(TextOf(command).Hint);
    Picture = CommandPicture(command.Text.Number);
    ShortCut = command.ShortCut;
}

TEditorToolsDataModule::TEditorToolsDataModule() {
    for (auto& command : EditorCommandTable())
        if (command.Run) LWQActions.emplace_back(command);
    for (auto& action : LWQActions)
        UsageLogger().RegisterEntry(L"Editor", action.Name, Plain(action.Text));
    UpdateLanguageActions();
    UpdateEntityActions(CurrentEntityTracker().Current());
}

TCommandAction* TEditorToolsDataModule::FindAction(std::wstring_view name) {
    auto found = std::ranges::find(LWQActions, name, &TCommandAction::Name);
    return found == LWQActions.end() ? nullptr : &*found;
}

// The user may have typed, or gone to another place or file, a moment ago. He means what he sees now.
void TEditorToolsDataModule::ExecuteCommand(long id) {
    auto action = std::ranges::find_if(LWQActions, [=](auto& each) { return each.Command.Ids.Has(id); });
    if (action == LWQActions.end()) throw EZERavuvException(Format(L"Unknown Command %d received", id));
    FrontModule().EnsureModuleCurrent();
    CurrentEntityTracker().Update();
    UpdateEntityActions(CurrentEntityTracker().Current());
    action->Execute();
    Update();
}

void TEditorToolsDataModule::Update() {
    if (Context.CanUndo != FrontModule().Synchronizer().CanUndo()) UpdateActions();
}

void TEditorToolsDataModule::UpdateLanguageActions() {
    const bool pascal = TopModuleTracker().GetLanguageKind() == lanPascal;
    FindAction(L"LWQAddStructAction")->Text = pascal ? L"Add Record" : L"Add Struct";
    for (auto& action : LWQActions)
        if (action.Command.Flags.Has(cfPascalOnly)) action.Visible = pascal;
}

void TEditorToolsDataModule::UpdateEntityActions(const TCurrentEntityInfo& entity) {
    if (entity.State == esNone) Context = {};
    if (entity.State == esFound) {
        auto& language = entity.Item->GetLanguage();
        auto at = FindEntityAt(*entity.Item->GetModule(), entity.Cursor.Line, entity.Cursor.Column);
        Context = {entity.Item->Kind, language.Kind, &language.ClassifierOfItemKind(at.Container->Kind)};
    }
    UpdateActions();
}

void TEditorToolsDataModule::UpdateActions() {
    Context.CanUndo = FrontModule().Synchronizer().CanUndo();
    for (auto& action : LWQActions)
        action.Enabled = action.Command.IsEnabled(Context);
}

#include "commands/EditorToolsDataModule.h"
#include "rtl/text/Format.h"
#include "rtl/text/Words.h"
#include "shared/MessageServer.h"
#include "shared/settings/UsageLog.h"
#include "ui/pictures/ImageLists.h"

static const TCommandText& TextOf(const TEditorCommand& command) {
    return command.Text.Caption ? command.Text : *FindCommandText(command.Text.Number);
}

TCommandAction::TCommandAction(const TEditorCommand& command) : TAction(TextOf(command).Caption, {}), Command(command) {
    if (!command.Flags.Has(cfOpensMenu)) OnExecute = [this] { EditorToolsDataModule().Execute(*this); };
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

void TEditorToolsDataModule::ExecuteCommand(long id) {
    auto action = std::ranges::find_if(LWQActions, [=](auto& each) { return each.Command.Ids.Has(id); });
    if (action == LWQActions.end()) throw EZERavuvException(Format(L"Unknown Command %d received", id));
    Execute(*action);
}

// Keys of the host reach a command wherever the caret is.
static void TellUnavailable(const TCommandAction& action) {
    if (action.Command.Flags.Has(cfQuiet)) return;
    auto name = Plain(action.Text);
    while (name.ends_with(L'.'))
        name.pop_back();
    LWQMsgSrv().AddMessageFmt(L"%s is not available here", name);
}

void TEditorToolsDataModule::Execute(TCommandAction& action) {
    CatchUp();
    if (!action.Enabled) return TellUnavailable(action);
    auto& command = action.Command;
    if (!command.Flags.Has(cfUncounted)) CountUse(command.Name);
    command.Run();
    Update();
}

void TEditorToolsDataModule::CatchUp() {
    ExplorerWindow().TakeName();
    TopModuleTracker().Attach();
    FrontModule().EnsureModuleCurrent();
    CurrentEntityTracker().Update();
    UpdateEntityActions(CurrentEntityTracker().Current());
}

void TEditorToolsDataModule::Update() {
    if (Context.CanUndo != FrontModule().Synchronizer().CanUndo()) UpdateActions();
}

void TEditorToolsDataModule::UpdateLanguageActions() {
    const bool pascal = TopModuleTracker().GetLanguageKind() == lanPascal;
    FindAction(L"LWQAddStructAction")->Text = pascal ? L"Add Record" : L"Add Struct";
    for (auto& action : LWQActions)
        if (action.Command.Flags.Has(cfPascalOnly)) action.Visible = pascal;
    OnChange.Notify();
}

void TEditorToolsDataModule::UpdateEntityActions(const TCurrentEntityInfo& entity) {
    if (entity.State == esNone) Context = {};
    if (entity.State == esFound) {
        auto& language = entity.Item->GetLanguage();
        auto at = FindEntityAt(*entity.Item->GetModule(), entity.Cursor.Line, entity.Cursor.Column);
        const bool isAccessor = dynamic_cast<TPropertyItem*>(entity.Item->Parent);
        Context = {entity.Item->Kind, language.Kind, &language.ClassifierOfItemKind(at.Container->Kind), isAccessor};
    }
    UpdateActions();
}

void TEditorToolsDataModule::UpdateActions() {
    Context.CanUndo = FrontModule().Synchronizer().CanUndo();
    bool changed = false;
    for (auto& action : LWQActions) {
        const bool before = std::exchange(action.Enabled, action.Command.IsEnabled(Context));
        changed |= action.Enabled != before;
    }
    if (changed) OnChange.Notify();
}

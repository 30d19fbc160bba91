#include "commands/EditorToolbar.h"
#include "engine/editor/TemplateCommands.h"
#include "rtl/text/Format.h"
#include "session/TopModuleTracker.h"
#include "ui/pictures/ImageLists.h"
#include <algorithm>

namespace {

constexpr int AddGroup = 3, ClipboardGroup = 4;

constexpr std::wstring_view ShownAtFirst[] = {
    L"ShowORVELExplorerAction",    L"LWQSourceIndexerAction",      L"LWQAddFieldAction",
    L"LWQAddMethodAction",         L"LWQAddPropertyAction",        L"LWQAddIndexerAction",
    L"LWQAddEventAction",          L"LWQDelegateFromMethodAction", L"LWQEditEntityAction",
    L"LWQDeleteEntityAction",      L"LWQUndoLastAction",           L"LWQHistoryBackAction",
    L"LWQTryFinallyWizardAction",  L"LWQSyncDeclImplAction",       L"LWQExtractMethodAction",
    L"LWQConvertToPropertyAction", L"LWQConvertConstAction",       L"LWQCreationalWizardAction",
    L"LWQShowEventHandlersAction", L"LWQApplyClassTemplateAction",
};

TMenu ClassTemplatesFor(TCommandAction& action) {
    EditorToolsDataModule().CatchUp();
    if (!action.Enabled) return {};
    return CommandDialogs().ClassTemplates(FrontModule().GetLanguage().Kind, [&action](const std::wstring& name) {
        EditorToolsDataModule().Execute(action);
        InsertClassTemplateAtCursor(FrontModule().GetModuleEditor(), name);
    });
}

TItem MakeButton(TCommandAction& action) {
    TItem button(action);
    button.Hidden = std::ranges::find(ShownAtFirst, action.Name) == std::end(ShownAtFirst);
    if (action.Command.Flags.Has(cfOpensMenu)) button.OnOpen = [&](TMenu& menu) { menu = ClassTemplatesFor(action); };
    return button;
}

TItem MakeGroup(int number) {
    auto& group = CommandGroups()[size_t(number)];
    TItem root(group.Caption, {});
    root.Action->Name = Format(L"TB%dRoot", number);
    root.Action->Picture = CommandPicture(group.Picture);
    root.Action->Hint = Format(L"@%s|%0:s commands", group.Caption);
    root.Hidden = number != AddGroup && number != ClipboardGroup;
    root.OnOpen = [](TMenu&) { EditorToolsDataModule().CatchUp(); };   // what can be used here and now
    return root;
}

// A line stands between two groups, and before a command whose tag says so.
class TMenuLines {
public:
    void Before(const TEditorCommand& command, TMenu& menu) {
        const int rest = command.Tag % 100;
        if (command.Group() == Group && rest <= Rest) return;
        menu.push_back(Line);
        Group = command.Group();
        Rest = rest;
    }

private:
    int Group = -1, Rest = 0;
};

}

TMenu EditorToolbarItems(TEditorToolsDataModule& commands) {
    TMenu items;
    std::map<int, size_t> roots;   // by their groups
    TMenuLines lines;
    for (auto& action : commands.LWQActions) {
        const int group = action.Command.Group();
        if (group && !roots.contains(group)) {
            items.push_back(Line);
            roots[group] = items.size();
            items.push_back(MakeGroup(group));
            items.push_back(Line);
        }
        auto& menu = group ? items[roots[group]].Menu : items;
        lines.Before(action.Command, menu);
        if (group) menu.push_back(action);
        if (action.Picture == TPicture::None) continue;
        TItem button = MakeButton(action);
        if (group) button.Name = L"TB_" + action.Name;
        items.push_back(std::move(button));
    }
    return items;
}

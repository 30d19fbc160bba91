#include "explorer/commands/ExplorerShortcuts.h"
#include "explorer/Explorers.h"
#include "indexer/IndexerForm.h"
#include "options/KeyBindingsFrame.h"
#include "options/pages/Pages.h"
#include "shared/settings/FormStates.h"

namespace {
// The keys of a tool window's own commands.
class TShortcutsPage : public TOptionsForm {
public:
    TShortcutsPage(TPageControl& owner, TAbout about, const wchar_t* state)
        : TOptionsForm(owner, about), Kept(FormStateStore().CustomState(state)) {
        Frame.Sorted.Checked = Kept.ValueAsBoolDef(SortOnCommand, false);
    }
    void ApplyChanges() override {
        for (auto& list : Lists)
            list.Apply();
        Kept.SetValue(SortOnCommand, ToText(*Frame.Sorted.Checked));
    }

protected:
    std::vector<TActionListData> Lists;
    TLWKeyBindingsFrame Frame{*this};

private:
    static constexpr wchar_t SortOnCommand[] = L"SortOnCommand";
    TDictionary& Kept;
};

class TLWQExplorerShortcutsForm : public TShortcutsPage {
public:
    explicit TLWQExplorerShortcutsForm(TPageControl& owner)
        : TShortcutsPage(owner, {L"Explorer Shortcuts", L"ExplorerShortcuts", L"KeyBindings"},
                         L"TLWQExplorerShortcutsForm") {
        Parts.OnChange = [this] {
            if (!Lists.empty()) Frame.LoadShortcuts(Lists[size_t(*Parts.ItemIndex)]);
        };
        Add(Parts);
        Add(Frame);
    }

    void LoadOptions() override {
        Lists.clear();
        Frame.Visible = Explorers().Last();
        if (!Frame.Visible) {
            Parts.Items = TLines{L"Explorer must be visible to modify shortcuts."};
            Parts.ItemIndex = 0;
            return;
        }
        for (auto part : {epContents, epMembers, epForm, epDocumentation}) {
            auto& list = Lists.emplace_back();
            for (auto& command : ExplorerCommands(part))
                list.Commands.push_back({command.Caption, ExplorerShortcuts().Of(command),
                                         [&command](TKey key) { ExplorerShortcuts().Set(command, key); }});
        }
        Frame.LoadShortcuts(Lists[size_t(*Parts.ItemIndex)]);
    }

private:
    TComboBox Parts{*this,
                    L"",
                    {L"Contents (classes) commands", L"Details (members) commands", L"General commands",
                     L"Documentation commands"}};
};

class TLWQIndexerShortcutsForm : public TShortcutsPage {
public:
    explicit TLWQIndexerShortcutsForm(TPageControl& owner)
        : TShortcutsPage(owner, {L"Indexer Shortcuts", L"IndexerShortcuts", L"KeyBindings"},
                         L"TLWQIndexerShortcutsForm") {
        static constexpr TOptionRow rows[] = {
            {option_rows::Explain, L"Source Indexer window must be visible to assign shortcuts.", L"NoIndexer"}};
        AddRows(rows);
        Add(Frame);
    }

    void LoadOptions() override {
        auto* window = SourceIndexerWindow();
        Lists = {{}};
        if (window)
            for (auto* action : window->ActionsWithKeys())
                Lists[0].Commands.push_back(
                    {action->Text, action->ShortCut, [action](TKey key) { action->ShortCut = key; }});
        Frame.LoadShortcuts(Lists[0]);
        Frame.Visible = window;
        Of(L"NoIndexer").Visible = !window;
    }
};
}

void AddShortcutPages(TOptionPages& pages) {
    pages.Add<TLWQExplorerShortcutsForm>();
    pages.Add<TLWQIndexerShortcutsForm>();
}

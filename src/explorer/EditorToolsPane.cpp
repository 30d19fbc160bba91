#include "explorer/EditorToolsPane.h"
#include "commands/EditorToolbar.h"
#include "ui/toolbars/CustomizeToolbar.h"

TEditorToolsPane::TEditorToolsPane()
    : TForm(L"Source Atlas"), StandardEditorTools(DefaultDock, EditorToolbarItems(EditorToolsDataModule())) {
    DefaultDock.Name = L"DefaultDock";
    StandardEditorTools.Name = L"StandardEditorTools";
    StandardEditorTools.Register(0, StandardEditorTools.Name);
    MakeMenus();
    DefaultDock.Dock(StandardEditorTools, 0);
    Layout = Column(DefaultDock);
}

// Once a toolbar is done with the keys, they go back to the editor.
bool TEditorToolsPane::Key(TKey key) {
    const auto held = Hold ? Hold() : nullptr;   // the command may close this window
    const bool hadKeys = KeyBar;
    const bool used = TForm::Key(key);
    if (hadKeys && !KeyBar && HasFocus) FrontModule().EditorInterface().FocusEditor();
    return used;
}

void TEditorToolsPane::MakeMenus() {
    auto& bar = StandardEditorTools;
    const TItem wrap(L"Wrap", [&bar] { bar.Wraps = true; });
    const TItem chevron(L"Chevron", [&bar] { bar.Wraps = false; });
    const TItem customize(L"Customize...", [&bar] { CustomizeToolbar(bar); });
    const TItem shrink(L"Shrink mode", {}, {wrap, chevron});
    for (TControl* over : std::initializer_list<TControl*>{&DefaultDock, &bar}) {
        over->Menu = {customize, shrink, Line, TItem(L"Cancel", {})};
        over->OnMenu = [=, &bar] {
            const bool isBar = over == &bar;   // and not the empty room beside it
            customize.Action->Enabled = isBar;
            shrink.Action->Enabled = isBar;
            wrap.Action->Checked = bar.Wraps;
            chevron.Action->Checked = !bar.Wraps;
        };
    }
}

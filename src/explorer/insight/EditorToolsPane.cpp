/*
 * Builds the window with the toolbars: a dock that holds the standard tools, with the member
 * search at their head, and the entity insight bar beside them. Tab leads to the insight fields
 * and Shift+Tab to the search. ReturnToEditor gives the focus back to the editor, either when one
 * of these controls reports that it is done or when a key has ended the use of a bar.
 */
#include "explorer/insight/EditorToolsPane.h"
#include "commands/EditorToolbar.h"
#include "ui/toolbars/CustomizeToolbar.h"

TEditorToolsPane::TEditorToolsPane() : TForm(L"Source Atlas") {
    DefaultDock.Name = L"DefaultDock";
    StandardEditorTools.Name = L"StandardEditorTools";
    SearchBar.Name = L"SearchBar";
    SearchBar.Layout = Column(MemberSearch);
    MemberSearch.OnDone = [this] { ReturnToEditor(); };
    TMenu tools{SearchBar, Line};
    for (auto& item : EditorToolbarItems(EditorToolsDataModule()))
        tools.push_back(item);
    StandardEditorTools.SetItems(std::move(tools));
    StandardEditorTools.Register(0, StandardEditorTools.Name);
    EntityInsight.OnDone = [this] { ReturnToEditor(); };
    GiveMenu(DefaultDock, nullptr);
    GiveMenu(StandardEditorTools, &StandardEditorTools);
    GiveMenu(EntityInsight, &EntityInsight);
    DefaultDock.Dock(StandardEditorTools, 0);
    DefaultDock.Dock(EntityInsight, 1);
    Layout = Column(DefaultDock);
}

void TEditorToolsPane::ReturnToEditor() {
    Focused = nullptr;
    LeaveBar();
    FrontModule().EditorInterface().FocusEditor();
}

// Once a toolbar is done with the keys, they go back to the editor.
bool TEditorToolsPane::Key(TKey key) {
    // Held until the return, because KeyBar and the focus are read after the key has been handled.
    const auto held = Hold ? Hold() : nullptr;   // the command may close this window
    if (key == kTab) {
        EntityInsight.NextField();
        return true;
    }
    if (key == (kShift | kTab)) {
        MemberSearch.Enter();
        return true;
    }
    const bool hadKeys = KeyBar;
    const bool used = TForm::Key(key);
    // A key that moved from the bar into a field leaves Focused set, and then the focus stays
    // here.
    if (hadKeys && !KeyBar && !Focused && HasFocus) ReturnToEditor();
    return used;
}

void TEditorToolsPane::GiveMenu(TControl& over, TToolBar* bar) {
    // The bar is null for the dock itself. These actions use it unchecked and rely on being
    // disabled below in that case.
    const TItem wrap(L"Wrap", [bar] { bar->Wraps = true; });
    const TItem chevron(L"Chevron", [bar] { bar->Wraps = false; });
    const TItem customize(L"Customize...", [bar] { CustomizeToolbar(*bar); });
    const TItem shrink(L"Shrink mode", {}, {wrap, chevron});
    over.Menu = {customize, shrink, Line, TItem(L"Cancel", {})};
    customize.Action->Enabled = shrink.Action->Enabled = bar;   // not in the empty room beside the bars
    over.OnMenu = [=] {
        wrap.Action->Checked = bar && bar->Wraps;
        chevron.Action->Checked = bar && !bar->Wraps;
    };
}

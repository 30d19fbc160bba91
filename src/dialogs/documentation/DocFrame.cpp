#include "dialogs/documentation/DocFrame.h"

TLWQDocFrame::TLWQDocFrame(TPageControl& pages, const TCodeItem& item, std::function<TDocMacros()> describe)
    : TPage(pages, L"Documentation"), Edits(*this, std::move(describe)),
      Toolbar(*this, {Edits.DefaultTemplateAction, Edits.ParamListAction, Edits.ToolsAction}) {
    Edits.Bar = &Toolbar;
    Edits.MenuToolsAction.ShortCut = kCtrl | kShift | 'A';
    Edits.DocMemo.Menu = {Edits.DefaultTemplateAction,
                          Edits.ParamListAction,
                          Edits.MenuToolsAction,
                          Line,
                          Edits.CutAction,
                          Edits.CopyAction,
                          Edits.PasteAction,
                          Edits.SelectAllAction,
                          Edits.UndoAction};
    Edits.OneLinerEdit.Visible = item.OneLiner != nullptr;
    Edits.Show(item.DocComment, item.OneLiner);
    Layout = Column(Toolbar, Edits.OneLinerEdit, Edits.DocMemo);
}

void TLWQDocFrame::Update() {
    Edits.Update();
    GoToOneLiner.Enabled = Edits.OneLinerEdit.Usable();
    TPage::Update();
}

TDialogPages::TDialogPages(TDialog& dialog, const std::wstring& caption)
    : PageControl(dialog), Dialog(dialog), First(PageControl, caption) {
    Move(Dialog, First);
    First.Layout = Dialog.Layout;
    Dialog.Layout = Column(PageControl);
}

TDialogPages::~TDialogPages() { Move(First, Dialog); }   // which outlives its pages

void TDialogPages::Move(TControl& from, TControl& to) {
    for (auto* component : std::vector(from.Components)) {
        if (component == &Dialog.Ok || component == &Dialog.Cancel || component == &PageControl) continue;
        component->Owner = &to;
        to.Components.push_back(component);
        std::erase(from.Components, component);
    }
}

#include "dialogs/documentation/DocFrame.h"

TLWQDocFrame::TLWQDocFrame(TPageControl& pages, const TCodeItem& item) : TPage(pages, L"Documentation") {
    Edits.DocMemo.Menu = Edits.TextMenu();
    Edits.OneLinerEdit.Visible = item.OneLiner != nullptr;
    Edits.Show(item.DocComment, item.OneLiner);
    Layout = Column(Edits.OneLinerEdit, Edits.DocMemo);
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

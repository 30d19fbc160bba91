#include "dialogs/documentation/DocFrame.h"

TLWQDocFrame::TLWQDocFrame(TPageControl& pages, const TCodeItem& item, std::function<TDocMacros()> describe)
    : TPage(pages, L"Documentation"), Edits(*this, std::move(describe)),
      Toolbar(*this,
              {Edits.DefaultTemplateAction, Edits.ParamListAction, Edits.ToolsAction, Line, Edits.SpellCheckAction}) {
    Edits.Bar = &Toolbar;
    Edits.MenuToolsAction.ShortCut = kCtrl | kShift | 'A';
    Edits.SpellCheckAction.Text = L"Check Spelling...";
    Edits.DocMemo.TextMenu = Edits.TextMenu();
    Edits.OneLinerEdit.Visible = item.OneLiner != nullptr;
    Edits.Show(item.DocComment, item.OneLiner);
    Layout = Column(Toolbar, Edits.OneLinerEdit, Edits.DocMemo);
}

void TLWQDocFrame::Update() {
    Edits.Update();
    GoToOneLiner.Enabled = Edits.OneLinerEdit.Usable();
    TPage::Update();
}

static void Move(const std::vector<TComponent*>& components, TControl& from, TControl& to) {
    for (auto* component : components) {
        component->Owner = &to;
        to.Components.push_back(component);
        std::erase(from.Components, component);
    }
}

// What stands below its layout, such as OK and Cancel, stays there.
static std::vector<TComponent*> PartsOfPage(const TDialog& dialog, const TPageControl& pages) {
    std::vector<TControl*> all, arranged;
    dialog.Body().Collect(all);
    dialog.Layout.Collect(arranged);
    auto parts = dialog.Components;
    std::erase_if(parts, [&](auto* part) {
        const bool isBelow = std::ranges::find(all, part) != all.end() &&
                             std::ranges::find(arranged, part) == arranged.end();
        return isBelow || part == &pages;
    });
    return parts;
}

TDialogPages::TDialogPages(TDialog& dialog, const std::wstring& caption)
    : PageControl(dialog), Dialog(dialog), First(PageControl, caption) {
    Move(PartsOfPage(Dialog, PageControl), Dialog, First);
    First.Layout = Dialog.Layout;
    Dialog.Layout = Column(PageControl);
}

TDialogPages::~TDialogPages() { Move(std::vector(First.Components), First, Dialog); }   // which outlives its pages

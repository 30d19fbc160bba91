/*
 * Opens a page for each search and closes the current one on a double click on a tab. Lists owns
 * the pages, while Pages shows them.
 */
#include "samples/TabsForm.h"

TTabsForm::TTabsForm(TTabSide side) : TForm(L"Found") {
    Pages.SetTabSide(side);
    Pages.CanDrag = true;
    Pages.OnTabDoubleClick = [this] { CloseTab(); };
    Status.Panels.Edit([](auto& panels) {
        panels[0].IsButton = true;
        panels[0].Picture = TPicture::Close;
        panels[1].Picture = TPicture::Error;
    });
    for (auto* text : {L"Customer", L"Invoice", L"Orders"})
        Search(text);
    Layout = Column(Pages, Status);
}

TTabsForm::TList::TList(TPageControl& owner, const std::wstring& text) : TPage(owner, text) {
    Found.HasHeader = false;
    Found.Rows = std::vector<TListView::TRow>{{text + L".cs"}, {text + L"Form.cs"}};
    Layout = Column(Found);
}

void TTabsForm::Search(const std::wstring& text) {
    Lists.push_back(std::make_unique<TList>(Pages, text));
    Pages.Open(*Lists.back());
}

void TTabsForm::CloseTab() {
    auto* closed = Pages.Page();
    // The page is taken out of the control while it still exists; erasing it from Lists then
    // destroys it. The pointer only serves for comparison there.
    Pages.Remove(*closed);
    std::erase_if(Lists, [&](auto& list) { return list.get() == closed; });
}

#include "Editors.h"
#include <algorithm>
#include <commctrl.h>

TEditor* TEditors::Find(const std::wstring& file) const {
    auto found = std::ranges::find_if(All, [&](auto& editor) { return SameText(editor->File.wstring(), file); });
    return found == All.end() ? nullptr : found->get();
}

TEditor* TEditors::Of(HWND window) const {
    auto found = std::ranges::find_if(All, [=](auto& editor) { return editor->Window == window; });
    return found == All.end() ? nullptr : found->get();
}

TEditor& TEditors::Open(const TPath& name) {
    auto file = std::filesystem::absolute(name);
    auto open = std::ranges::find(All, Find(file.wstring()), &std::unique_ptr<TEditor>::get);
    if (open == All.end()) {
        open = All.insert(All.end(), std::make_unique<TEditor>(GetParent(Tabs), file));
        auto title = file.filename().wstring();
        TCITEMW tab{.mask = TCIF_TEXT, .pszText = title.data()};
        SendMessageW(Tabs, TCM_INSERTITEMW, All.size() - 1, LPARAM(&tab));
        OnOpen(file.wstring());
    }
    Show(int(open - All.begin()));
    return *Front();
}

void TEditors::CloseFront() {
    if (Index < 0) return;
    SendMessageW(Tabs, TCM_DELETEITEM, Index, 0);
    auto closed = std::move(All[size_t(Index)]);
    All.erase(All.begin() + Index);
    Index = -1;
    OnClose(closed->File.wstring());
    closed.reset();   // its window still sends messages, and "Of" looks through all editors
    if (!All.empty())
        Show(int(All.size()) - 1);
    else
        OnSwitch();
}

void TEditors::Show(int index) {
    if (index == Index) return;
    if (Front()) ShowWindow(Front()->Window, SW_HIDE);
    Index = index;
    SendMessageW(Tabs, TCM_SETCURSEL, index, 0);
    Arrange(Area);
    ShowWindow(Front()->Window, SW_SHOW);
    SetWindowPos(Front()->Window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    OnSwitch();
}

void TEditors::Arrange(RECT area) {
    Area = area;
    MoveWindow(Tabs, area.left, area.top, area.right - area.left, area.bottom - area.top, TRUE);
    SendMessageW(Tabs, TCM_ADJUSTRECT, FALSE, LPARAM(&area));
    if (Front()) MoveWindow(Front()->Window, area.left, area.top, area.right - area.left, area.bottom - area.top, TRUE);
}

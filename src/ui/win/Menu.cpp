#include "ui/win/Window.h"
#include <algorithm>

namespace {

// Lives while a menu is open. The system draws the menu, and asks us for the pictures.
class TOpenMenu {
public:
    TAction* Choose(HWND over, TPoint at, const TMenu& menu) {
        HMENU handle = Make(menu);
        POINT p{at.X, at.Y};
        ClientToScreen(over, &p);
        SetWindowSubclass(over, Draw, 1, DWORD_PTR(this));
        int chosen = TrackPopupMenu(handle, TPM_RETURNCMD | TPM_RIGHTBUTTON, p.x, p.y, 0, over, nullptr);
        RemoveWindowSubclass(over, Draw, 1);
        DestroyMenu(handle);
        return chosen > 0 ? Actions[size_t(chosen) - 1] : nullptr;   // below 0: Wine, after Escape in a submenu
    }

private:
    HMENU Make(const TMenu& menu) {
        HMENU handle = CreatePopupMenu();
        const bool hasPictures = std::ranges::any_of(menu, [](auto& item) {
            return item.Action && item.Action->Visible && item.Action->Picture != TPicture::None;
        });
        bool line = false;   // only between actions, whatever stands in the menu
        for (auto& item : menu) {
            auto* action = item.Action;
            line = GetMenuItemCount(handle) && (line || (!action && !item.Control));
            if (!action || item.Control || !action->Visible) continue;
            if (std::exchange(line, false)) AppendMenuW(handle, MF_SEPARATOR, 0, nullptr);
            Actions.push_back(action);
            std::wstring text = action->Text + (action->ShortCut ? L"\t" + KeyText(action->ShortCut) : L"");
            MENUITEMINFOW info{.cbSize = sizeof info,
                               .fMask = MIIM_FTYPE | MIIM_STATE | MIIM_ID | MIIM_STRING | MIIM_DATA,
                               .fType = UINT(action->IsRadio ? MFT_RADIOCHECK : MFT_STRING),
                               .fState = UINT((action->Enabled ? 0 : MFS_GRAYED) | (action->Checked ? MFS_CHECKED : 0)),
                               .wID = UINT(Actions.size()),
                               .dwItemData = ULONG_PTR(action),
                               .dwTypeData = text.data()};
            if (hasPictures) {   // also for one without a picture: the keys begin below each other behind the longest text
                info.fMask |= MIIM_BITMAP;
                info.hbmpItem = HBMMENU_CALLBACK;
            }
            if (!item.Menu.empty()) {
                info.fMask |= MIIM_SUBMENU;
                info.hSubMenu = Make(item.Menu);
            }
            InsertMenuItemW(handle, UINT(GetMenuItemCount(handle)), true, &info);
        }
        return handle;
    }

    static TLook LookOf(const TAction& action) {
        if (!action.Enabled) return TLook::Disabled;
        return action.IsFilter && !action.Checked ? TLook::Grey : TLook::Normal;
    }

    // The entry under the bar shows its hint beside it.
    static void OfferHintOf(HWND window, HMENU menu, UINT entry, bool isSubmenu) {
        auto& over = TNative::Of(window)->Control;
        int index = isSubmenu ? int(entry) : GetMenuItemCount(menu) - 1;
        while (!isSubmenu && index >= 0 && GetMenuItemID(menu, index) != entry)
            index--;
        MENUITEMINFOW info{.cbSize = sizeof info, .fMask = MIIM_DATA};
        RECT r;
        bool found = menu && GetMenuItemInfoW(menu, UINT(index), true, &info) && info.dwItemData &&
                     GetMenuItemRect(nullptr, menu, UINT(index), &r);
        if (!found) return OfferHint(over, {});
        MapWindowPoints(nullptr, window, reinterpret_cast<POINT*>(&r), 2);
        THint hint = ParsedHint(reinterpret_cast<TAction*>(info.dwItemData)->Hint,
                                {int(r.left), int(r.top), int(r.right - r.left), int(r.bottom - r.top)});
        hint.Beside = true;
        OfferHint(over, hint);
    }

    static LRESULT CALLBACK Draw(HWND window, UINT message, WPARAM w, LPARAM l, UINT_PTR, DWORD_PTR) {
        if (message == WM_MENUSELECT) OfferHintOf(window, HMENU(l), LOWORD(w), HIWORD(w) & MF_POPUP);
        if (message == WM_MEASUREITEM) {
            auto& item = *reinterpret_cast<MEASUREITEMSTRUCT*>(l);
            const UINT size = UINT(Desktop->PictureSize() + 4);
            const bool hasPicture = reinterpret_cast<TAction*>(item.itemData)->Picture != TPicture::None;
            item.itemHeight = hasPicture ? size : 1;   // else the text decides
            item.itemWidth = size + 2;
            return true;
        }
        if (message == WM_DRAWITEM) {
            auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(l);
            auto& action = *reinterpret_cast<TAction*>(item.itemData);
            DrawPicture(item.hDC, {int(item.rcItem.left), int(item.rcItem.top) + 2}, action.Picture, LookOf(action));
            return true;
        }
        return DefSubclassProc(window, message, w, l);
    }

    std::vector<TAction*> Actions;
};
}

TAction* PopupMenu(HWND over, TPoint at, const TMenu& menu) { return TOpenMenu().Choose(over, at, menu); }

// The windows of forms, and how their controls get theirs.
#include "ui/win/Window.h"
#include <algorithm>
#include <shellapi.h>

extern "C" IMAGE_DOS_HEADER __ImageBase;
bool InMenu() {
    GUITHREADINFO info{.cbSize = sizeof info};
    return GetGUIThreadInfo(GetCurrentThreadId(), &info) && info.flags & GUI_INMENUMODE;
}

HINSTANCE ThisModule() { return reinterpret_cast<HINSTANCE>(&__ImageBase); }

namespace {

// While it lives new windows get the themed common controls, whatever the program around us uses.
class TThemes {
public:
    TThemes() { ActivateActCtx(Context(), &Cookie); }
    ~TThemes() { DeactivateActCtx(0, Cookie); }

private:
    static HANDLE Context() {
        static HANDLE context = [] {
            ACTCTXW c{.cbSize = sizeof c,
                      .dwFlags = ACTCTX_FLAG_HMODULE_VALID | ACTCTX_FLAG_RESOURCE_NAME_VALID,
                      .lpResourceName = MAKEINTRESOURCEW(2),
                      .hModule = ThisModule()};
            return CreateActCtxW(&c);
        }();
        return context;
    }
    ULONG_PTR Cookie = 0;
};

// The window with the key, or the one of ours that it is a part of, as the edit inside a combo box. Null: it isn't ours.
TNative* KeysGoTo(HWND window) {
    while (window && !TNative::Of(window))
        window = GetAncestor(window, GA_PARENT);
    return TNative::Of(window);
}

// Alt opens the menu when it is released and no other key came meanwhile. Of a key that a form takes Windows would never hear,
// so it gets another one, which means nothing to anybody.
void TellOfKeyWithAlt(const MSG& key) {
    const WPARAM unassigned = 0xE8;
    const LPARAM once = 1, altIsHeld = 1 << 29;
    if (key.lParam & altIsHeld && key.wParam != VK_MENU)
        SendMessageW(key.hwnd, WM_SYSKEYDOWN, unassigned, once | altIsHeld);
}

// True: a form has used the key.
bool FormTakes(const MSG& key) {
    auto* native = KeysGoTo(key.hwnd);
    // Only ours are asked: an edit of several lines takes who asks for a dialog, and closes it on Escape
    if (!native || SendMessageW(key.hwnd, WM_GETDLGCODE, key.wParam, LPARAM(&key)) & DLGC_WANTMESSAGE) return false;
    DismissHint();
    TellOfKeyWithAlt(key);
    auto& form = native->Control.Form();
    const auto held = form.Hold ? form.Hold() : nullptr;   // its host may close it meanwhile
    bool taken = false;
    Guard([&] { taken = form.Key(TKey(key.wParam) | Desktop->Held()); });
    return taken;
}

// Sees every key before the message loop does, whoever wrote that loop.
LRESULT CALLBACK KeyHook(int code, WPARAM remove, LPARAM l) {
    auto& message = *reinterpret_cast<MSG*>(l);
    if (code == HC_ACTION && remove == PM_REMOVE) {
        NoticeInput(message);
        const bool isKey = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
        if (isKey && !InMenu() && FormTakes(message)) message.message = WM_NULL;
    }
    return CallNextHookEx(nullptr, code, remove, l);
}

// What a DLL has to take back before it is unloaded.
struct TRegistered {
    TRegistered() {
        WNDCLASSW c{.style = CS_DBLCLKS,
                    .lpfnWndProc = DefWindowProcW,
                    .hInstance = ThisModule(),
                    .hCursor = LoadCursorW(nullptr, MAKEINTRESOURCEW(32512)),
                    .hbrBackground = HBRUSH(COLOR_BTNFACE + 1),
                    .lpszClassName = FormClass};
        RegisterClassW(&c);
    }
    ~TRegistered() {
        UnhookWindowsHookEx(Hook);
        UnregisterClassW(FormClass, ThisModule());
    }
    HHOOK Hook = SetWindowsHookExW(WH_GETMESSAGE, KeyHook, nullptr, GetCurrentThreadId());
};

class TNativeForm : public TNative {
public:
    TNativeForm(TForm& form, DWORD style, DWORD exStyle, HWND parent)
        : TNative(form, FormClass, style | WS_CLIPCHILDREN, exStyle | WS_EX_CONTROLPARENT, parent), Form(form) {
        SendMessageW(Handle, WM_SETICON, ICON_SMALL, LPARAM(ProductIcon()));
        if (form.OnDropFiles) DragAcceptFiles(Handle, true);
    }

    TSeen See() const override {
        TSeen seen = TNative::See();
        RECT r;
        GetClientRect(Handle, &r);
        seen.Bounds = {0, 0, int(r.right), int(r.bottom)};
        return seen;
    }

protected:
    void Show(TAspect aspect) override {
        // Wakes the loop when a sent message closed us
        if (aspect == TAspect::Closed) PostMessageW(Handle, WM_NULL, 0, 0);
        if (aspect == TAspect::Visible && Form.Style != TForm::TStyle::Embedded)
            return;   // the desktop shows it when it is ready
        if (aspect != TAspect::Bounds) return TNative::Show(aspect);
        RECT r{0, 0, Form.Bounds->Width, Form.Bounds->Height};
        AdjustWindowRectEx(&r, DWORD(GetWindowLongW(Handle, GWL_STYLE)), false,
                           DWORD(GetWindowLongW(Handle, GWL_EXSTYLE)));
        SetWindowPos(Handle, nullptr, 0, 0, r.right - r.left, r.bottom - r.top,
                     SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }

    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        bool dropDown = Form.Style == TForm::TStyle::DropDown;
        switch (message) {
        case WM_CLOSE:
            if (Form.Style != TForm::TStyle::Embedded) Form.Close(mrCancel);
            return 0;
        case WM_SIZE:
            if (!Updating && w != SIZE_MINIMIZED) Form.Bounds = {0, 0, LOWORD(l), HIWORD(l)};
            break;
        case WM_MOVE: {
            RECT r;
            GetWindowRect(Handle, &r);
            if (!IsIconic(Handle)) Form.At = {int(r.left), int(r.top)};
            break;
        }
        case WM_GETMINMAXINFO: LimitSize(*reinterpret_cast<MINMAXINFO*>(l)); return 0;
        case WM_MOUSEACTIVATE:
            if (!dropDown) break;
            Focus = GetFocus();
            return MA_NOACTIVATE;   // the edit above it keeps the focus
        case WM_EXITSIZEMOVE:
            if (dropDown && GetActiveWindow() == Handle) GiveFocusBack();
            break;
        case WM_ACTIVATE:
            if (dropDown && !w) {
                if (!GivesFocus) Form.Hide();
                return 0;
            }
            if (w && FocusInside()) return 0;
            break;
        case WM_ACTIVATEAPP:   // the user goes to another program
            if (dropDown && !w) Form.Hide();
            break;
        case InputElsewhere:
            if (!StaysOpen(w)) Form.Hide();
            return 0;
        case WM_SETFOCUS:
            FocusMoved(true, HWND(w));
            if (FocusInside()) return 0;
            break;
        case WM_DROPFILES: TakeFiles(HDROP(w)); return 0;
        }
        return TNative::Message(message, w, l);
    }

    bool PaintBack(HDC dc, HWND behind) override {
        RECT r;
        GetClientRect(behind, &r);
        return FillRect(dc, &r, GetSysColorBrush(COLOR_BTNFACE));
    }

private:
    // While the user makes it larger, some systems give it the keys after all.
    void GiveFocusBack() {
        GivesFocus = true;
        SetFocus(Focus);
        GivesFocus = false;
    }

    bool FocusInside() {
        if (!Form.Focused) return false;
        Form.Focused->SetFocus();
        return true;
    }

    void LimitSize(MINMAXINFO& info) const {
        TNeed need = Form.Need();
        RECT r{0, 0, need.Width, need.Height};
        AdjustWindowRectEx(&r, DWORD(GetWindowLongW(Handle, GWL_STYLE)), false,
                           DWORD(GetWindowLongW(Handle, GWL_EXSTYLE)));
        info.ptMinTrackSize = {r.right - r.left, r.bottom - r.top};
    }

    // What nobody takes goes to the host, which then owns it; without a host it is released.
    void TakeFiles(HDROP drop) {
        TLines files(DragQueryFileW(drop, UINT(-1), nullptr, 0));
        for (UINT i = 0; i < files.size(); i++) {
            files[i].resize(DragQueryFileW(drop, i, nullptr, 0));
            DragQueryFileW(drop, i, files[i].data(), UINT(files[i].size()) + 1);
        }
        POINT at{};
        DragQueryPoint(drop, &at);
        bool taken = false;
        Guard([&] { Form.Happened([&] { Form.OnDropFiles(files, {int(at.x), int(at.y)}, taken); }); });
        HWND host = MainWindow();
        if (!taken && host && GetWindowLongW(host, GWL_EXSTYLE) & WS_EX_ACCEPTFILES)
            PostMessageW(host, WM_DROPFILES, WPARAM(drop), 0);
        else
            DragFinish(drop);
    }

    TForm& Form;
    HWND Focus = nullptr;   // where it was when the mouse was pressed on a drop-down form
    bool GivesFocus = false;
};

void Realise(TControl& control, std::unique_ptr<TWindow> window) {
    control.Window = std::move(window);
    for (auto* child : control.Children())
        Realise(*child, HandleOf(control));
    for (int aspect = 0; aspect < int(TAspect::Children); aspect++)
        control.Window->Update(TAspect(aspect));
}
}

void Realise(TControl& control, HWND parent) {
    TThemes themes;
    Realise(control, MakeWindow(control, parent));
}

void RealiseForm(TForm& form, DWORD style, DWORD exStyle, HWND parent) {
    static TRegistered registered;
    TThemes themes;
    Realise(form, std::make_unique<TNativeForm>(form, style, exStyle, parent));
}

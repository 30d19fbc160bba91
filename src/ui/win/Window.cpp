#include "ui/win/Window.h"
#include <unordered_map>
#include <uxtheme.h>

static std::unordered_map<HWND, TNative*> Natives;   // faster than a window property, which costs Wine a server call

std::wstring TextOf(HWND window) {
    std::wstring text(GetWindowTextLengthW(window), 0);
    GetWindowTextW(window, text.data(), int(text.size()) + 1);
    return text;
}

HWND HandleOf(const TControl& control) { return static_cast<TNative&>(*control.Window).Handle; }

TNative::TNative(TControl& control, const wchar_t* windowClass, DWORD style, DWORD exStyle, HWND parent)
    : Control(control), Handle(CreateWindowExW(exStyle, windowClass, control.Text->c_str(), style, 0, 0, 0, 0, parent, nullptr,
                                               ThisModule(), nullptr)),
      Old(WNDPROC(SetWindowLongPtrW(Handle, GWLP_WNDPROC, LONG_PTR(Proc)))) {
    Natives[Handle] = this;
}

TNative::~TNative() {
    if (Handle) DestroyWindow(Handle);
}

TNative* TNative::Of(HWND window) {
    auto found = Natives.find(window);
    return found == Natives.end() ? nullptr : found->second;
}

LRESULT CALLBACK TNative::Proc(HWND handle, UINT message, WPARAM w, LPARAM l) {
    auto* self = Of(handle);
    LRESULT result = 0;
    if (self) Guard([&] { result = self->Message(message, w, l); });
    return result;
}

LRESULT TNative::Message(UINT message, WPARAM w, LPARAM l) {
    if (message == WM_COMMAND)
        if (auto* child = Of(HWND(l))) return child->Updating ? 0 : (child->Command(HIWORD(w)), 0);
    if (message == WM_NOTIFY)
        if (auto* child = Of(reinterpret_cast<NMHDR*>(l)->hwndFrom)) return child->Notify(*reinterpret_cast<NMHDR*>(l));
    if (message == WM_CTLCOLORSTATIC) {   // texts stand on what is behind them
        DrawThemeParentBackground(HWND(l), HDC(w), nullptr);
        SetBkMode(HDC(w), TRANSPARENT);
        return LRESULT(GetStockObject(NULL_BRUSH));
    }
    if (message == WM_NCDESTROY) {
        Natives.erase(Handle);
        return CallWindowProcW(Old, std::exchange(Handle, nullptr), message, w, l);
    }
    LRESULT result = CallWindowProcW(Old, Handle, message, w, l);
    if (message == WM_SETFOCUS) Control.Enter();
    return result;
}

void TNative::Update(TAspect aspect) {
    bool before = std::exchange(Updating, true);
    Show(aspect);
    Updating = before;
}

void TNative::Show(TAspect aspect) {
    switch (aspect) {
    case TAspect::Text:   // the same text again would move the caret
        if (TextOf(Handle) != *Control.Text) SetWindowTextW(Handle, Control.Text->c_str());
        break;
    case TAspect::Font: SendMessageW(Handle, WM_SETFONT, WPARAM(FontOf(Control.Font)), true); break;
    case TAspect::Bounds: {
        TRect r = Control.Bounds;
        MoveWindow(Handle, r.Left, r.Top, r.Width, r.Height, true);
        break;
    }
    case TAspect::Enabled: EnableWindow(Handle, Control.Enabled); break;
    case TAspect::Visible: ShowWindow(Handle, Control.Visible ? SW_SHOWNA : SW_HIDE); break;
    case TAspect::Focus:
        if (Control.Form().Focused == &Control && GetFocus() != Handle) SetFocus(Handle);
        break;
    default: break;
    }
}

TSeen TNative::See() const {
    RECT r;
    GetWindowRect(Handle, &r);
    MapWindowPoints(nullptr, GetParent(Handle), reinterpret_cast<POINT*>(&r), 2);
    LONG style = GetWindowLongW(Handle, GWL_STYLE);
    std::wstring text = TextOf(Handle);
    auto font = HFONT(SendMessageW(Handle, WM_GETFONT, 0, 0));   // forms and panels have none
    return {text,
            {r.left, r.top, r.right - r.left, r.bottom - r.top},
            !(style & WS_DISABLED),
            !!(style & WS_VISIBLE),
            SendMessageW(Handle, BM_GETCHECK, 0, 0) == BST_CHECKED,
            font ? MeasureText(text, font) : TSize()};
}

#include "ui/win/Window.h"
#include "ui/controls/FieldColors.h"
#include <algorithm>
#include <unordered_map>
#include <uxtheme.h>
#include <windowsx.h>

static std::unordered_map<HWND, TNative*> Natives;   // faster than a window property, which costs Wine a server call

std::wstring TextOf(HWND window) {
    std::wstring text(size_t(GetWindowTextLengthW(window)), 0);
    GetWindowTextW(window, text.data(), int(text.size()) + 1);
    return text;
}

HWND HandleOf(const TControl& control) {
    auto* native = static_cast<TNative*>(control.Window.get());
    return native ? native->Handle : nullptr;
}

TPoint MouseIn(HWND window) {
    POINT p;
    GetCursorPos(&p);
    ScreenToClient(window, &p);
    return {int(p.x), int(p.y)};
}

// While a form is laid out anew, controls stand on each other for a moment. Unless they are clipped, one that moves takes
// what another has painted there with it.
TNative::TNative(TControl& control, const wchar_t* windowClass, DWORD style, DWORD exStyle, HWND parent)
    : Control(control), Handle(CreateWindowExW(exStyle, windowClass, control.Text->c_str(), style | WS_CLIPSIBLINGS, 0,
                                               0, 0, 0, parent, nullptr, ThisModule(), nullptr)),
      Old(WNDPROC(SetWindowLongPtrW(Handle, GWLP_WNDPROC, LONG_PTR(Proc)))) {
    Natives[Handle] = this;
}

TNative::~TNative() {
    if (Handle) DestroyWindow(Handle);
}

void RepaintAll() {
    for (auto& [window, native] : Natives)
        InvalidateRect(window, nullptr, true);
}

TNative* TNative::Of(HWND window) {
    auto found = Natives.find(window);
    return found == Natives.end() ? nullptr : found->second;
}

LRESULT CALLBACK TNative::Proc(HWND handle, UINT message, WPARAM w, LPARAM l) {
    auto* self = Of(handle);
    LRESULT result = 0;
    if (!self) return result;
    auto& form = self->Control.Form();
    if (form.Dying) {
        if (message == WM_NCDESTROY) self->Forget();
        return CallWindowProcW(self->Old, handle, message, w, l);
    }
    std::shared_ptr<void> held;
    if (form.Hold) held = form.Hold();
    Guard([&] { result = self->Message(message, w, l); });
    return result;
}

// Texts stand on what is behind them; fields that can't be changed have the colour of the form. One for a key can't be typed
// into, and yet takes something.
LRESULT TNative::ColorText(HWND child, HDC dc) const {
    auto* native = Of(child);
    if (!native || dynamic_cast<TTextControl*>(&native->Control)) {
        const bool takesKeys = native && dynamic_cast<THotKeyEdit*>(&native->Control) && IsWindowEnabled(child);
        return DefWindowProcW(Handle, takesKeys ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC, WPARAM(dc), LPARAM(child));
    }
    // Without a theme its frame is interrupted by nothing but the ground of the caption
    if (dynamic_cast<TGroupBox*>(&native->Control) && !GetWindowTheme(child)) {
        SetTextColor(dc, GetSysColor(COLOR_BTNTEXT));
        SetBkColor(dc, GetSysColor(COLOR_BTNFACE));
        return LRESULT(GetSysColorBrush(COLOR_BTNFACE));
    }
    auto* label = dynamic_cast<TLabel*>(&native->Control);
    SetTextColor(dc, label && label->Color >= 0 ? Rgb(label->Color) : GetSysColor(COLOR_BTNTEXT));
    PaintBehind(child, dc);
    SetBkMode(dc, TRANSPARENT);
    return LRESULT(GetStockObject(NULL_BRUSH));
}

void PaintBehind(HWND window, HDC dc) {
    for (HWND around = GetParent(window); auto* native = TNative::Of(around); around = GetParent(around))
        if (native->PaintBack(dc, window)) return;
}

static LRESULT ColorField(const TFieldColors& colors, HDC dc, LRESULT usual) {
    if (colors.Fore >= 0) SetTextColor(dc, Rgb(colors.Fore));
    if (colors.Back < 0) return usual;
    if (colors.Fore < 0) SetTextColor(dc, Rgb(ReadableOn(colors.Back, Color(TShade::Text))));
    SetBkColor(dc, Rgb(colors.Back));
    SetDCBrushColor(dc, Rgb(colors.Back));
    return LRESULT(GetStockObject(DC_BRUSH));
}

// While a question is open, another program is in front, or he makes a drop-down form larger, he comes back to what he was
// doing.
static bool GoesOnElsewhere(HWND form, HWND next) {
    if (!next || !IsWindowEnabled(GetAncestor(form, GA_ROOT))) return false;
    auto* other = TNative::Of(GetAncestor(next, GA_ROOT));
    return !other || other->Control.Form().Style != TForm::TStyle::DropDown;
}

void TNative::FocusMoved(bool here, HWND other) {
    auto& form = Control.Form();
    const HWND window = HandleOf(form);
    if (other == window || IsChild(window, other)) return;
    form.HasFocus = here;
    if (here && form.Focused) form.Focused->Return();
    if (!here && GoesOnElsewhere(window, other)) Control.Left();
    if (!here)   // to leave the bar as the user does would take the focus back
        if (auto* bar = std::exchange(form.KeyBar, nullptr)) bar->Leave();
    // Its selection shows where the keys go
    if (auto* focused = form.Focused; focused && focused->Window) focused->Window->Update(TAspect::Color);
    form.OnFocus(here);
}

LRESULT TNative::Message(UINT message, WPARAM w, LPARAM l) {
    switch (message) {
    case WM_CLOSE:
        return 0;   // an edit of several lines may send it to what it stands on, which would be gone for good
    case WM_COMMAND: {
        auto* child = Of(HWND(l));
        if (!child) break;
        if (!child->Updating) child->Command(HIWORD(w));
        return 0;
    }
    case WM_NOTIFY:
        if (auto* child = Of(reinterpret_cast<NMHDR*>(l)->hwndFrom)) return child->Notify(*reinterpret_cast<NMHDR*>(l));
        break;
    case WM_CTLCOLORSTATIC: return ColorText(HWND(l), HDC(w));
    case WM_CTLCOLOREDIT: {
        auto* edit = Of(HWND(l));   // that in a combo box is no control of ours
        auto* colors = dynamic_cast<const TFieldColors*>(edit ? &edit->Control : &Control);
        const LRESULT usual = CallWindowProcW(Old, Handle, message, w, l);
        return colors ? ColorField(*colors, HDC(w), usual) : usual;
    }
    case WM_MOUSEMOVE: {
        TRACKMOUSEEVENT track{sizeof track, TME_LEAVE, Handle, 0};
        TrackMouseEvent(&track);
        OfferHint(Control, Control.HintAt({GET_X_LPARAM(l), GET_Y_LPARAM(l)}));
        break;
    }
    case WM_GETOBJECT:
        if (LONG(l) != OBJID_CLIENT) break;
        if (const LRESULT answer = TellAccessible(*this, w)) return answer;
        break;
    case WM_MOUSELEAVE: OfferHint(Control, {}); break;
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN:
    case WM_MOUSEWHEEL:
    case WM_KEYDOWN: DismissHint(); break;
    case WM_CONTEXTMENU: {
        if (Control.Menu.empty() && !Control.OnMenu) break;
        POINT p{GET_X_LPARAM(l), GET_Y_LPARAM(l)};
        ScreenToClient(Handle, &p);
        Control.PopupMenu(l == -1 ? Control.MenuPoint() : TPoint{int(p.x), int(p.y)});
        return 0;
    }
    case WM_NCDESTROY: return CallWindowProcW(Old, Forget(), message, w, l);
    }
    LRESULT result = CallWindowProcW(Old, Handle, message, w, l);
    if (message == WM_SETFOCUS) {
        FocusMoved(true, HWND(w));
        Control.Enter();
    }
    if (message == WM_KILLFOCUS) FocusMoved(false, HWND(w));
    return result;
}

HWND TNative::Forget() {
    OfferHint(Control, {});
    Natives.erase(Handle);
    return std::exchange(Handle, nullptr);
}

void TNative::Update(TAspect aspect) {
    if (!Handle) return;
    if (aspect == TAspect::Bounds) {
        if (Shown == *Control.Bounds) return;
        Shown = Control.Bounds;
    }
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
    case TAspect::Color: InvalidateRect(Handle, nullptr, true); break;
    case TAspect::Bounds: {
        TRect r = Control.Bounds;
        MoveWindow(Handle, r.Left, r.Top, r.Width, r.Height, true);
        break;
    }
    case TAspect::Enabled: EnableWindow(Handle, Control.IsEnabled()); break;
    case TAspect::Visible: ShowWindow(Handle, Control.Visible ? SW_SHOWNA : SW_HIDE); break;
    case TAspect::Children:
        for (auto* child : Control.Children())
            if (!child->Window) Realise(*child, Handle);
        break;
    case TAspect::Focus:
        if (Control.IsFocused() && GetFocus() != Handle && !IsChild(Handle, GetFocus())) SetFocus(Handle);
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

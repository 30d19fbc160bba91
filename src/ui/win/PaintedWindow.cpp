// The window of every control that draws itself, and what it draws on.
#include "ui/Hint.h"
#include "ui/win/Window.h"
#include <windowsx.h>

COLORREF Rgb(TColor color) { return RGB(color >> 16 & 255, color >> 8 & 255, color & 255); }

// The image list of this screen: a column per picture, the greyed ones below.
void DrawPicture(HDC dc, TPoint at, TPicture picture, bool enabled) {
    static const int size = Desktop->PictureSize();
    static const HDC list = [] {
        HRSRC found = FindResourceW(ThisModule(), MAKEINTRESOURCEW(size), MAKEINTRESOURCEW(10));
        DWORD bytes = SizeofResource(ThisModule(), found);
        BITMAPINFO info{.bmiHeader = {.biSize = sizeof(BITMAPINFOHEADER),
                                      .biWidth = LONG(bytes / 4 / (2 * size)),
                                      .biHeight = -2 * size,
                                      .biPlanes = 1,
                                      .biBitCount = 32}};
        void* pixels;
        HDC memory = CreateCompatibleDC(nullptr);
        SelectObject(memory, CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &pixels, nullptr, 0));
        memcpy(pixels, LockResource(LoadResource(ThisModule(), found)), bytes);
        return memory;
    }();
    if (picture == TPicture::None) return;
    int column = int(picture) - 1;
    GdiAlphaBlend(dc, at.X, at.Y, size, size, list, column * size, enabled ? 0 : size, size, size,
                  {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
}

void PaintBorder(HWND window, WPARAM region) {
    CallWindowProcW(DefWindowProcW, window, WM_NCPAINT, region, 0);
    if (!(GetWindowLongW(window, GWL_STYLE) & WS_BORDER)) return;
    RECT r;
    GetWindowRect(window, &r);
    OffsetRect(&r, -r.left, -r.top);
    HDC dc = GetWindowDC(window);
    FrameRect(dc, &r, GetSysColorBrush(COLOR_BTNSHADOW));
    ReleaseDC(window, dc);
}

namespace {

class TGdiCanvas : public TCanvas {
public:
    TGdiCanvas(HDC dc, HWND window) : Dc(dc), Window(window) { SetBkMode(dc, TRANSPARENT); }
    void Fill(TRect r, TColor color) override {
        SetBkColor(Dc, Rgb(color));
        RECT rect = Of(r);
        ExtTextOutW(Dc, 0, 0, ETO_OPAQUE, &rect, nullptr, 0, nullptr);   // needs no brush
    }
    void Text(TRect r, std::wstring_view text, const TFont& font, TColor color) override {
        SelectObject(Dc, FontOf(font));
        SetTextColor(Dc, Rgb(color));
        RECT rect = Of(r);
        DrawTextW(Dc, text.data(), int(text.size()), &rect, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
    void Wrapped(TRect r, std::wstring_view text, const TFont& font, TColor color) override {
        SelectObject(Dc, FontOf(font));
        SetTextColor(Dc, Rgb(color));
        RECT rect = Of(r);
        DrawTextW(Dc, text.data(), int(text.size()), &rect, DT_CENTER | DT_NOPREFIX | DT_WORDBREAK);
    }
    void Behind(TRect r) override {
        IntersectClipRect(Dc, r.Left, r.Top, r.Left + r.Width, r.Top + r.Height);
        PaintBehind(Window, Dc);
        SelectClipRgn(Dc, nullptr);
    }
    void Picture(TPoint at, TPicture picture, bool enabled) override { DrawPicture(Dc, at, picture, enabled); }

private:
    static RECT Of(TRect r) { return {r.Left, r.Top, r.Left + r.Width, r.Top + r.Height}; }
    HDC Dc;
    HWND Window;
};

class TNativePainted : public TNative {
public:
    TNativePainted(TPaintedControl& control, HWND parent)
        : TNative(control, FormClass, StyleOf(control), 0, parent), Control(control) {}

    TSeen See() const override {   // its text is what it reads, not what it holds
        TSeen seen = TNative::See();
        seen.Text = Control.Text;
        return seen;
    }

protected:
    static bool IsHint(TPaintedControl& control) { return dynamic_cast<THintView*>(&control); }
    static DWORD StyleOf(TPaintedControl& control) {
        if (IsHint(control)) return WS_POPUP;
        return WS_CHILD | WS_CLIPCHILDREN | (control.TabStop() ? WS_TABSTOP : 0) | (control.HasBorder() ? WS_BORDER : 0);
    }

    void Show(TAspect aspect) override {
        TNative::Show(aspect);
        ShowScroll(SB_VERT, Control.Scroll(), Down);
        ShowScroll(SB_HORZ, Control.ScrollAcross(), Across);
        InvalidateRect(Handle, nullptr, false);
    }

    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        TPoint at{GET_X_LPARAM(l), GET_Y_LPARAM(l)};
        TKey held = (w & MK_SHIFT ? kShift : 0) | (w & MK_CONTROL ? kCtrl : 0);
        switch (message) {
        case WM_ERASEBKGND: return true;
        case WM_GETTEXTLENGTH: return LRESULT(Control.Reading().size());
        case WM_GETTEXT: {
            auto text = Control.Reading();
            auto length = text.copy(reinterpret_cast<wchar_t*>(l), w ? w - 1 : 0);
            if (w) reinterpret_cast<wchar_t*>(l)[length] = 0;
            return LRESULT(length);
        }
        case WM_PAINT: return Paint(), 0;
        case WM_SIZE: Control.Area = {LOWORD(l), HIWORD(l)}; break;
        case WM_NCHITTEST:
            if (IsHint(Control)) return HTTRANSPARENT;   // hints are not in the way
            break;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            TakeFocus();
            SetCapture(Handle);
            SetTimer(Handle, DragTimer, 50, nullptr);
            return message == WM_LBUTTONDOWN ? Control.Press(at, held) : Control.DoubleClick(at), 0;
        case WM_RBUTTONDOWN:
            TakeFocus();
            Control.Press(at, held);
            break;
        case WM_MOUSEMOVE: return MouseMove(at, w, l), 0;
        case WM_TIMER: return MouseMove(MouseIn(Handle), w, l), 0;
        case WM_LBUTTONUP:
            if (GetCapture() != Handle) return 0;
            KillTimer(Handle, DragTimer);
            Control.Release(at);
            return ReleaseCapture(), 0;
        case WM_CAPTURECHANGED: KillTimer(Handle, DragTimer); [[fallthrough]];
        case WM_MOUSELEAVE: Control.Leave(); break;
        case WM_SETCURSOR:
            if (LOWORD(l) == HTCLIENT && HWND(w) == Handle) return ShowCursor(), true;
            break;
        case WM_CHAR: return Control.Char(wchar_t(w)), 0;
        case WM_GETDLGCODE: return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_MOUSEWHEEL: return Control.ScrollTo(Control.Scroll().Position - GET_WHEEL_DELTA_WPARAM(w) * 3 / WHEEL_DELTA), 0;
        case WM_VSCROLL: return Control.ScrollTo(Scrolled(SB_VERT, LOWORD(w), 1)), 0;
        case WM_HSCROLL: return Control.ScrollAcrossTo(Scrolled(SB_HORZ, LOWORD(w), Gap())), 0;
        case WM_NCPAINT: return PaintBorder(Handle, w), 0;
        }
        return TNative::Message(message, w, l);
    }

private:
    using TScroll = TPaintedControl::TScroll;

    void Paint() {
        PAINTSTRUCT paint;
        HDC dc = BeginPaint(Handle, &paint), memory = CreateCompatibleDC(dc);
        RECT r;
        GetClientRect(Handle, &r);
        HBITMAP bitmap = CreateCompatibleBitmap(dc, r.right, r.bottom);
        auto before = SelectObject(memory, bitmap);
        TGdiCanvas canvas(memory, Handle);
        Control.Paint(canvas);
        BitBlt(dc, 0, 0, r.right, r.bottom, memory, 0, 0, SRCCOPY);
        SelectObject(memory, before);
        DeleteObject(bitmap);
        DeleteDC(memory);
        EndPaint(Handle, &paint);
    }

    // The edit above a drop-down window keeps it.
    void TakeFocus() {
        if (Control.TabStop() && Control.Form().Style != TForm::TStyle::DropDown) SetFocus(Handle);
    }

    void MouseMove(TPoint at, WPARAM w, LPARAM l) {
        bool pressed = GetCapture() == Handle;
        Control.Move(at, pressed);
        if (pressed) ShowCursor();
        else TNative::Message(WM_MOUSEMOVE, w, l);
    }

    void ShowCursor() {
        static const int cursors[] = {32512, 32644, 32645, 32512, 32648, 32649};
        SetCursor(LoadCursorW(nullptr, MAKEINTRESOURCEW(cursors[int(Control.CursorAt(MouseIn(Handle)))])));
    }

    // Only what has changed: the bar is drawn at once, which takes longer than our rows.
    void ShowScroll(int bar, TScroll scroll, TScroll& shown) {
        if (scroll == std::exchange(shown, scroll)) return;
        SCROLLINFO info{sizeof info, SIF_ALL, 0, scroll.Count - 1, UINT(scroll.Page), scroll.Position, 0};
        SetScrollInfo(Handle, bar, &info, true);
    }

    int Scrolled(int bar, int code, int step) const {
        SCROLLINFO info{.cbSize = sizeof info, .fMask = SIF_ALL};
        GetScrollInfo(Handle, bar, &info);
        int page = int(info.nPage);
        const int steps[] = {-step, step, -page, page};
        if (code <= SB_PAGEDOWN) return info.nPos + steps[code];
        return code == SB_THUMBTRACK ? info.nTrackPos : code == SB_TOP ? 0 : code == SB_BOTTOM ? info.nMax : info.nPos;
    }

    enum { DragTimer = 1 };
    TPaintedControl& Control;
    TScroll Down, Across;
};
}

std::unique_ptr<TWindow> MakePainted(TPaintedControl& control, HWND parent) {
    return std::make_unique<TNativePainted>(control, parent);
}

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

namespace {

class TGdiCanvas : public TCanvas {
public:
    explicit TGdiCanvas(HDC dc) : Dc(dc) { SetBkMode(dc, TRANSPARENT); }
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
    void Picture(TPoint at, TPicture picture, bool enabled) override { DrawPicture(Dc, at, picture, enabled); }

private:
    static RECT Of(TRect r) { return {r.Left, r.Top, r.Left + r.Width, r.Top + r.Height}; }
    HDC Dc;
};

class TNativePainted : public TNative {
public:
    TNativePainted(TPaintedControl& control, HWND parent, DWORD style = WS_CHILD)
        : TNative(control, FormClass, style | WS_CLIPCHILDREN | (control.TabStop() ? WS_TABSTOP | WS_BORDER : 0), 0, parent),
          Control(control) {}

protected:
    void Show(TAspect aspect) override {
        TNative::Show(aspect);
        auto scroll = Control.Scroll();
        if (scroll != std::exchange(Scrolled, scroll)) {   // the bar is drawn at once, which takes longer than our rows
            SCROLLINFO info{sizeof info, SIF_ALL, 0, scroll.Count - 1, UINT(scroll.Page), scroll.Position, 0};
            SetScrollInfo(Handle, SB_VERT, &info, true);
        }
        InvalidateRect(Handle, nullptr, false);
    }

    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        TPoint at{GET_X_LPARAM(l), GET_Y_LPARAM(l)};
        TKey held = (w & MK_SHIFT ? kShift : 0) | (w & MK_CONTROL ? kCtrl : 0);
        switch (message) {
        case WM_ERASEBKGND: return true;
        case WM_PAINT: return Paint(), 0;
        case WM_SIZE: Control.Area = {LOWORD(l), HIWORD(l)}; break;
        case WM_NCHITTEST:
            if (GetWindowLongW(Handle, GWL_STYLE) & WS_POPUP) return HTTRANSPARENT;   // hints are not in the way
            break;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            ShowHint({});
            if (Control.TabStop()) SetFocus(Handle);
            SetCapture(Handle);
            SetTimer(Handle, DragTimer, 50, nullptr);
            return message == WM_LBUTTONDOWN ? Control.Press(at, held) : Control.DoubleClick(at), 0;
        case WM_RBUTTONDOWN:
            if (Control.TabStop()) SetFocus(Handle);
            Control.Press(at, held);
            break;
        case WM_MOUSEMOVE: return MouseMove(at), 0;
        case WM_TIMER: {
            if (w == HintTimer) return OpenHint(), 0;
            POINT p;
            GetCursorPos(&p);
            ScreenToClient(Handle, &p);
            return MouseMove({int(p.x), int(p.y)}), 0;
        }
        case WM_LBUTTONUP:
            if (GetCapture() != Handle) return 0;
            KillTimer(Handle, DragTimer);
            Control.Release(at);
            return ReleaseCapture(), 0;
        case WM_CAPTURECHANGED: KillTimer(Handle, DragTimer); [[fallthrough]];
        case WM_MOUSELEAVE: return ShowHint({}), Control.Leave(), 0;
        case WM_SETCURSOR:
            if (LOWORD(l) == HTCLIENT) return ShowCursor(), true;
            break;
        case WM_CONTEXTMENU: {
            POINT p{at.X, at.Y};
            ScreenToClient(Handle, &p);
            return Control.PopupMenu(l == -1 ? Control.MenuPoint() : TPoint{int(p.x), int(p.y)}), 0;
        }
        case WM_CHAR: return Control.Char(wchar_t(w)), 0;
        case WM_GETDLGCODE: return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_MOUSEWHEEL: return Control.ScrollTo(Control.Scroll().Position - GET_WHEEL_DELTA_WPARAM(w) * 3 / WHEEL_DELTA), 0;
        case WM_VSCROLL: return ScrollBar(LOWORD(w)), 0;
        case WM_NCPAINT: return PaintBorder(w), 0;
        }
        return TNative::Message(message, w, l);
    }

private:
    void Paint() {
        PAINTSTRUCT paint;
        HDC dc = BeginPaint(Handle, &paint), memory = CreateCompatibleDC(dc);
        RECT r;
        GetClientRect(Handle, &r);
        HBITMAP bitmap = CreateCompatibleBitmap(dc, r.right, r.bottom);
        auto before = SelectObject(memory, bitmap);
        TGdiCanvas canvas(memory);
        Control.Paint(canvas);
        BitBlt(dc, 0, 0, r.right, r.bottom, memory, 0, 0, SRCCOPY);
        SelectObject(memory, before);
        DeleteObject(bitmap);
        DeleteDC(memory);
        EndPaint(Handle, &paint);
    }

    // A thin line instead of the black one.
    void PaintBorder(WPARAM region) {
        CallWindowProcW(DefWindowProcW, Handle, WM_NCPAINT, region, 0);
        if (!(GetWindowLongW(Handle, GWL_STYLE) & WS_BORDER)) return;
        RECT r;
        GetWindowRect(Handle, &r);
        OffsetRect(&r, -r.left, -r.top);
        HDC dc = GetWindowDC(Handle);
        FrameRect(dc, &r, GetSysColorBrush(COLOR_BTNSHADOW));
        ReleaseDC(Handle, dc);
    }

    void MouseMove(TPoint at) {
        bool pressed = GetCapture() == Handle;
        Control.Move(at, pressed);
        if (pressed) return ShowCursor();
        TRACKMOUSEEVENT track{sizeof track, TME_LEAVE, Handle, 0};
        TrackMouseEvent(&track);
        ShowHint(Control.HintAt(at));
    }

    void ShowCursor() {
        static const int cursors[] = {32512, 32644, 32645, 32512, 32648};
        POINT p;
        GetCursorPos(&p);
        ScreenToClient(Handle, &p);
        SetCursor(LoadCursorW(nullptr, MAKEINTRESOURCEW(cursors[int(Control.CursorAt({int(p.x), int(p.y)}))])));
    }

    void ScrollBar(int code) {
        SCROLLINFO info{.cbSize = sizeof info, .fMask = SIF_ALL};
        GetScrollInfo(Handle, SB_VERT, &info);
        int page = int(info.nPage);
        const int steps[] = {-1, 1, -page, page};
        if (code <= SB_PAGEDOWN) Control.ScrollTo(info.nPos + steps[code]);
        if (code == SB_THUMBTRACK) Control.ScrollTo(info.nTrackPos);
        if (code == SB_TOP || code == SB_BOTTOM) Control.ScrollTo(code == SB_TOP ? 0 : info.nMax);
    }

    void ShowHint(const THint& hint) {
        if (hint.Place == Hint.Place && hint.Text == Hint.Text) return;
        Hint = hint;
        HintWindow.reset();
        if (hint.Text.empty()) KillTimer(Handle, HintTimer);
        else SetTimer(Handle, HintTimer, HintDelay, nullptr);
    }

    // Below the mouse, or exactly over the text that was cut off.
    void OpenHint() {
        KillTimer(Handle, HintTimer);
        HintView = std::make_unique<THintView>(Control, Hint);
        HintWindow = std::make_unique<TNativePainted>(*HintView, Handle, WS_POPUP);
        TNeed need = HintView->Need();
        POINT p;
        GetCursorPos(&p);
        p.y += GetSystemMetrics(SM_CYCURSOR) * 2 / 3;
        if (Hint.Covers) {
            p = {Hint.Place.Left - Gap(), Hint.Place.Top + (Hint.Place.Height - need.Height) / 2};
            ClientToScreen(Handle, &p);
        }
        SetWindowPos(HintWindow->Handle, HWND_TOPMOST, p.x, p.y, need.Width, need.Height, SWP_NOACTIVATE | SWP_SHOWWINDOW);
    }
    enum { DragTimer = 1, HintTimer, HintDelay = 500 };

    TPaintedControl& Control;
    TPaintedControl::TScroll Scrolled;
    THint Hint;
    std::unique_ptr<THintView> HintView;
    std::unique_ptr<TNativePainted> HintWindow;
};
}

std::unique_ptr<TWindow> MakePainted(TPaintedControl& control, HWND parent) {
    return std::make_unique<TNativePainted>(control, parent);
}

// The window of every control that draws itself, and what it draws on.
#include "ui/pictures/ImageLists.h"
#include "ui/toolbars/ToolBar.h"
#include "ui/views/Hint.h"
#include "ui/views/Rows.h"
#include "ui/win/Window.h"
#include <algorithm>
#include <array>
#include <numeric>
#include <windowsx.h>

COLORREF Rgb(TColor color) { return RGB(color >> 16 & 255, color >> 8 & 255, color & 255); }

namespace {
using TPixel = std::array<uint8_t, 4>;   // blue, green, red, each multiplied by the last one, the opacity
constexpr int Looks = 3;                 // of TLook

// What makes the grey looks from the colours: so much of the brightness counts.
TPixel Greyed(TPixel p, int percent) {
    int opacity = p[3], brightness = (p[0] * 11 + p[1] * 59 + p[2] * 30) / 100;
    auto grey = uint8_t((brightness * percent + opacity * (100 - percent) * 9 / 10) / 100);
    return {grey, grey, grey, p[3]};
}

// As light as it was dark, in the same hue.
TPixel Inverted(TPixel p) {
    const auto [least, most] = std::minmax({p[0], p[1], p[2]});
    const int change = p[3] - least - most;
    return {uint8_t(p[0] + change), uint8_t(p[1] + change), uint8_t(p[2] + change), p[3]};
}
}

// The pictures in the size of this screen: a column for each, a row for each look, and the same again for a dark ground.
static HDC Pictures(int size) {
    HRSRC found = FindResourceW(ThisModule(), MAKEINTRESOURCEW(size), MAKEINTRESOURCEW(10));
    size_t count = SizeofResource(ThisModule(), found) / sizeof(TPixel);
    auto* colours = static_cast<const TPixel*>(LockResource(LoadResource(ThisModule(), found)));
    BITMAPINFO info{.bmiHeader = {.biSize = sizeof(BITMAPINFOHEADER),
                                  .biWidth = LONG(count) / size,
                                  .biHeight = -2 * Looks * size,
                                  .biPlanes = 1,
                                  .biBitCount = 32}};
    void* bits;
    HDC memory = CreateCompatibleDC(nullptr);
    SelectObject(memory, CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0));
    auto* pixels = static_cast<TPixel*>(bits);
    for (size_t i = 0; i < count; i++) {
        const TPixel looks[Looks] = {colours[i], Greyed(colours[i], 35), Greyed(colours[i], 100)};
        for (size_t look = 0; look < Looks; look++) {
            pixels[look * count + i] = looks[look];
            pixels[(Looks + look) * count + i] = Inverted(looks[look]);
        }
    }
    return memory;
}

static bool IsDark(COLORREF color) { return ReadableOn(TColor(Rgb(TColor(color)))) != 0; }

// Only for a user with dark colours somebody has to look: there, too, some rows and fields are light.
static bool IsOnDark(HDC dc, TPoint at) {
    const bool isUsual = !IsDark(GetSysColor(COLOR_BTNFACE)) && !IsDark(GetSysColor(COLOR_WINDOW));
    if (isUsual && !Desktop->HighContrast()) return false;
    const COLORREF ground = GetPixel(dc, at.X, at.Y);
    return ground == CLR_INVALID || IsDark(ground);
}

namespace {
struct TBitmapFile {
    explicit TBitmapFile(const std::wstring& fileName) {
        auto bitmap = HBITMAP(LoadImageW(nullptr, fileName.c_str(), IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE));
        if (!bitmap || !GetObjectW(bitmap, sizeof Info, &Info)) return;
        Dc = CreateCompatibleDC(nullptr);
        SelectObject(Dc, bitmap);
    }
    BITMAP Info{};
    HDC Dc = nullptr;   // null: it can't be read
};
}

static bool DrawFile(HDC dc, TPoint at, int size, const std::wstring& fileName) {
    static std::map<std::wstring, TBitmapFile, TNoCase> files;
    auto& [info, bitmap] = files.try_emplace(fileName, fileName).first->second;
    return bitmap && GdiTransparentBlt(dc, at.X, at.Y, size, size, bitmap, 0, 0, info.bmWidth, info.bmHeight,
                                       GetPixel(bitmap, 0, info.bmHeight - 1));
}

void DrawPicture(HDC dc, TPoint at, TPicture picture, TLook look) {
    static const int size = Desktop->PictureSize();
    static const HDC pictures = Pictures(size);
    if (picture == TPicture::None) return;
    if (auto* file = FileOfPicture(picture)) {
        if (DrawFile(dc, at, size, *file)) return;
        picture = TPicture::Command;
    }
    const int column = int(Styled(picture)) - 1, row = int(look) + (IsOnDark(dc, at) ? Looks : 0);
    GdiAlphaBlend(dc, at.X, at.Y, size, size, pictures, column * size, row * size, size, size,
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
    void TextAsMeasured(TRect r, std::wstring_view text, const TFont& font, TColor color) override {
        const auto standsForItself = [](wchar_t c) { return c >= L' ' && c < 0x300; };
        if (!std::ranges::all_of(text, standsForItself)) return Text(r, text, font, color);
        SelectObject(Dc, FontOf(font));
        SetTextColor(Dc, Rgb(color));
        std::vector<int> widths(text.size());
        SIZE size{};
        GetTextExtentExPointW(Dc, text.data(), int(text.size()), 0, nullptr, widths.data(), &size);
        if (size.cx > r.Width) return Text(r, text, font, color);   // shortened
        std::adjacent_difference(widths.begin(), widths.end(), widths.begin());
        ExtTextOutW(Dc, r.Left, r.Top + (r.Height - size.cy) / 2, 0, nullptr, text.data(), UINT(text.size()),
                    widths.data());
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
    void GreyPicture(TPoint at, TPicture picture) override { DrawPicture(Dc, at, picture, TLook::Grey); }

private:
    static RECT Of(TRect r) { return {r.Left, r.Top, r.Left + r.Width, r.Top + r.Height}; }
    HDC Dc;
    HWND Window;
};

std::wstring TextOf(ATOM atom) {
    wchar_t text[256] = L"";
    GlobalGetAtomNameW(atom, text, 256);
    return text;
}

TRect PlaceOf(const TToolBar& bar, const std::wstring& text) {
    const auto found = std::ranges::find_if(
        bar.Items, [&](auto& item) { return item.Action && Plain(item.Action->Text) == text; });
    return found == bar.Items.end() ? TRect() : bar.PlaceOf(*found->Action);
}

TRect PlaceOf(const TRowView& rows, const std::wstring& text) {
    if (!rows.RowCount() && rows.EmptyText == text) return {0, 0, rows.Area.Width, rows.Area.Height};
    for (int row = 0; row < rows.RowCount(); row++)
        if (Trim(rows.ReadingOf(row)) == text) return rows.TextRect(row);
    return {};
}

class TNativePainted : public TNative {
public:
    TNativePainted(TPaintedControl& control, HWND parent)
        : TNative(control, FormClass, StyleOf(control), IsHint(control) ? WS_EX_LAYERED | WS_EX_TRANSPARENT : 0,
                  parent),
          Control(control) {
        if (IsHint(control))
            SetLayeredWindowAttributes(Handle, 0, 255, LWA_ALPHA);   // seen, but not in the mouse's way
    }

    TSeen See() const override {   // its text is what it reads, not what it holds
        TSeen seen = TNative::See();
        seen.Text = Control.Text;
        return seen;
    }

protected:
    static bool IsHint(TPaintedControl& control) { return dynamic_cast<THintView*>(&control); }
    static DWORD StyleOf(TPaintedControl& control) {
        if (IsHint(control)) return WS_POPUP;
        return WS_CHILD | WS_CLIPCHILDREN | (control.TabStop() ? WS_TABSTOP : 0) |
               (control.HasBorder() ? WS_BORDER : 0);
    }

    void Show(TAspect aspect) override {
        TNative::Show(aspect);
        ShowScroll(SB_VERT, Control.Scroll(), Down);
        ShowScroll(SB_HORZ, Control.ScrollAcross(), Across);
        TellKeys();
        InvalidateRect(Handle, nullptr, false);
    }

    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        switch (message) {
        case WM_ERASEBKGND: return true;
        case WM_GETDLGCODE: return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_GETTEXTLENGTH: return LRESULT(Control.Reading().size());
        case WM_GETTEXT: {
            auto text = Control.Reading();
            auto length = text.copy(reinterpret_cast<wchar_t*>(l), w ? w - 1 : 0);
            if (w) reinterpret_cast<wchar_t*>(l)[length] = 0;
            return LRESULT(length);
        }
        case PlaceOfText: return MiddleOf(TextOf(ATOM(w)));
        case WM_SIZE: Control.Area = {LOWORD(l), HIWORD(l)}; break;
        case WM_SETCURSOR:
            if (LOWORD(l) != HTCLIENT || HWND(w) != Handle) break;
            ShowCursor();
            return true;
        }
        if (Takes(message, w, l) || TakesMouse(message, w, l)) return 0;
        return TNative::Message(message, w, l);
    }

    LRESULT MiddleOf(const std::wstring& text) const {
        TRect place;
        if (auto* bar = dynamic_cast<const TToolBar*>(&Control)) place = PlaceOf(*bar, text);
        if (auto* rows = dynamic_cast<const TRowView*>(&Control)) place = PlaceOf(*rows, text);
        return place.Width ? MAKELRESULT(place.Left + place.Width / 2, place.Top + place.Height / 2) : 0;
    }

    // Both: true when the message is dealt with.
    bool Takes(UINT message, WPARAM w, LPARAM) {
        switch (message) {
        case WM_PAINT: Paint(); return true;
        case WM_NCPAINT: PaintBorder(Handle, w); return true;
        case WM_CHAR: Control.Char(wchar_t(w)); return true;
        case WM_VSCROLL: Control.ScrollTo(Scrolled(SB_VERT, LOWORD(w), 1)); return true;
        case WM_HSCROLL: Control.ScrollAcrossTo(Scrolled(SB_HORZ, LOWORD(w), Gap())); return true;
        case WM_MOUSEWHEEL:
            DismissHint();
            Turn(GET_WHEEL_DELTA_WPARAM(w));
            return true;
        default: return false;
        }
    }
    bool TakesMouse(UINT message, WPARAM w, LPARAM l) {
        TPoint at{GET_X_LPARAM(l), GET_Y_LPARAM(l)};
        TKey held = (w & MK_SHIFT ? kShift : 0) | (w & MK_CONTROL ? kCtrl : 0);
        switch (message) {
        case WM_LBUTTONDOWN:
            Hold();
            Control.Press(at, held);
            return true;
        case WM_LBUTTONDBLCLK:
            Hold();
            Control.DoubleClick(at);
            return true;
        case WM_RBUTTONDOWN:
            TakeFocus();
            Control.PressRight(at);
            return false;
        case WM_MOUSEMOVE:
            if (!(w & MK_LBUTTON) && GetCapture() == Handle) ReleaseCapture();   // the button went up over a dialog
            MouseMove(at, w, l);
            return true;
        case WM_TIMER: MouseMove(MouseIn(Handle), w, l); return true;
        case WM_LBUTTONUP:
            if (GetCapture() == Handle) Release(at);
            return true;
        case WM_CAPTURECHANGED:
            KillTimer(Handle, DragTimer);
            if (!Releasing) Control.Leave();
            return false;
        case WM_MOUSELEAVE:
            if (GetCapture() != Handle) Control.Leave();   // else he drags something to another control
            return false;
        default: return false;
        }
    }

    // Texts on it have no background of their own.
    bool PaintBack(HDC dc, HWND behind) override {
        if (Control.Children().empty()) return false;
        POINT at{}, before;
        MapWindowPoints(behind, Handle, &at, 1);
        OffsetViewportOrgEx(dc, -int(at.x), -int(at.y), &before);
        TGdiCanvas canvas(dc, Handle);
        Control.Paint(canvas);
        return SetViewportOrgEx(dc, before.x, before.y, nullptr);
    }

private:
    using TScroll = TPaintedControl::TScroll;

    // Who listens to the screen hears of the row or button that has the keys now.
    void TellKeys() {
        const int part = Control.PartWithKeys();
        if (part == std::exchange(Told, part) || part < 0) return;
        NotifyWinEvent(EVENT_OBJECT_FOCUS, Handle, OBJID_CLIENT, part + 1);
        if (Control.PartAt(part).Selected) NotifyWinEvent(EVENT_OBJECT_SELECTION, Handle, OBJID_CLIENT, part + 1);
    }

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

    // Three rows for a notch. Fine wheels send parts of one, which add up.
    void Turn(int delta) {
        const int rows = 3;
        Turned += delta * rows;
        int whole = Turned / WHEEL_DELTA;
        Turned -= whole * WHEEL_DELTA;
        if (whole) Control.ScrollTo(Control.Scroll().Position - whole);
    }

    // Until the button is released.
    void Hold() {
        DismissHint();
        TakeFocus();
        SetCapture(Handle);
        SetTimer(Handle, DragTimer, 50, nullptr);
    }

    // What the click does may open a dialog, which needs the mouse.
    void Release(TPoint at) {
        Releasing = true;
        ReleaseCapture();
        Releasing = false;
        const HWND window = Handle;
        Guard([&] { Control.Release(at); });
        if (Of(window) == this) Control.Leave();   // else the click has closed the form
    }

    // The edit above a drop-down window keeps it.
    void TakeFocus() {
        if (Control.ClickFocuses() && Control.Form().Style != TForm::TStyle::DropDown) SetFocus(Handle);
    }

    void MouseMove(TPoint at, WPARAM w, LPARAM l) {
        bool pressed = GetCapture() == Handle;
        Control.Move(at, pressed);
        if (pressed)
            ShowCursor();
        else
            TNative::Message(WM_MOUSEMOVE, w, l);
    }

    void ShowCursor() { SetCursor(CursorOf(Control.CursorAt(MouseIn(Handle)))); }

    // Only what has changed: the bar is drawn at once, which takes longer than our rows.
    void ShowScroll(int bar, TScroll scroll, TScroll& shown) {
        if (scroll == shown) return;
        shown = scroll;
        SCROLLINFO info{sizeof info, SIF_ALL, 0, scroll.Count - 1, UINT(scroll.Page), scroll.Position, 0};
        SetScrollInfo(Handle, bar, &info, true);
    }

    int Scrolled(int bar, int code, int step) const {
        SCROLLINFO info{.cbSize = sizeof info, .fMask = SIF_ALL};
        GetScrollInfo(Handle, bar, &info);
        switch (code) {
        case SB_LINEUP: return info.nPos - step;
        case SB_LINEDOWN: return info.nPos + step;
        case SB_PAGEUP: return info.nPos - int(info.nPage);
        case SB_PAGEDOWN: return info.nPos + int(info.nPage);
        case SB_THUMBTRACK: return info.nTrackPos;
        case SB_TOP: return 0;
        case SB_BOTTOM: return info.nMax;
        default: return info.nPos;
        }
    }

    enum { DragTimer = 1 };
    bool Releasing = false;   // the mouse isn't taken away: the user has let go of it
    TPaintedControl& Control;
    TScroll Down, Across;
    int Turned = 0;   // by the wheel, and not scrolled yet
    int Told = -1;    // the part that has the keys
};
}

std::unique_ptr<TWindow> MakePainted(TPaintedControl& control, HWND parent) {
    return std::make_unique<TNativePainted>(control, parent);
}

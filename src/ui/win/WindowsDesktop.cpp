#include "rtl/settings/Values.h"
#include "shared/settings/Themes.h"
#include "ui/win/Window.h"
#include <algorithm>
#include <map>
#include <unordered_map>

namespace {

// The other windows of this thread cannot be used while it lives.
class TOthersDisabled {
public:
    explicit TOthersDisabled(HWND form) {
        EnumThreadWindows(GetCurrentThreadId(), Add, LPARAM(this));
        std::erase(Windows, form);
        for (HWND window : Windows)
            EnableWindow(window, false);
    }
    ~TOthersDisabled() {
        for (HWND window : Windows)
            EnableWindow(window, true);
    }
private:
    // Not a lambda: on 32 bits those do not become CALLBACK functions.
    static BOOL CALLBACK Add(HWND window, LPARAM self) {
        if (IsWindowVisible(window) && IsWindowEnabled(window))
            reinterpret_cast<TOthersDisabled*>(self)->Windows.push_back(window);
        return true;
    }
    std::vector<HWND> Windows;
};

HWND OwnerOf(const TForm& form) {
    HWND active = GetActiveWindow();
    return active && active != HandleOf(form) ? active : MainWindow();
}

class TWindowsDesktop : public TDesktop {
public:
    TWindowsDesktop() {
        HDC dc = GetDC(nullptr);
        Dpi = GetDeviceCaps(dc, LOGPIXELSY);
        ReleaseDC(nullptr, dc);
    }

private:
    // The same texts are measured again and again while a form is arranged.
    TSize Measure(const std::wstring& text, const TFont& font) const override {
        static std::map<HFONT, std::unordered_map<std::wstring, TSize>> known;
        const size_t most = 10000;
        HFONT handle = FontOf(font);
        auto& sizes = known[handle];
        if (sizes.size() > most) sizes.clear();
        auto [size, isNew] = sizes.try_emplace(text);
        if (isNew) size->second = MeasureText(text, handle);
        return size->second;
    }
    int WrappedHeight(const std::wstring& text, const TFont& font, int width) const override {
        return MeasureText(text, FontOf(font), width).Height;
    }

    bool HasFont(const std::wstring& face) const override {
        LOGFONTW wanted{.lfCharSet = DEFAULT_CHARSET};
        face.copy(wanted.lfFaceName, LF_FACESIZE - 1);
        HDC dc = GetDC(nullptr);
        bool found = false;
        EnumFontFamiliesExW(dc, &wanted, Found, LPARAM(&found), 0);
        ReleaseDC(nullptr, dc);
        return found;
    }
    static int CALLBACK Found(const LOGFONTW*, const TEXTMETRICW*, DWORD, LPARAM found) {
        *reinterpret_cast<bool*>(found) = true;
        return 0;   // one is enough
    }

    TColor Color(TShade shade) const override {
        static const int indexes[] = {COLOR_WINDOW,        COLOR_WINDOWTEXT, COLOR_BTNFACE,
                                      COLOR_BTNSHADOW,     COLOR_GRAYTEXT,   COLOR_HIGHLIGHT,
                                      COLOR_HIGHLIGHTTEXT, COLOR_HOTLIGHT,   COLOR_INFOBK};
        return TColor(Rgb(TColor(GetSysColor(indexes[int(shade)]))));   // the same exchange of red and blue leads back
    }

    bool HighContrast() const override {
        HIGHCONTRASTW state{sizeof state};
        return SystemParametersInfoW(SPI_GETHIGHCONTRAST, sizeof state, &state, 0) &&
               state.dwFlags & HCF_HIGHCONTRASTON;
    }

    void Repaint() override { RepaintAll(); }
    void ShowBusy(bool busy) override {
        if (busy)
            BeforeBusy.push_back(SetCursor(LoadCursorW(nullptr, MAKEINTRESOURCEW(32514))));
        else {
            SetCursor(BeforeBusy.back());
            BeforeBusy.pop_back();
        }
    }
    std::vector<HCURSOR> BeforeBusy;
    TSubject<>::TObserver OnTheme{ThemeChange(), RepaintAll};

    wchar_t CharOf(TKey key) const override {
        if ((key & (kCtrl | kAlt)) == (kCtrl | kAlt)) return CharOfAltGr(key);
        const UINT toChar = 2, isDead = 0x80000000;   // MAPVK_VK_TO_CHAR
        return wchar_t(MapVirtualKeyW(UINT(key), toChar) & ~isDead);
    }

    static wchar_t CharOfAltGr(TKey key) {
        BYTE held[256] = {};
        held[VK_CONTROL] = held[VK_MENU] = 0x80;
        if (key & kShift) held[VK_SHIFT] = 0x80;
        const UINT code = UINT(key & 0xFF), keepsDeadKeys = 4;
        wchar_t typed[8];
        const int count = ToUnicode(code, MapVirtualKeyW(code, MAPVK_VK_TO_VSC), held, typed, 8, keepsDeadKeys);
        return count > 0 && typed[0] >= L' ' ? typed[0] : 0;
    }

    TKey Held() const override {
        auto held = [](int key, TKey flag) { return GetKeyState(key) < 0 ? flag : 0; };
        return held(VK_SHIFT, kShift) | held(VK_CONTROL, kCtrl) | held(VK_MENU, kAlt);
    }

    TAction* Popup(TControl& over, TPoint at, const TMenu& menu) override {
        return PopupMenu(HandleOf(over), at, menu);
    }

    TAction* PopupOnScreen(std::optional<TPoint> at, const TMenu& menu) override {
        TForm invisible(L"");   // a menu needs a window that answers for it
        MakeWindows(invisible, OwnerOf(invisible));
        const HWND window = HandleOf(invisible);
        if (!at) return PopupMenu(window, MouseIn(window), menu);
        POINT place{at->X, at->Y};
        ScreenToClient(window, &place);
        return PopupMenu(window, {int(place.x), int(place.y)}, menu);
    }

    void Run(TForm& form) override {
        HWND owner = OwnerOf(form), focus = GetFocus();
        MakeWindows(form, owner);
        HWND window = HandleOf(form);
        Place(form, owner);
        {
            TOthersDisabled others(window);
            ShowWindow(window, SW_SHOW);
            SetForegroundWindow(window);
            if (User) PostMessageW(window, WM_APP, 0, 0);
            Loop(form, window);
        }
        form.ReleaseWindows();   // after the owner is enabled again, or another program would become active
        SetFocus(focus);         // a foreign owner would keep it for itself
    }

    void Loop(TForm& form, HWND window) {
        MSG message;
        while (!form.ModalResult) {
            int got = GetMessageW(&message, nullptr, 0, 0);
            if (got == 0) PostQuitMessage(int(message.wParam));   // the host's own loop has to end, too
            if (got <= 0) {
                form.ModalResult = mrCancel;
                return;
            }
            TranslateMessage(&message);
            if (message.message == WM_APP && message.hwnd == window)
                User(form);
            else
                DispatchMessageW(&message);
        }
    }

    static std::pair<DWORD, DWORD> StyleOf(const TForm& form) {
        DWORD sizable = form.Sizable() ? WS_THICKFRAME : 0, caption = WS_POPUP | WS_CAPTION | WS_SYSMENU | sizable;
        switch (form.Style) {
        case TForm::TStyle::DropDown: {
            const bool keepsSize = sizable && !form.Name.empty();
            return {WS_POPUP | (keepsSize ? sizable : WS_BORDER), WS_EX_TOOLWINDOW | WS_EX_TOPMOST};
        }
        case TForm::TStyle::Tool: return {caption, WS_EX_TOOLWINDOW};
        default: return {sizable ? caption | WS_MAXIMIZEBOX : caption, sizable ? 0 : WS_EX_DLGMODALFRAME};
        }
    }
    static void MakeWindows(TForm& form, HWND owner) {
        auto [style, exStyle] = StyleOf(form);
        RealiseForm(form, style, exStyle, owner);
    }

    // In the middle of its owner, but whole on the monitor.
    static void Place(const TForm& form, HWND over) {
        HWND window = HandleOf(form);
        if (form.At) return MoveTo(window, {form.At->X, form.At->Y});
        RECT w, o;
        GetWindowRect(window, &w);
        GetWindowRect(over && !IsIconic(over) ? over : GetDesktopWindow(), &o);
        MoveTo(window, {(o.left + o.right - w.right + w.left) / 2, (o.top + o.bottom - w.bottom + w.top) / 2});
    }
    // Two forms in exactly the same place look like one.
    static void LeaveOthersVisible(HWND window) {
        RECT mine, other;
        GetWindowRect(window, &mine);
        const int step = GetSystemMetrics(SM_CYCAPTION) + GetSystemMetrics(SM_CYFRAME);
        for (HWND each = FindWindowExW(nullptr, nullptr, FormClass, nullptr); each;) {
            GetWindowRect(each, &other);
            bool covered = each != window && IsWindowVisible(each) && other.left == mine.left && other.top == mine.top;
            if (covered) OffsetRect(&mine, step, step);
            each = FindWindowExW(nullptr, covered ? nullptr : each, FormClass, nullptr);   // who stands there now?
        }
        MoveTo(window, {mine.left, mine.top});
    }
    static void MoveTo(HWND window, POINT at) {
        RECT w;
        GetWindowRect(window, &w);
        MONITORINFO monitor{.cbSize = sizeof monitor};
        GetMonitorInfoW(MonitorFromPoint(at, MONITOR_DEFAULTTONEAREST), &monitor);
        RECT& room = monitor.rcWork;
        at.x = std::max(room.left, std::min(at.x, room.right - (w.right - w.left)));
        at.y = std::max(room.top, std::min(at.y, room.bottom - (w.bottom - w.top)));
        SetWindowPos(window, nullptr, at.x, at.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    }

    void Show(TForm& form, const TControl* over) override {
        HWND owner = over ? GetAncestor(HandleOf(*over), GA_ROOT) : OwnerOf(form);
        if (!form.Window) {
            MakeWindows(form, owner);
            Place(form, owner);
            if (form.Style == TForm::TStyle::Tool) LeaveOthersVisible(HandleOf(form));
        }
        HWND window = HandleOf(form);
        if (form.Style != TForm::TStyle::DropDown) {
            ShowWindow(window, SW_SHOW);
            SetForegroundWindow(window);
            return;
        }
        Place(form, owner);
        SetOpacity(window, form.Opacity);
        WatchDropDown(window, over ? HandleOf(*over) : nullptr);
        SetWindowPos(window, HWND_TOPMOST, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
    }

    static void SetOpacity(HWND window, int opacity) {
        const LONG style = GetWindowLongW(window, GWL_EXSTYLE);
        const LONG wanted = opacity < 255 ? style | WS_EX_LAYERED : style & ~WS_EX_LAYERED;
        if (wanted != style) SetWindowLongW(window, GWL_EXSTYLE, wanted);
        if (opacity < 255) SetLayeredWindowAttributes(window, 0, BYTE(opacity), LWA_ALPHA);
    }

    TPoint Mouse() const override {
        POINT mouse{};
        GetCursorPos(&mouse);
        return {int(mouse.x), int(mouse.y)};
    }
    TPoint Below(const TControl& control) const override {
        POINT below{0, control.Bounds->Height};
        ClientToScreen(HandleOf(control), &below);
        return {int(below.x), int(below.y)};
    }

    // Its windows stay: it may be closed by a message to one of them, and opens faster next time.
    void Hide(TForm& form) override { ShowWindow(HandleOf(form), SW_HIDE); }

    TSize FrameOf(const TForm& form) const override {
        RECT r{};
        auto [style, exStyle] = StyleOf(form);
        AdjustWindowRectEx(&r, style, false, exStyle);
        return {int(r.right - r.left), int(r.bottom - r.top)};
    }
    std::vector<TRect> WorkAreas() const override {
        std::vector<TRect> areas;
        EnumDisplayMonitors(nullptr, nullptr, AddArea, LPARAM(&areas));
        return areas;
    }
    static BOOL CALLBACK AddArea(HMONITOR monitor, HDC, RECT*, LPARAM areas) {
        MONITORINFO info{.cbSize = sizeof info};
        GetMonitorInfoW(monitor, &info);
        RECT& r = info.rcWork;
        reinterpret_cast<std::vector<TRect>*>(areas)->push_back(
            {int(r.left), int(r.top), int(r.right - r.left), int(r.bottom - r.top)});
        return true;
    }
};
}

HWND& MainWindow() {
    static HWND window = nullptr;
    return window;
}

// "Arial,161" is Arial with its Greek characters: the system writes fonts like that, too.
static BYTE TakeCharSet(std::wstring& face) {
    const size_t comma = face.rfind(L',');
    if (comma == face.npos) return DEFAULT_CHARSET;
    const int charSet = IntegerDef(face.substr(comma + 1), DEFAULT_CHARSET);
    face.resize(comma);
    return BYTE(charSet);
}

HFONT FontOf(const TFont& font) {
    using TKind = std::tuple<std::wstring, int, bool, bool, int>;
    static std::map<TKind, HFONT> fonts;
    HFONT& made = fonts[{font.Face, font.Points, font.Bold, font.Underline, Desktop->Dpi}];
    if (!made) {
        std::wstring face = font.Face;
        const BYTE charSet = TakeCharSet(face);
        if (face.empty()) face = L"Tahoma";
        LOGFONTW f{.lfHeight = -MulDiv(font.Points ? font.Points : 8, Desktop->Dpi, 72),
                   .lfWeight = font.Bold ? FW_BOLD : FW_NORMAL,
                   .lfUnderline = font.Underline,
                   .lfCharSet = charSet};
        f.lfFaceName[face.copy(f.lfFaceName, LF_FACESIZE - 1)] = 0;
        made = CreateFontIndirectW(&f);
    }
    return made;
}

TSize MeasureText(const std::wstring& text, HFONT font, int wrapAt) {
    HDC dc = GetDC(nullptr);
    auto before = SelectObject(dc, font);
    RECT r{0, 0, wrapAt, 0};
    DrawTextW(dc, text.c_str(), int(text.size()), &r, DT_CALCRECT | (wrapAt ? DT_WORDBREAK : 0));
    SelectObject(dc, before);
    ReleaseDC(nullptr, dc);
    return {int(r.right), int(r.bottom)};
}

void UseWindows() {
    static TWindowsDesktop desktop;
    Desktop = &desktop;
    UseSystemDialogs();
}

HWND ShowInside(TForm& form, HWND parent) {
    RECT r;
    GetClientRect(parent, &r);
    form.Style = TForm::TStyle::Embedded;
    form.HasFocus = false;
    form.UpdateAll();
    form.Bounds = {0, 0, int(r.right), int(r.bottom)};
    if (!form.Focused) form.FocusFirst();
    RealiseForm(form, WS_CHILD, 0, parent);
    ShowWindow(HandleOf(form), SW_SHOW);
    return HandleOf(form);
}

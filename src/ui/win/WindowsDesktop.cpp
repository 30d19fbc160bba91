#include "ui/win/Window.h"
#include <algorithm>
#include <map>

extern "C" IMAGE_DOS_HEADER __ImageBase;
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

class TNativeForm : public TNative {
public:
    TNativeForm(TForm& form, DWORD style, DWORD exStyle, HWND parent)
        : TNative(form, FormClass, style | WS_CLIPCHILDREN, exStyle | WS_EX_CONTROLPARENT, parent), Form(form) {}

    TSeen See() const override {
        TSeen seen = TNative::See();
        RECT r;
        GetClientRect(Handle, &r);
        seen.Bounds = {0, 0, int(r.right), int(r.bottom)};
        return seen;
    }

protected:
    void Show(TAspect aspect) override {
        if (aspect == TAspect::Closed) PostMessageW(Handle, WM_NULL, 0, 0);   // wakes the loop when a sent message closed us
        if (aspect != TAspect::Bounds) return TNative::Show(aspect);
        RECT r{0, 0, Form.Bounds->Width, Form.Bounds->Height};
        AdjustWindowRectEx(&r, GetWindowLongW(Handle, GWL_STYLE), false, GetWindowLongW(Handle, GWL_EXSTYLE));
        SetWindowPos(Handle, nullptr, 0, 0, r.right - r.left, r.bottom - r.top, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message == WM_CLOSE) return Form.Close(mrCancel), 0;
        if (message == WM_SIZE && !Updating) Form.Bounds = {0, 0, LOWORD(l), HIWORD(l)};
        if ((message == WM_SETFOCUS || (message == WM_ACTIVATE && w)) && Form.Focused) return Form.Focused->SetFocus(), 0;
        return TNative::Message(message, w, l);
    }
    TForm& Form;
};

bool InMenu() {
    GUITHREADINFO info{.cbSize = sizeof info};
    return GetGUIThreadInfo(GetCurrentThreadId(), &info) && info.flags & GUI_INMENUMODE;
}

// Sees every key before the message loop does, whoever wrote that loop.
LRESULT CALLBACK KeyHook(int code, WPARAM remove, LPARAM l) {
    auto& message = *reinterpret_cast<MSG*>(l);
    if (code == HC_ACTION && remove == PM_REMOVE && !InMenu() &&
        (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN)) {
        HWND window = message.hwnd;
        while (window && !TNative::Of(window)) window = GetAncestor(window, GA_PARENT);   // the edit inside a combo box
        bool keepsIt = SendMessageW(message.hwnd, WM_GETDLGCODE, message.wParam, l) & DLGC_WANTMESSAGE;
        if (window && !keepsIt)
            Guard([&] {
                auto held = [](int key, TKey flag) { return GetKeyState(key) < 0 ? flag : 0; };
                TKey key = TKey(message.wParam) | held(VK_SHIFT, kShift) | held(VK_CONTROL, kCtrl) | held(VK_MENU, kAlt);
                if (TNative::Of(window)->Control.Form().Key(key)) message.message = WM_NULL;
            });
    }
    return CallNextHookEx(nullptr, code, remove, l);
}

void Realise(TControl& control, std::unique_ptr<TWindow> window) {
    control.Window = std::move(window);
    for (auto* child : control.Children()) Realise(*child, MakeWindow(*child, HandleOf(control)));
    for (int aspect = 0; aspect < int(TAspect::Focus); aspect++) control.Window->Update(TAspect(aspect));
}

void Release(TControl& control) {
    control.Window.reset();
    for (auto* child : control.Children()) Release(*child);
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

void Realise(TForm& form, DWORD style, DWORD exStyle, HWND parent) {
    static TRegistered registered;
    TThemes themes;
    Realise(form, std::make_unique<TNativeForm>(form, style, exStyle, parent));
}

// The other windows of this thread cannot be used while it lives.
class TOthersDisabled {
public:
    explicit TOthersDisabled(HWND form) {
        EnumThreadWindows(GetCurrentThreadId(), Add, LPARAM(this));
        std::erase(Windows, form);
        for (HWND window : Windows) EnableWindow(window, false);
    }
    ~TOthersDisabled() {
        for (HWND window : Windows) EnableWindow(window, true);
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

void Centre(HWND window, HWND over) {
    RECT w, o;
    GetWindowRect(window, &w);
    GetWindowRect(over, &o);
    SetWindowPos(window, nullptr, (o.left + o.right - w.right + w.left) / 2, (o.top + o.bottom - w.bottom + w.top) / 2, 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

struct TMessageBoxes : TPrompts {
    void ShowError(const std::wstring& message) override {
        MessageBoxW(GetActiveWindow(), message.c_str(), nullptr, MB_ICONERROR | MB_TASKMODAL);
    }
    TAnswer Ask(const std::wstring& question) override {
        int answer = MessageBoxW(GetActiveWindow(), question.c_str(), L"", MB_ICONQUESTION | MB_YESNOCANCEL | MB_TASKMODAL);
        return answer == IDYES ? TAnswer::Yes : answer == IDNO ? TAnswer::No : TAnswer::Cancel;
    }
};

class TWindowsDesktop : public TDesktop {
    TSize Measure(const std::wstring& text, const TFont& font) const override {
        if (text.size() != 1) return MeasureText(text, FontOf(font));
        static std::map<std::pair<wchar_t, HFONT>, TSize> units;   // everything is laid out in these, again and again
        auto [unit, isNew] = units.try_emplace({text[0], FontOf(font)});
        if (isNew) unit->second = MeasureText(text, FontOf(font));
        return unit->second;
    }

    TColor Color(TShade shade) const override {
        static const int indexes[] = {COLOR_WINDOW,    COLOR_WINDOWTEXT, COLOR_BTNFACE,
                                      COLOR_BTNSHADOW, COLOR_GRAYTEXT,   COLOR_HIGHLIGHT};
        return TColor(Rgb(TColor(GetSysColor(indexes[int(shade)]))));   // the same exchange of red and blue leads back
    }

    int PictureSize() const override {
        static const int size = [] {
            HDC dc = GetDC(nullptr);
            int exact = MulDiv(16, GetDeviceCaps(dc, LOGPIXELSY), 96);
            ReleaseDC(nullptr, dc);
            return exact < 20 ? 16 : exact < 24 ? 20 : exact < 32 ? 24 : 32;
        }();
        return size;
    }

    unsigned Clock() const override { return GetTickCount(); }

    TAction* Popup(TControl& over, TPoint at, const TMenu& menu) override { return PopupMenu(HandleOf(over), at, menu); }

    void Run(TForm& form) override {
        HWND owner = GetActiveWindow(), focus = GetFocus();
        DWORD sizable = form.Need().GrowsY ? WS_THICKFRAME | WS_MAXIMIZEBOX : 0;
        Realise(form, WS_POPUP | WS_CAPTION | WS_SYSMENU | sizable, sizable ? 0 : WS_EX_DLGMODALFRAME, owner);
        HWND window = HandleOf(form);
        Centre(window, owner ? owner : GetDesktopWindow());
        {
            TOthersDisabled others(window);
            ShowWindow(window, SW_SHOW);
            SetForegroundWindow(window);
            if (User) PostMessageW(window, WM_APP, 0, 0);
            MSG message;
            while (!form.ModalResult && GetMessageW(&message, nullptr, 0, 0) > 0) {
                TranslateMessage(&message);
                if (message.message == WM_APP && message.hwnd == window) User(form);
                else DispatchMessageW(&message);
            }
        }
        Release(form);     // after the owner is enabled again, or another program would become active
        SetFocus(focus);   // a foreign owner would keep it for itself
    }
};
}

HFONT FontOf(const TFont& font) {
    auto less = [](const TFont& a, const TFont& b) {
        return std::tie(a.Face, a.Points, a.Bold) < std::tie(b.Face, b.Points, b.Bold);
    };
    static std::map<TFont, HFONT, decltype(less)> fonts(less);
    HFONT& made = fonts[font];
    if (!made) {
        NONCLIENTMETRICSW metrics{.cbSize = sizeof metrics};
        SystemParametersInfoW(SPI_GETNONCLIENTMETRICS, sizeof metrics, &metrics, 0);
        LOGFONTW& f = metrics.lfMessageFont;
        if (!font.Face.empty()) f.lfFaceName[font.Face.copy(f.lfFaceName, LF_FACESIZE - 1)] = 0;
        if (font.Bold) f.lfWeight = FW_BOLD;
        HDC dc = GetDC(nullptr);
        if (font.Points) f.lfHeight = -MulDiv(font.Points, GetDeviceCaps(dc, LOGPIXELSY), 72);
        ReleaseDC(nullptr, dc);
        made = CreateFontIndirectW(&f);
    }
    return made;
}

TSize MeasureText(const std::wstring& text, HFONT font) {
    HDC dc = GetDC(nullptr);
    auto before = SelectObject(dc, font);
    RECT r{};
    DrawTextW(dc, text.c_str(), int(text.size()), &r, DT_CALCRECT);
    SelectObject(dc, before);
    ReleaseDC(nullptr, dc);
    return {int(r.right), int(r.bottom)};
}

void UseWindows() {
    static TWindowsDesktop desktop;
    static TMessageBoxes prompts;
    Desktop = &desktop;
}

HWND ShowInside(TForm& form, HWND parent) {
    RECT r;
    GetClientRect(parent, &r);
    for (auto* control : form.All()) control->Update();
    form.Bounds = {0, 0, int(r.right), int(r.bottom)};
    Realise(form, WS_CHILD, 0, parent);
    ShowWindow(HandleOf(form), SW_SHOW);
    return HandleOf(form);
}

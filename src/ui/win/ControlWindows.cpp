// One small class per kind of control: its window class, what it shows, what its notifications mean.
#include "ui/MessageDialog.h"
#include "ui/win/Window.h"
#include <uxtheme.h>
#include <windowsx.h>

namespace {

// Has the background of what it stands on.
template <class T> struct TContainer : TNativeOf<T> {
    TContainer(T& c, const wchar_t* windowClass, DWORD style, HWND parent)
        : TNativeOf<T>(c, windowClass, style | WS_CLIPCHILDREN, parent, WS_EX_CONTROLPARENT) {}
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message == WM_ERASEBKGND) {
            PaintBehind(this->Handle, HDC(w));
            return true;
        }
        if (message == WM_PRINTCLIENT) return 0;   // that was all
        return TNativeOf<T>::Message(message, w, l);
    }
};

struct TNativePanel : TContainer<TPanel> {
    TNativePanel(TPanel& c, HWND parent) : TContainer(c, FormClass, 0, parent) {}
};

struct TNativeHintPanel : TContainer<THintPanel> {
    TNativeHintPanel(THintPanel& c, HWND parent) : TContainer(c, FormClass, 0, parent) {}
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message != WM_ERASEBKGND) return TContainer::Message(message, w, l);
        PaintBack(HDC(w), Handle);
        RECT r;
        GetClientRect(Handle, &r);
        return FrameRect(HDC(w), &r, GetSysColorBrush(COLOR_BTNSHADOW));
    }
    bool PaintBack(HDC dc, HWND behind) override {
        RECT r;
        GetClientRect(behind, &r);
        return FillRect(dc, &r, GetSysColorBrush(COLOR_INFOBK));
    }
};

struct TNativeGroup : TContainer<TGroupBox> {
    TNativeGroup(TGroupBox& c, HWND parent) : TContainer(c, L"BUTTON", BS_GROUPBOX, parent) {}
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message != WM_PAINT || Control.Expanded) return TContainer::Message(message, w, l);
        PAINTSTRUCT paint;   // a collapsed group has no frame
        BeginPaint(Handle, &paint);
        EndPaint(Handle, &paint);
        return 0;
    }
};

struct TNativeLabel : TNativeOf<TLabel> {
    TNativeLabel(TLabel& c, HWND parent) : TNativeOf(c, L"STATIC", SS_NOTIFY | StyleOf(c), parent) {}
    static DWORD StyleOf(const TLabel& c) {
        if (c.Cut == TLabel::TCut::End) return SS_LEFTNOWORDWRAP | SS_ENDELLIPSIS;
        if (c.Cut == TLabel::TCut::Path) return SS_LEFTNOWORDWRAP | SS_PATHELLIPSIS | SS_NOPREFIX;
        return c.Chars ? SS_LEFT : SS_LEFTNOWORDWRAP;
    }
    void Command(int code) override {
        if (code == STN_CLICKED) Control.Click();
    }
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message == WM_SIZE) InvalidateRect(Handle, nullptr, true);   // its lines break elsewhere now
        return TNativeOf::Message(message, w, l);
    }
};

// The system's own picture, in the size that the screen asks for.
struct TNativeStatusIcon : TNativeOf<TStatusIcon> {
    TNativeStatusIcon(TStatusIcon& c, HWND parent) : TNativeOf(c, L"STATIC", SS_ICON, parent) {
        static const LPCWSTR names[] = {IDI_EXCLAMATION, IDI_HAND, IDI_ASTERISK, IDI_QUESTION};
        int size = c.Need().Width;
        Icon = HICON(CopyImage(LoadIconW(nullptr, names[c.Type]), IMAGE_ICON, size, size, LR_COPYFROMRESOURCE));
        Send(STM_SETICON, WPARAM(Icon));
    }
    ~TNativeStatusIcon() override { DestroyIcon(Icon); }
    HICON Icon;
};

struct TNativeButton : TNativeOf<TButton> {
    TNativeButton(TButton& c, HWND parent) : TNativeOf(c, L"BUTTON", WS_TABSTOP | BS_PUSHBUTTON, parent) {}
    void Command(int code) override {
        if (code == BN_CLICKED) Control.Click();
    }
    void Show(TAspect aspect) override {
        TNativeOf::Show(aspect);
        if (aspect == TAspect::Focus) Send(BM_SETSTYLE, Control.Default() ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON, true);
    }
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        LRESULT result = TNativeOf::Message(message, w, l);
        if (message == WM_PAINT) DrawPictures();
        return result;
    }
    // Beside the centred text; the button is wide enough for one on each side.
    void DrawPictures() {
        int size = Desktop->PictureSize(), width = Control.Bounds->Width, top = (Control.Bounds->Height - size) / 2;
        bool alone = Control.Text->empty(), hasArrow = Control.Opens(), hasPicture = Control.Picture != TPicture::None;
        int middle = (width - size) / 2;
        HDC dc = GetDC(Handle);
        DrawPicture(dc, {alone && !hasArrow ? middle : Gap(), top}, Control.Picture, Control.Usable());
        int arrow = alone && !hasPicture ? middle : width - size - Gap() / 2;
        if (hasArrow) DrawPicture(dc, {arrow, top}, TPicture::Drop, Control.Usable());
        ReleaseDC(Handle, dc);
    }
};

struct TNativeCheckBox : TNativeOf<TCheckBox> {
    static DWORD Style(TCheckBox& c) { return dynamic_cast<TRadioButton*>(&c) ? BS_RADIOBUTTON : BS_3STATE; }
    TNativeCheckBox(TCheckBox& c, HWND parent) : TNativeOf(c, L"BUTTON", WS_TABSTOP | Style(c), parent) {}
    void Command(int code) override {
        if (code == BN_CLICKED) Control.Click();
    }
    void Show(TAspect aspect) override {
        TNativeOf::Show(aspect);
        if (aspect == TAspect::Checked) Send(BM_SETCHECK, State());
    }
    WPARAM State() const {
        if (Control.Grayed) return BST_INDETERMINATE;
        return Control.Checked ? BST_CHECKED : BST_UNCHECKED;
    }
};

struct TNativePages : TNativeOf<TPageControl> {
    TNativePages(TPageControl& c, HWND parent)
        : TNativeOf(c, WC_TABCONTROLW, WS_TABSTOP | WS_CLIPCHILDREN | StyleOf(c), parent, WS_EX_CONTROLPARENT) {
        if (StyleOf(c) & TCS_VERTICAL) SetWindowTheme(Handle, L"", L"");   // themes know no tabs at the sides
    }
    static DWORD StyleOf(const TPageControl& c) {
        static constexpr DWORD styles[] = {0, TCS_BOTTOM, TCS_VERTICAL | TCS_MULTILINE,
                                           TCS_VERTICAL | TCS_MULTILINE | TCS_RIGHT};
        return styles[int(c.TabSide())];
    }
    ~TNativePages() { Forget(); }
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        switch (message) {
        case WM_SIZE: {
            Forget();
            LRESULT result = TNativeOf::Message(message, w, l);
            CountRows();
            return result;
        }
        case WM_THEMECHANGED:
        case WM_SYSCOLORCHANGE: Forget(); break;
        case WM_LBUTTONDBLCLK:
            if (PageAt(l) >= 0) Control.Happened(Control.OnTabDoubleClick);
            return 0;
        case WM_LBUTTONDOWN: {
            LRESULT result = TNativeOf::Message(message, w, l);   // selects it
            Dragged = Control.CanDrag ? PageAt(l) : -1;
            if (Dragged >= 0) SetCapture(Handle);
            return result;
        }
        case WM_MOUSEMOVE:
            if (GetCapture() != Handle || Dragged < 0) break;
            SetCursor(CursorOf(PageAt(l) < 0 ? TMouseCursor::NoDrop : TMouseCursor::Drop));
            return 0;
        case WM_LBUTTONUP: {
            int from = std::exchange(Dragged, -1), to = PageAt(l);
            if (GetCapture() == Handle) ReleaseCapture();
            if (from >= 0 && to >= 0 && from != to) Control.Drop(from, to);
            break;
        }
        }
        return TNativeOf::Message(message, w, l);
    }
    LRESULT Notify(NMHDR& n) override {
        if (n.code == UINT(TCN_SELCHANGE)) {
            Control.Select(PageOf(int(Send(TCM_GETCURSEL))));
        }
        return 0;
    }
    int PageOf(int tab) const {
        auto& pages = Control.Pages;
        return int(std::find(pages.begin(), pages.end(), Control.Tabs()[size_t(tab)]) - pages.begin());
    }
    int PageAt(LPARAM mouse) const {
        TCHITTESTINFO hit{.pt = {GET_X_LPARAM(mouse), GET_Y_LPARAM(mouse)}};
        int tab = int(Send(TCM_HITTEST, 0, &hit));
        return tab < 0 ? -1 : PageOf(tab);
    }
    void Show(TAspect aspect) override {
        TNativeOf::Show(aspect);
        if (aspect == TAspect::Focus && Control.IsFocused()) SetFocus(Handle);   // also from a control on its page
        if (aspect != TAspect::Items && aspect != TAspect::Selected) return;
        auto tabs = Control.Tabs();
        if (aspect == TAspect::Items) {
            Send(TCM_DELETEALLITEMS);
            for (auto* page : tabs) {
                TCITEMW item{.mask = TCIF_TEXT, .pszText = const_cast<wchar_t*>(page->Text->c_str())};
                Send(TCM_INSERTITEMW, WPARAM(Send(TCM_GETITEMCOUNT)), &item);
            }
        }
        Send(TCM_SETCURSEL, WPARAM(std::find(tabs.begin(), tabs.end(), Control.Page()) - tabs.begin()));
        CountRows();
    }
    void CountRows() {
        int rows = std::max(1, int(Send(TCM_GETROWCOUNT)));
        if (rows == Control.TabRows) return;
        Control.TabRows = rows;
        Control.Form().Rearrange();
    }

protected:
    // The theme draws the pages' background, and takes its time: it is kept.
    bool PaintBack(HDC dc, HWND behind) override {
        HWND page = Control.HasTabs && Control.Page() ? HandleOf(*Control.Page()) : nullptr;
        if (!page) return false;
        RECT r;
        GetClientRect(page, &r);
        if (!Back) {
            Back = CreateCompatibleDC(dc);
            SelectObject(Back, CreateCompatibleBitmap(dc, r.right, r.bottom));
            FillRect(Back, &r, GetSysColorBrush(COLOR_BTNFACE));
            DrawThemeParentBackground(page, Back, nullptr);
        }
        POINT from{};
        MapWindowPoints(behind, page, &from, 1);
        return BitBlt(dc, 0, 0, r.right, r.bottom, Back, from.x, from.y, SRCCOPY);
    }

private:
    void Forget() {
        if (!Back) return;
        HGDIOBJ bitmap = GetCurrentObject(Back, OBJ_BITMAP);
        DeleteDC(std::exchange(Back, nullptr));
        DeleteObject(bitmap);
    }
    HDC Back = nullptr;
    int Dragged = -1;   // page
};

template <class... N> std::unique_ptr<TWindow> MakeOneOf(TControl& control, HWND parent) {
    std::unique_ptr<TWindow> made;
    auto make = [&]<class Native>(std::type_identity<Native>) {
        auto* kind = dynamic_cast<typename Native::TKind*>(&control);
        if (kind) made = std::make_unique<Native>(*kind, parent);
        return kind;
    };
    (make(std::type_identity<N>()) || ...);
    return made;
}
}

std::unique_ptr<TWindow> MakeWindow(TControl& control, HWND parent) {
    if (auto* painted = dynamic_cast<TPaintedControl*>(&control)) return MakePainted(*painted, parent);
    if (auto* text = dynamic_cast<TTextControl*>(&control)) return MakeText(*text, parent);
    return MakeOneOf<TNativeHintPanel, TNativePanel, TNativeGroup, TNativeLabel, TNativeStatusIcon, TNativeButton,
                     TNativeCheckBox, TNativePages>(control, parent);
}

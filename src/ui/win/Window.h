#pragma once
#include "ui/Forms.h"
#include <windows.h>
#include <commctrl.h>

void UseWindows();                           // from now on forms are real windows
HWND ShowInside(TForm& form, HWND parent);   // a borderless child of any window, in any message loop
HWND HandleOf(const TControl& control);      // null: it has no window now
HWND& MainWindow();   // the host's, which owns our dialogs and tool windows; null: the active one
std::wstring TextOf(HWND window);

// The window of a control: shows its state and turns messages into calls on it.
class TNative : public TWindow {
public:
    TNative(TControl& control, const wchar_t* windowClass, DWORD style, DWORD exStyle, HWND parent);
    ~TNative();
    void Update(TAspect) final;
    TSeen See() const override;
    static TNative* Of(HWND);   // null for windows that are not ours

    TControl& Control;
    HWND Handle;

protected:
    void FocusMoved(bool here, HWND other);
    virtual void Show(TAspect);
    virtual LRESULT Message(UINT, WPARAM, LPARAM);
    virtual bool PaintBack(HDC, HWND /*behind*/) { return false; }   // false: what this one stands on is seen
    virtual void Command(int) {}                                     // what WM_COMMAND and WM_NOTIFY told the parent
    virtual LRESULT Notify(NMHDR&) { return 0; }
    bool Updating = false;   // the notification answers our own change

private:
    friend void PaintBehind(HWND, HDC);
    static LRESULT CALLBACK Proc(HWND, UINT, WPARAM, LPARAM);
    LRESULT ColorText(HWND child, HDC) const;
    HWND Forget();   // the window is gone
    WNDPROC Old;
    TRect Shown;   // moving a window costs time, even to where it is
};

template <class T> class TNativeOf : public TNative {
public:
    using TKind = T;
    TNativeOf(T& control, const wchar_t* windowClass, DWORD style, HWND parent, DWORD exStyle = 0)
        : TNative(control, windowClass, WS_CHILD | style, exStyle, parent), Control(control) {}

protected:
    LRESULT Send(UINT message, WPARAM w = 0, LPARAM l = 0) const { return SendMessageW(Handle, message, w, l); }
    template <class S> LRESULT Send(UINT message, WPARAM w, const S* s) const { return Send(message, w, LPARAM(s)); }
    T& Control;
};

void UseSystemDialogs();
HINSTANCE ThisModule();   // the program or DLL that holds this code
inline const wchar_t FormClass[] = L"ui.form";
void Realise(TControl&, HWND parent);   // makes the windows of the control and of all in it
std::unique_ptr<TWindow> MakeWindow(TControl& control, HWND parent);
std::unique_ptr<TWindow> MakePainted(TPaintedControl& control, HWND parent);
std::unique_ptr<TWindow> MakeText(TTextControl& control, HWND parent);
void RealiseForm(TForm&, DWORD style, DWORD exStyle, HWND parent);

// The mouse rests on a place that has a hint: shows it after a moment. An empty one hides it.
void OfferHint(TControl& over, const THint&);
void DismissHint();   // until the mouse goes to another place

// The answer to WM_GETOBJECT for a control's own area; 0: that of Windows will do.
LRESULT TellAccessible(const TNative&, WPARAM);

bool InMenu();   // the user is in a menu, which gets all input
TAction* PopupMenu(HWND over, TPoint at, const TMenu& menu);
HCURSOR CursorOf(TMouseCursor);
HICON ProductIcon();
void RepaintAll();   // our windows

// What closes an open drop-down form: any input that is neither for it nor for its companion, the control above it.
void WatchDropDown(HWND popup, HWND companion);
void NoticeInput(const MSG&);
const UINT InputElsewhere = WM_APP + 1;   // is posted to the form then
bool StaysOpen(WPARAM shows);             // answers that message
// Asks a painted window for the middle of what reads like this global atom, a toolbar's button or a row. 0: nothing does.
const UINT PlaceOfText = WM_APP + 2;
COLORREF Rgb(TColor);
void PaintBehind(HWND, HDC);             // what the window stands on
void PaintBorder(HWND, WPARAM region);   // a thin line instead of the black one, for WM_NCPAINT
enum class TLook { Normal, Disabled, Grey };
void DrawPicture(HDC, TPoint, TPicture, TLook);
inline void DrawPicture(HDC dc, TPoint at, TPicture picture, bool enabled) {
    DrawPicture(dc, at, picture, enabled ? TLook::Normal : TLook::Disabled);
}
HFONT FontOf(const TFont& font);
TSize MeasureText(const std::wstring& text, HFONT font, int wrapAt = 0);
TPoint MouseIn(HWND);

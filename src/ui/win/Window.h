#pragma once
#include "ui/Forms.h"
#include <windows.h>
#include <commctrl.h>

void UseWindows();                           // from now on forms are real windows
HWND ShowInside(TForm& form, HWND parent);   // a borderless child of any window, in any message loop
HWND HandleOf(const TControl& control);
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
    virtual void Show(TAspect);
    virtual LRESULT Message(UINT, WPARAM, LPARAM);
    virtual void Command(int) {}   // what WM_COMMAND and WM_NOTIFY told the parent
    virtual LRESULT Notify(NMHDR&) { return 0; }
    bool Updating = false;   // the notification answers our own change

private:
    static LRESULT CALLBACK Proc(HWND, UINT, WPARAM, LPARAM);
    WNDPROC Old;
};

HINSTANCE ThisModule();   // the program or DLL that holds this code
inline const wchar_t FormClass[] = L"ui.form";
std::unique_ptr<TWindow> MakeWindow(TControl& control, HWND parent);
std::unique_ptr<TWindow> MakePainted(TPaintedControl& control, HWND parent);
TAction* PopupMenu(HWND over, TPoint at, const TMenu& menu);
COLORREF Rgb(TColor);
void DrawPicture(HDC, TPoint, TPicture, bool enabled);
HFONT FontOf(const TFont& font);
TSize MeasureText(const std::wstring& text, HFONT font);

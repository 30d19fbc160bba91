// One small class per kind of control: its window class, what it shows, what its notifications mean.
#include "ui/win/Window.h"
#include <uxtheme.h>

namespace {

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

// Has the background of what it stands on.
template <class T> struct TContainer : TNativeOf<T> {
    TContainer(T& c, const wchar_t* windowClass, DWORD style, HWND parent)
        : TNativeOf<T>(c, windowClass, style | WS_CLIPCHILDREN, parent, WS_EX_CONTROLPARENT) {}
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message == WM_ERASEBKGND) return DrawThemeParentBackground(this->Handle, HDC(w), nullptr), true;
        return TNativeOf<T>::Message(message, w, l);
    }
};

struct TNativePanel : TContainer<TPanel> {
    TNativePanel(TPanel& c, HWND parent) : TContainer(c, FormClass, 0, parent) {}
};

struct TNativeGroup : TContainer<TGroupBox> {
    TNativeGroup(TGroupBox& c, HWND parent) : TContainer(c, L"BUTTON", BS_GROUPBOX, parent) {}
};

struct TNativeLabel : TNativeOf<TLabel> {
    TNativeLabel(TLabel& c, HWND parent) : TNativeOf(c, L"STATIC", 0, parent) {}
};

struct TNativeEdit : TNativeOf<TEdit> {
    TNativeEdit(TEdit& c, HWND parent) : TNativeOf(c, L"EDIT", WS_TABSTOP | ES_AUTOHSCROLL, parent, WS_EX_CLIENTEDGE) {
        Send(EM_SETCUEBANNER, true, c.Cue.c_str());
    }
    void Command(int code) override {
        if (code == EN_CHANGE) Control.Type(TextOf(Handle));
    }
    void Show(TAspect aspect) override {
        if (aspect == TAspect::Focus && GetFocus() != Handle) Send(EM_SETSEL, 0, -1);
        TNativeOf::Show(aspect);
    }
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
};

struct TNativeCheckBox : TNativeOf<TCheckBox> {
    TNativeCheckBox(TCheckBox& c, HWND parent)
        : TNativeOf(c, L"BUTTON", WS_TABSTOP | (dynamic_cast<TRadioButton*>(&c) ? BS_RADIOBUTTON : BS_CHECKBOX), parent) {}
    void Command(int code) override {
        if (code == BN_CLICKED) Control.Click();
    }
    void Show(TAspect aspect) override {
        TNativeOf::Show(aspect);
        if (aspect == TAspect::Checked) Send(BM_SETCHECK, Control.Checked);
    }
};

struct TNativeComboBox : TNativeOf<TComboBox> {
    TNativeComboBox(TComboBox& c, HWND parent) : TNativeOf(c, L"COMBOBOX", WS_TABSTOP | WS_VSCROLL | CBS_DROPDOWNLIST, parent) {}
    void Command(int code) override {
        if (code == CBN_SELCHANGE) Control.Select(int(Send(CB_GETCURSEL)));
    }
    void Show(TAspect aspect) override {
        if (aspect == TAspect::Items) {
            Send(CB_RESETCONTENT);
            for (auto& item : *Control.Items) Send(CB_ADDSTRING, 0, item.c_str());
        }
        if (aspect == TAspect::Items || aspect == TAspect::Selected) Send(CB_SETCURSEL, Control.ItemIndex);
        if (aspect == TAspect::Bounds) Send(CB_SETITEMHEIGHT, -1, Control.Bounds->Height - 6);   // the rest is border
        if (aspect != TAspect::Text) TNativeOf::Show(aspect);
    }
};

struct TNativePages : TNativeOf<TPageControl> {
    TNativePages(TPageControl& c, HWND parent)
        : TNativeOf(c, WC_TABCONTROLW, WS_TABSTOP | WS_CLIPCHILDREN, parent, WS_EX_CONTROLPARENT) {
        for (auto* page : c.Pages) {
            TCITEMW item{.mask = TCIF_TEXT, .pszText = const_cast<wchar_t*>(page->Text->c_str())};
            Send(TCM_INSERTITEMW, Send(TCM_GETITEMCOUNT), &item);
        }
    }
    LRESULT Notify(NMHDR& n) override {
        if (n.code == UINT(TCN_SELCHANGE)) Control.Select(int(Send(TCM_GETCURSEL)));
        return 0;
    }
    void Show(TAspect aspect) override {
        TNativeOf::Show(aspect);
        if (aspect == TAspect::Selected) Send(TCM_SETCURSEL, Control.PageIndex);
    }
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
    return MakeOneOf<TNativePanel, TNativeGroup, TNativeLabel, TNativeEdit, TNativeButton, TNativeCheckBox, TNativeComboBox,
                     TNativePages>(control, parent);
}

#pragma once
#include "rtl/system/Event.h"
#include "rtl/system/Geometry.h"
#include "rtl/system/Services.h"
#include "ui/Keys.h"
#include <memory>
#include <optional>
#include <vector>

class TAction;
class TControl;
class TForm;
struct TItem;
using TMenu = std::vector<TItem>;

struct TFont {
    std::wstring Face;   // empty: the desktop's dialog font
    int Points = 0;
    bool Bold = false, Underline = false;
    bool operator==(const TFont&) const = default;
};

using TColor = int;   // 0xRRGGBB
// The colours that the user has chosen for the desktop.
enum class TShade { Window, Text, Face, Line, Grey, Highlight, HighlightText, Link, Info };

enum class TAspect {
    Text,
    Font,
    Color,
    Bounds,
    Enabled,
    Visible,
    ReadOnly,
    Items,
    Expanded,
    Checked,
    Selected,
    Selection,
    Scrolled,
    Children,
    Focus,
    Closed
};

// What a real window shows at this moment.
struct TSeen {
    std::wstring Text;
    TRect Bounds;
    bool Enabled, Visible, Checked;
    TSize TextSize;   // in the window's own font
};

// The real window of a control.
class TWindow {
public:
    virtual ~TWindow() = default;
    virtual void Update(TAspect) = 0;   // the control has changed: show it
    virtual TSeen See() const = 0;
    virtual bool CanUndo() const { return false; }   // what was typed into it
    virtual void Undo() {}
};

// Where forms are shown. This one has no windows; ui/win puts a real one in its place.
class TDesktop {
public:
    virtual ~TDesktop() = default;
    virtual TSize Measure(const std::wstring& text, const TFont&) const;
    virtual int WrappedHeight(const std::wstring& text, const TFont&, int width) const;
    virtual bool HasFont(const std::wstring& /*face*/) const { return true; }
    virtual void Run(TForm& form);   // returns when the form has a ModalResult
    virtual void Show(TForm&, const TControl* /*over*/) {}
    virtual void Hide(TForm&) {}
    virtual TPoint Below(const TControl&) const { return {}; }   // the place on the screen
    virtual TPoint Mouse() const { return {}; }                  // the same of the mouse
    virtual TSize FrameOf(const TForm&) const { return {}; }     // title and borders, both sides together
    virtual std::vector<TRect> WorkAreas() const { return {{0, 0, 1280, 1024}}; }   // of all screens
    virtual TColor Color(TShade) const;
    virtual bool HighContrast() const { return false; }   // the user can't see what differs little
    virtual void Repaint() {}                             // all that is shown: its style has changed
    virtual void ShowBusy(bool) {}                        // see TBusy
    int PictureSize() const;                              // 16, 20, 24 or 32
    int Scaled(int pixels) const { return (pixels * Dpi + 48) / 96; }
    virtual TAction* Popup(TControl& /*over*/, TPoint, const TMenu& menu) {
        return ChooseIn(menu);
    }   // what the user has chosen, or null
    // The same for a menu that belongs to none of our controls. No place: at the mouse.
    virtual TAction* PopupOnScreen(std::optional<TPoint>, const TMenu& menu) { return ChooseIn(menu); }

    virtual wchar_t CharOf(TKey) const;              // what a key that is no letter or digit types; 0: nothing
    virtual TKey Held() const { return HeldKeys; }   // of kShift, kCtrl and kAlt
    TKey HeldKeys = 0;                               // by a test's user

    int Dpi = 96;                // how small the screen's dots are
    TEvent<TForm&> User;         // a test's user: works on every modal form, and has to close it
    TAction* Chosen = nullptr;   // and what that user will choose in the next menu

private:
    TAction* ChooseIn(const TMenu&);
};
extern TDesktop* Desktop;

// While it lives the mouse is an hourglass.
class TBusy {
public:
    TBusy() { Desktop->ShowBusy(true); }
    ~TBusy() { Desktop->ShowBusy(false); }
    TBusy(const TBusy&) = delete;
};

#pragma once
#include "ui/Controls.h"

TColor Mix(TColor, TColor, int percent);   // so much of the first one
inline TColor Color(TShade shade) { return Desktop->Color(shade); }
inline TColor HotColor(int percent) { return Mix(Color(TShade::Highlight), Color(TShade::Window), percent); }

// What controls that draw themselves draw on.
class TCanvas {
public:
    virtual ~TCanvas() = default;
    virtual void Fill(TRect, TColor) = 0;
    virtual void Text(TRect, std::wstring_view, const TFont&, TColor) = 0;   // one line in the middle; "..." when cut off
    virtual void Picture(TPoint, TPicture, bool enabled = true) = 0;
    void Frame(TRect, TColor border, TColor inside);
    void PictureIn(TRect, TPicture, bool enabled = true);   // in its middle
};

// An entry of a toolbar or menu: an action, one that opens a menu, a control, or (empty) a line between groups.
struct TItem {
    TItem() = default;
    TItem(TAction& action, TMenu menu = {}) : Action(&action), Menu(std::move(menu)) {}
    TItem(TControl& control) : Control(&control) {}
    TAction* Action = nullptr;
    TControl* Control = nullptr;
    TMenu Menu;
};
inline const TItem Line;
bool Holds(const TMenu&, const TAction&);
std::wstring Plain(const std::wstring& text);   // without the mark of its mnemonic
std::wstring KeyText(TKey);                     // "Ctrl+F2"

struct THint {
    std::wstring Title, Text;
    TRect Place;           // the mouse can move in here without changing the hint
    bool Covers = false;   // stands exactly there, as the rest of a text that was cut off
};
THint HintOf(const TAction&, TRect place);

enum class TCursor { Arrow, SizeAcross, SizeDown, Drop, NoDrop };

// A control that draws itself. Its window passes on what the mouse does, and everything is decided here.
class TPaintedControl : public TControl {
public:
    explicit TPaintedControl(TControl& owner) : TControl(&owner, {}) {}
    virtual void Paint(TCanvas&) const = 0;
    virtual void Press(TPoint, TKey /*held*/) {}
    virtual void Move(TPoint, bool /*pressed*/) {}   // comes again and again while the button is pressed
    virtual void Release(TPoint) {}
    virtual void DoubleClick(TPoint p) { Press(p, 0); }
    virtual void Leave() {}   // the mouse has left, or was taken away
    virtual void Char(wchar_t) {}
    virtual THint HintAt(TPoint) const { return {}; }
    virtual TCursor CursorAt(TPoint) const { return TCursor::Arrow; }
    virtual TPoint MenuPoint() const { return {}; }   // where the menu opens that was called by a key

    struct TScroll {
        int Position = 0, Page = 0, Count = 0;
        bool operator==(const TScroll&) const = default;
    };
    virtual TScroll Scroll() const { return {}; }
    virtual void ScrollTo(int) {}

    void Changed(TAspect) override;
    void PopupMenu(TPoint at) { Popup(at, Menu); }
    void Popup(TPoint at, const TMenu&);   // and execute what was chosen

    TMenu Menu;   // of the right mouse button
    TSize Area;   // what can be drawn on: without border and scroll bar
};

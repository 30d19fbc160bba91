#pragma once
#include "ui/Actions.h"

TColor Mix(TColor, TColor, int percent);         // so much of the first one
int Contrast(TColor, TColor);                    // of their brightness, from 0 to 255
TColor ReadableOn(TColor back);                  // black or white
TColor ReadableOn(TColor back, TColor wanted);   // that one, if it can be read there
inline TColor Color(TShade shade) { return Desktop->Color(shade); }
inline TColor HotColor(int percent) { return Mix(Color(TShade::Highlight), Color(TShade::Window), percent); }

enum class TCheck : uint8_t { None, Off, On, Grey };

// What controls that draw themselves draw on.
class TCanvas {
public:
    virtual ~TCanvas() = default;
    virtual void Fill(TRect, TColor) = 0;
    // One line in the middle; "..." when cut off
    virtual void Text(TRect, std::wstring_view, const TFont&, TColor) = 0;
    // Each letter exactly where it is measured: for a part of a line, or with a line below it. Some systems draw smooth
    // letters closer to each other than they say.
    virtual void TextAsMeasured(TRect r, std::wstring_view text, const TFont& font, TColor color) {
        Text(r, text, font, color);
    }
    virtual void Picture(TPoint, TPicture, bool enabled = true) = 0;
    virtual void GreyPicture(TPoint at, TPicture picture) { Picture(at, picture, false); }   // without its colours
    virtual void Behind(TRect) = 0;                                             // what the control stands on
    virtual void Wrapped(TRect, std::wstring_view, const TFont&, TColor) = 0;   // centred, in as many lines as it needs
    void Caption(TRect, const std::wstring&, const TFont&, TColor);             // a text with its mnemonic underlined
    void CheckBox(TRect, TCheck, bool enabled = true);
    void Outline(TRect, TColor);
    void Frame(TRect, TColor border, TColor inside);
    void PictureIn(TRect, TPicture, bool enabled = true);   // in its middle
    void GreyPictureIn(TRect, TPicture);
    void Gradient(TRect, TColor from, TColor to, bool across = false);   // from top to bottom, or from left to right
    void Arrow(TRect, bool up, TColor);                                  // a small triangle in its middle
};

enum class TMouseCursor {
    Arrow,
    SizeAcross,
    SizeDown,
    Drop,
    NoDrop,
    Hand,
    Move,
    DropCopy,
    AddInterface,
    AddInterfaceWizard,
    Busy
};

// What has no window of its own, for those who listen to the screen: a row, a node of a tree, a button.
struct TPart {
    enum TRole : uint8_t { Row, Node, Button };
    std::wstring Name;
    TRect Place;   // empty: it can't be seen now
    bool Enabled = true, Selected = false, Checked = false;
    std::optional<bool> Expanded = {};   // nothing: there is nothing in it
};

// A control that draws itself. Its window passes on what the mouse does, and everything is decided here.
class TPaintedControl : public TControl {
public:
    explicit TPaintedControl(TControl& owner) : TControl(&owner, {}) {}
    virtual void Paint(TCanvas&) const = 0;
    virtual void Press(TPoint, TKey /*held*/) {}
    virtual void PressRight(TPoint) {}               // the right button, before the menu opens
    virtual void Move(TPoint, bool /*pressed*/) {}   // comes again and again while the button is pressed
    virtual void Release(TPoint) {}
    virtual void DoubleClick(TPoint p) { Press(p, 0); }
    virtual bool ClickFocuses() const { return TabStop(); }
    virtual void Leave() {}   // the mouse has left, or was taken away
    virtual TMouseCursor CursorAt(TPoint) const { return TMouseCursor::Arrow; }

    struct TScroll {
        int Position = 0, Page = 0, Count = 0;
        bool operator==(const TScroll&) const = default;
    };
    virtual TScroll Scroll() const { return {}; }
    virtual void ScrollTo(int) {}
    virtual TScroll ScrollAcross() const { return {}; }
    virtual void ScrollAcrossTo(int) {}
    virtual bool HasBorder() const { return false; }
    virtual std::wstring Reading() const { return Text; }   // what it shows, as the text of its window

    std::wstring SpokenName;                                              // where no label says what this is
    virtual std::optional<TPart::TRole> PartRole() const { return {}; }   // nothing: it has no parts
    virtual int PartCount() const { return 0; }
    virtual TPart PartAt(int) const { return {}; }
    virtual int PartUnder(TPoint) const { return -1; }
    virtual int PartWithKeys() const { return -1; }   // none while the keys go elsewhere
    virtual std::vector<int> SelectedParts() const { return {}; }
    virtual void SelectPart(int) {}   // as the user does

    void Changed(TAspect) override;
    TSize Area;   // what can be drawn on: without border and scroll bar

private:
    TSize Whole;   // with them
};

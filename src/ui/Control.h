#pragma once
#include "ui/Layout.h"
#include <map>
#include <utility>

class TLabel;

// A piece of a control's state. Assigning it changes the window too, if there is one, and fires no event.
template <class T, TAspect Aspect> class TProperty {
public:
    explicit TProperty(TControl& owner, T value = {}) : Owner(owner), Value(std::move(value)) {}
    TProperty(const TProperty&) = delete;
    TProperty& operator=(const TProperty& other) { return *this = other.Value; }
    TProperty& operator=(T value);
    template <class F> void Edit(F change) {
        change(Value);
        Changed();
    }

    operator const T&() const { return Value; }
    operator std::wstring_view() const requires std::is_same_v<T, std::wstring> { return Value; }
    const T& operator*() const { return Value; }
    auto operator->() const {
        if constexpr (std::is_pointer_v<T>)
            return Value;
        else
            return &Value;
    }
    friend bool operator==(const TProperty& a, const T& b) { return a.Value == b; }
    template <class U> friend auto operator+(const TProperty& a, const U& b) { return a.Value + b; }
    template <class U> friend auto operator+(const U& a, const TProperty& b) { return a + b.Value; }

private:
    void Changed();
    TControl& Owner;
    T Value;
};

class TComponent {
public:
    explicit TComponent(TComponent* owner);
    virtual ~TComponent();
    TComponent(const TComponent&) = delete;

    // What the user has arranged here, as text for the settings. Empty: nothing worth keeping.
    virtual std::wstring State() const { return {}; }
    virtual void SetState(const std::wstring&) {}

    std::wstring Name;   // only for what is stored
    TComponent* Owner;
    std::vector<TComponent*> Components;
};

// The states of all named components in this one, by their names: "Explorer.Members".
using TStates = std::map<std::wstring, std::wstring>;
TStates SaveStates(const TComponent&);
void LoadStates(TComponent&, const TStates&);

struct THint {
    std::wstring Title, Text;
    TRect Place;           // the mouse can move in here without changing the hint
    bool AtOnce = false;   // it is shown almost at once
    bool Covers = false;   // stands exactly there, as the rest of a text that was cut off
    bool Beside = false;   // stands to the right of it, as that of an entry of a menu
    TFont Font;            // of that text
};
THint ParsedHint(std::wstring_view hint, TRect place = {});   // "@title|body" or just the body

// A control holds its whole state. Its window, when there is one, only shows it.
class TControl : public TComponent {
public:
    TControl(TControl* owner, std::wstring text, std::wstring label = {});
    ~TControl();

    TProperty<std::wstring, TAspect::Text> Text;
    TProperty<TFont, TAspect::Font> Font{*this};
    TProperty<TRect, TAspect::Bounds> Bounds{*this};
    TProperty<bool, TAspect::Enabled> Enabled{*this, true};
    TProperty<bool, TAspect::Visible> Visible{*this, true};   // a hidden control leaves its room to the others
    TAction* Action = nullptr;                                // gives text and state, and is executed by a click
    std::unique_ptr<TLabel> Label;                            // stands before the control
    TBox Layout;
    std::wstring Hint;   // "@title|body" or just the body
    TMenu Menu;          // of the right mouse button and the menu key

    TEvent<> OnClick, OnChange, OnEnter, OnExit;
    TEvent<> OnMenu;   // may fill the menu only now

    // What the user does
    virtual void Click();
    virtual void Enter();                      // the focus arrives
    virtual void Return() {}                   // it comes back, after it was in another window
    virtual void Left() {}                     // it is wanted elsewhere in the form or the host, or a command begins
    virtual bool Key(TKey) { return false; }   // true: used up
    virtual bool Char(wchar_t) { return false; }       // a typed character; true: used up
    virtual bool Keeps(TKey) const { return false; }   // its window needs this key, shortcuts have to wait
    void PopupMenu(TPoint at);                         // of the control
    void Popup(TPoint at, const TMenu&);               // and execute what was chosen

    void SetFocus();
    [[noreturn]] void Refuse(const std::wstring& why);   // an input error: the focus goes there

    TControl* Parent() const { return static_cast<TControl*>(Owner); }
    TForm& Form() const;
    bool IsEnabled() const;   // as all around it: what stands in a disabled group looks and is disabled
    bool Usable() const;      // enabled, and visible as all around it
    bool IsFocused() const;
    virtual bool TabStop() const { return false; }
    virtual void Fit(int width) { Body().Fit(width - (Bounds->Width - Inside().Width)); }   // it will be so wide
    virtual TNeed Need() const;
    virtual TBox Body() const { return Layout; }
    virtual TRect Inside() const { return {0, 0, Bounds->Width, Bounds->Height}; }
    virtual wchar_t Mnemonic() const { return 0; }
    virtual THint HintAt(TPoint) const;
    virtual TPoint MenuPoint() const { return {0, Bounds->Height}; }   // where the menu opens that was called by a key
    virtual std::vector<TControl*> Children() const;                   // in tab order
    std::vector<TControl*> All();                                      // this one and all inside, in tab order
    virtual void Update();   // the rules: run before showing and after whatever the user did
    virtual void Changed(TAspect);
    virtual void Place(TRect);              // also arranges what is in it, which may have another size than before
    void Happened(const TEvent<>& event);   // the rules, then the event, then the rules again

    std::unique_ptr<TWindow> Window;
    void ReleaseWindows();   // of all that is in it, too

protected:
    TNeed Around(TNeed inner) const;   // with the border that Inside() leaves
    TSize TextSize() const { return Desktop->Measure(Text, Font); }
};

template <class T, TAspect A> void TProperty<T, A>::Changed() { Owner.Changed(A); }
template <class T, TAspect A> TProperty<T, A>& TProperty<T, A>::operator=(T value) {
    if (value == Value) return *this;
    Value = std::move(value);
    Changed();
    return *this;
}

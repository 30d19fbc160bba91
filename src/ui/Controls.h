#pragma once
#include "ui/Layout.h"
#include "ui/Pictures.h"
#include <map>
#include <utility>

class TLabel;
class TAction;

// Keys are Windows' virtual key codes, on every platform, plus what is held down.
using TKey = int;
enum : TKey {
    kTab = 9,
    kEnter = 13,
    kEscape = 27,
    kSpace = 32,
    kPageUp,
    kPageDown,
    kEnd,
    kHome,
    kLeft,
    kUp,
    kRight,
    kDown,
    kDelete = 46,
    kF2 = 113,
    kF5 = 116,
    kShift = 0x1000,
    kCtrl = 0x2000,
    kAlt = 0x4000
};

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
    const T& operator*() const { return Value; }
    const T* operator->() const { return &Value; }
    friend bool operator==(const TProperty& a, const T& b) { return a.Value == b; }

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

    // What the user has arranged here, as text for the settings.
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

// A control holds its whole state. Its window, when there is one, only shows it.
class TControl : public TComponent {
public:
    TControl(TControl* owner, std::wstring text, std::wstring label = {});
    ~TControl();

    TProperty<std::wstring, TAspect::Text> Text;
    TProperty<TFont, TAspect::Font> Font{*this};
    TProperty<TRect, TAspect::Bounds> Bounds{*this};
    TProperty<bool, TAspect::Enabled> Enabled{*this, true};
    TProperty<bool, TAspect::Visible> Visible{*this, true};
    TAction* Action = nullptr;       // gives text and state, and is executed by a click
    std::unique_ptr<TLabel> Label;   // stands before the control
    TBox Layout;

    TEvent<> OnClick, OnChange, OnEnter, OnExit;

    // What the user does
    virtual void Click();
    virtual void Enter();                              // the focus arrives
    virtual bool Key(TKey) { return false; }           // true: used up
    virtual bool Keeps(TKey) const { return false; }   // its window needs this key, shortcuts have to wait

    void SetFocus();
    [[noreturn]] void Refuse(const std::wstring& why);   // an input error: the focus goes there

    TControl* Parent() const { return static_cast<TControl*>(Owner); }
    TForm& Form() const;
    bool Usable() const;   // visible and enabled, as all around it
    virtual bool TabStop() const { return false; }
    virtual TNeed Need() const;
    virtual TBox Body() const { return Layout; }
    virtual TRect Inside() const { return {0, 0, Bounds->Width, Bounds->Height}; }
    virtual wchar_t Mnemonic() const { return 0; }
    virtual std::vector<TControl*> Children() const;   // in tab order
    std::vector<TControl*> All();                      // this one and all inside, in tab order
    virtual void Update();                             // the rules: run before showing and after whatever the user did
    virtual void Changed(TAspect);
    void Happened(const TEvent<>& event);   // the rules, then the event, then the rules again

    std::unique_ptr<TWindow> Window;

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

// A command that buttons, toolbars, menus and a key can share.
class TAction : public TComponent {
public:
    TAction(TControl& owner, std::wstring text, TKey shortCut, TEvent<> execute, TPicture picture = {}, std::wstring hint = {})
        : TComponent(&owner), Text(std::move(text)), ShortCut(shortCut), OnExecute(std::move(execute)), Picture(picture),
          Hint(std::move(hint)) {}
    void Execute();   // if enabled
    std::wstring State() const override { return Checked ? L"1" : L"0"; }
    void SetState(const std::wstring& state) override { Checked = state == L"1"; }
    std::wstring Text;
    TKey ShortCut;
    bool Enabled = true, Checked = false;
    TEvent<> OnExecute;
    TPicture Picture;
    std::wstring Hint;   // "@title|body" or just the body
};

wchar_t MnemonicIn(const std::wstring& text);

class TPanel : public TControl {
public:
    explicit TPanel(TControl& owner) : TControl(&owner, {}) {}
protected:
    using TControl::TControl;
};

class TGroupBox : public TControl {
public:
    TGroupBox(TControl& owner, std::wstring text) : TControl(&owner, std::move(text)) {}
    TRect Inside() const override;
    TNeed Need() const override;
};

class TLabel : public TControl {
public:
    TLabel(TControl& owner, std::wstring text, TControl* target = nullptr) : TControl(&owner, std::move(text)), Target(target) {}
    void Click() override {
        if (Target) Target->SetFocus();
    }
    wchar_t Mnemonic() const override;
    TNeed Need() const override;
    TControl* const Target;
};

class TEdit : public TControl {
public:
    TEdit(TControl& owner, std::wstring label) : TControl(&owner, {}, std::move(label)) {}
    void Type(const std::wstring& text);   // the user has made the text read so
    int Chars = 30;
    std::wstring Cue;   // greyed text while it is empty
    bool TabStop() const override { return true; }
    bool Keeps(TKey) const override;
    TNeed Need() const override;
};

class TButton : public TControl {
public:
    TButton(TControl& owner, std::wstring text, int modalResult = 0)
        : TControl(&owner, std::move(text)), ModalResult(modalResult) {}
    void Click() override;
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    bool Default() const;   // Enter presses it now
    wchar_t Mnemonic() const override;
    TNeed Need() const override;
    const int ModalResult;
};

class TCheckBox : public TControl {
public:
    TCheckBox(TControl& owner, std::wstring text) : TControl(&owner, std::move(text)) {}
    TProperty<bool, TAspect::Checked> Checked{*this};
    void Click() override;
    wchar_t Mnemonic() const override;
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    TNeed Need() const override;
};

class TRadioButton;
class TRadioGroup : public TGroupBox {
public:
    TRadioGroup(TControl& owner, std::wstring text, const std::vector<std::wstring>& items, int index = 0);
    ~TRadioGroup();
    TProperty<int, TAspect::Selected> ItemIndex;
    void Select(int index);
    std::vector<std::unique_ptr<TRadioButton>> Buttons;
    void Changed(TAspect) override;
};

class TRadioButton : public TCheckBox {
public:
    TRadioButton(TRadioGroup& group, std::wstring text, int index)
        : TCheckBox(group, std::move(text)), Group(group), Index(index) {}
    void Click() override;
    bool Key(TKey) override;
    bool TabStop() const override { return Checked; }
private:
    TRadioGroup& Group;
    const int Index;
};

class TComboBox : public TControl {
public:
    TComboBox(TControl& owner, std::wstring label, std::vector<std::wstring> items, int index = 0);
    TProperty<std::vector<std::wstring>, TAspect::Items> Items;
    TProperty<int, TAspect::Selected> ItemIndex;
    void Select(int index);
    bool TabStop() const override { return true; }
    TNeed Need() const override;
    void Changed(TAspect) override;
};

class TPage : public TPanel {
public:
    TPage(class TPageControl& owner, std::wstring text);
};

class TPageControl : public TControl {
public:
    explicit TPageControl(TControl& owner) : TControl(&owner, {}) {}
    TProperty<int, TAspect::Selected> PageIndex{*this};
    void Select(int page);
    std::vector<TPage*> Pages;
    std::vector<TControl*> Children() const override;
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    TRect Inside() const override;
    TNeed Need() const override;
    void Changed(TAspect) override;
};

#pragma once
#include "ui/Control.h"
#include "ui/Pictures.h"

// A command that buttons, toolbars, menus and a key can share.
class TAction : public TComponent {
public:
    TAction(TControl& owner, std::wstring text, TKey shortCut, TEvent<> execute, TPicture picture = {},
            std::wstring hint = {})
        : TComponent(&owner), Text(std::move(text)), ShortCut(shortCut), OnExecute(std::move(execute)),
          Picture(picture), Hint(std::move(hint)) {}
    TAction(std::wstring text, TEvent<> execute)
        : TComponent(nullptr), Text(std::move(text)), OnExecute(std::move(execute)) {}
    void Execute();   // if enabled
    std::wstring State() const override { return Checked ? L"True" : L"False"; }
    void SetState(const std::wstring& state) override { Checked = state == L"True"; }

    std::wstring Text;
    TKey ShortCut = 0;
    bool Enabled = true, Checked = false, Visible = true;
    TEvent<> OnExecute;
    TPicture Picture = {};
    std::wstring Hint;       // "@title|body" or just the body
    bool IsFilter = false;   // its picture is grey while it isn't checked
    bool IsRadio = false;    // one of several that exclude each other: menus mark it with a dot
};

// An entry of a toolbar or menu: an action, one that opens a menu, a control, or (empty) a line between groups.
struct TItem {
    TItem() = default;
    TItem(TAction& action, TMenu menu = {}) : Action(&action), Menu(std::move(menu)) {}
    // The action names and hides it
    TItem(TControl& control, TAction* action = nullptr) : Action(action), Control(&control) {}
    TItem(std::wstring text, TEvent<> execute, TMenu menu = {})   // for menus that are made anew each time
        : Made(std::make_shared<TAction>(std::move(text), std::move(execute))), Action(Made.get()),
          Menu(std::move(menu)) {}
    std::shared_ptr<TAction> Made;
    TAction* Action = nullptr;
    TControl* Control = nullptr;
    TMenu Menu;
    TEvent<TMenu&> OnOpen;   // may fill the menu only now
    bool Hidden = false;     // until the user puts it on the toolbar
    std::wstring Name;       // on the toolbar, where one action has several items; empty: the action's
};
inline const TItem Line;

bool Holds(const TMenu&, const TAction&);
std::wstring Plain(const std::wstring& text);   // without the mark of its mnemonic
std::wstring Literal(std::wstring_view text);   // shown as it is, without a mnemonic
size_t MnemonicAt(std::wstring_view text);      // the marked letter; npos: there is none
wchar_t MnemonicIn(const std::wstring& text);
THint HintOf(const TAction&, TRect place);

#pragma once
#include "ui/controls/Groups.h"
#include <functional>

class TToolBar;

enum { mrNone, mrOk, mrCancel, mrAbort, mrRetry, mrIgnore, mrYes, mrNo, mrAll, mrNoToAll, mrYesToAll };

// A form with a name comes back to its place, and with what was arranged in its named controls.
class TForm : public TPanel {
public:
    explicit TForm(std::wstring title, TControl* owner = nullptr) : TPanel(owner, std::move(title)) {}
    ~TForm();

    int ShowModal();                        // returns how it was closed
    int ShowModalBelow(const TControl&);    // the same, below the button that opens it
    void Show();                            // as a tool window of the host's main window; returns at once
    void ShowBelow(const TControl& over);   // without a frame or the focus, until the user turns to something else
    void ShowAt(TPoint onScreen);           // in the same way
    void Hide();
    bool IsOpen() const { return Shown; }
    void Close(int result);    // asks Accept and OnCloseQuery, which may refuse or throw
    virtual void Accept() {}   // checks the input before OK closes the form
    bool Key(TKey) override;   // what dialogs do with Tab, Enter, Escape, mnemonics and shortcuts
    bool MoveFocus(int step);
    void FocusFirst();
    void KeepFocus();   // goes on when what had the focus was disabled or hidden: the keys would reach nobody
    void TakeName();    // that is open where the focus is: a command begins, and the focus stays there

    TEvent<bool&> OnCloseQuery;
    TEvent<> OnShow, OnClose;
    TEvent<const TLines& /*files*/, TPoint, bool& /*taken*/> OnDropFiles;
    TEvent<bool /*forward*/> OnTabOut;   // of an embedded form: Tab has passed its last or first control
    TEvent<bool /*inside*/> OnFocus;     // the focus has come into the form or left it
    bool HasFocus = true;                // and where it is now

    std::function<std::shared_ptr<void>()> Hold;   // keeps alive what owns the form while a message is handled

    int Opacity = 255;          // of a drop-down form; less: what is behind it shines through
    std::optional<TPoint> At;   // on the screen; nothing: in the middle of its owner

    int ModalResult = mrNone;
    bool Dying = false;   // a control of the open form was destroyed: its windows call nobody any more
    TControl* Focused = nullptr;
    TToolBar* KeyBar = nullptr;   // has the keys for a moment, as a menu has
    TControl* KeyControl() const;
    void EnterBar(TToolBar&);
    void LeaveBar();                // the keys are the focused control's again
    std::wstring SharedMnemonics;   // letters that several controls have on purpose
    enum class TStyle { Dialog, Tool, DropDown, Embedded };
    TStyle Style = TStyle::Dialog;
    bool Sizable() const { return Need().GrowsY; }

    // Controls were shown or hidden: the others move together, and the form gets as much smaller or larger.
    void Rearrange();
    void FitContents();   // as large as what it shows now
    void UpdateAll();
    class TPause {   // while it lives nothing is rearranged
    public:
        explicit TPause(TForm& form) : Form(form) { Form.Paused++; }
        ~TPause() {
            if (--Form.Paused == 0 && Form.Stale) Form.Rearrange();
        }

    private:
        TForm& Form;
    };

    TRect Inside() const override;
    std::wstring State() const override;
    void SetState(const std::wstring&) override;
    void Changed(TAspect) override;

private:
    void Prepare();
    int Run();
    void DropDown(TPoint onScreen, const TControl* over);
    void RestorePlace();
    void SavePlace();
    void Arrange(TSize);
    bool ShortCut(TKey);
    bool Cancels();
    bool TurnPage(int step);
    bool NextBar();
    void ShowFocus();
    bool Mnemonics(int letter);
    template <class F> bool PressButton(F fits);
    TNeed Needed;   // when it was arranged last
    int Paused = 0;
    bool Stale = false;
    bool Shown = false;   // as a tool or drop-down window
};

#pragma once
#include "ui/List.h"
#include "ui/Splitter.h"
#include "ui/ToolBar.h"
#include "ui/Tree.h"

enum { mrNone, mrOk, mrCancel, mrYes, mrNo };

class TForm : public TPanel {
public:
    explicit TForm(std::wstring title, TControl* owner = nullptr) : TPanel(owner, std::move(title)) {}

    int ShowModal();
    void Close(int result);    // asks Accept and OnCloseQuery, which may refuse or throw
    virtual void Accept() {}   // checks the input before OK closes the form
    bool Key(TKey) override;   // what dialogs do with Tab, Enter, Escape, mnemonics and shortcuts
    TRect Inside() const override;
    std::wstring State() const override;
    void SetState(const std::wstring&) override;

    TEvent<bool&> OnCloseQuery;
    int ModalResult = mrNone;
    TControl* Focused = nullptr;

private:
    bool MoveFocus(int step);
};

// A form with OK and Cancel below its layout.
class TDialog : public TForm {
public:
    using TForm::TForm;
    TButton Ok{*this, L"OK", mrOk}, Cancel{*this, L"Cancel", mrCancel};
    TBox Body() const override { return Column(Layout, Row(Space, Ok, Cancel)); }
};

// What is wrong with the way a form shows itself; empty for a good one.
std::vector<std::wstring> Faults(TForm& form);

#pragma once
#include "ui/Forms.h"

// The desktop's picture for a kind of message.
class TStatusIcon : public TControl {
public:
    TStatusIcon(TControl& owner, TMsgDlgType type) : TControl(&owner, {}), Type(type) {}
    TNeed Need() const override { return {Desktop->Scaled(32), Desktop->Scaled(32)}; }
    const TMsgDlgType Type;
};

class TMessageDialog : public TForm {
public:
    // The first result is the default one; empty texts stand for the usual ones.
    TMessageDialog(const std::wstring& message, TMsgDlgType, const std::vector<int>& results,
                   const std::wstring& checkCaption = {}, const std::wstring& caption = {});
    TStatusIcon Icon;
    TLabel Message;
    TLinkLabel Link{*this, {}};   // visible once it has a text
    TCheckBox Check;
    void SetLink(const std::wstring& address);

private:
    std::vector<std::unique_ptr<TButton>> Buttons;
};

// A question with a button for each of the results, and a check box: "Don't ask me again" if it has no text of its own.
// Returns the result, and in "checked" what the user made of the box.
int CondMessageDlg(const std::wstring& message, TMsgDlgType, const std::vector<int>& results, bool& checked,
                   const std::wstring& checkCaption = {}, const std::wstring& caption = {});

#pragma once
#include "ui/Forms.h"

// Asks for one text.
class TInputBox : public TDialog {
public:
    TInputBox(std::wstring caption, std::wstring prompt, const std::wstring& text = {});
    TEdit Value;
    TEvent<const std::wstring&> OnAccept;   // throws to refuse the text, and the box stays open
    void Accept() override;
};

bool InputQuery(const std::wstring& caption, const std::wstring& prompt, std::wstring& text);   // false: cancelled

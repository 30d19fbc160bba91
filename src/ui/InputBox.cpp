#include "ui/InputBox.h"

TInputBox::TInputBox(std::wstring caption, std::wstring prompt, const std::wstring& text)
    : TDialog(std::move(caption)), Value(*this, std::move(prompt)) {
    Value.Text = text;
    Value.Chars = 50;
    Layout = Column(Value);
}

void TInputBox::Accept() {
    Value.SetFocus();   // there the user goes on when the text is refused
    OnAccept(Value.Text);
}

bool InputQuery(const std::wstring& caption, const std::wstring& prompt, std::wstring& text) {
    TInputBox box(caption, prompt, text);
    if (box.ShowModal() != mrOk) return false;
    text = box.Value.Text;
    return true;
}

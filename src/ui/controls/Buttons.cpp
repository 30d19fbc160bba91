#include "ui/Form.h"
#include <algorithm>

void TButton::Click() {
    TControl::Click();
    if (OnDropDown) Happened(OnDropDown);
    Popup({0, Bounds->Height}, DropDown);
    if (ModalResult) Form().Close(ModalResult);
}
bool TButton::Key(TKey key) {
    if (key != kEnter && key != kSpace && !(key == kDown && Opens())) return false;
    Click();
    return true;
}
bool TButton::Default() const {
    auto* focused = Form().Focused;
    return dynamic_cast<TButton*>(focused) ? focused == this : IsDefault || ModalResult == mrOk;
}
TNeed TButton::Need() const {
    int picture = Desktop->PictureSize() + Gap() / 2, width = TextSize().Width + 2 * Gap();
    if (Picture != TPicture::None) width += picture;
    if (Opens()) width += picture;
    return {Text->empty() ? std::max(width, LineHeight()) : std::max(LineHeight() * 10 / 3, width + 2 * Gap()),
            LineHeight()};
}

void TCheckBox::Click() {
    bool was = Checked, greys = !was && !Grayed && AllowGrayed;
    Checked = !was && !greys;
    Grayed = greys;
    TControl::Click();
}
bool TCheckBox::Key(TKey key) {
    if (key == kSpace) Click();
    return key == kSpace;
}
TNeed TCheckBox::Need() const {
    TSize text = TextSize();
    return {text.Width + text.Height * 3 / 2, text.Height * 5 / 4};
}

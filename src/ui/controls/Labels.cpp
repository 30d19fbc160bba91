#include "ui/controls/Labels.h"

void TLabel::Click() {
    if (Target && Target->Usable()) Target->SetFocus();
    TControl::Click();
}
TNeed TLabel::Need() const {
    if (!Chars) return {TextSize().Width, TextSize().Height};
    int width = Chars * Desktop->Measure(L"x", Font).Width;
    return {width, Desktop->WrappedHeight(Text, Font, width), true};
}

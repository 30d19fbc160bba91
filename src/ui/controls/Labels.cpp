#include "ui/controls/Labels.h"
#include <algorithm>

void TLabel::Click() {
    if (Target && Target->Usable()) Target->SetFocus();
    TControl::Click();
}
TNeed TLabel::Need() const {
    const int least = 10;
    if (Cut != TCut::None)
        return {std::max(Chars, least) * Desktop->Measure(L"x", Font).Width, TextSize().Height, true};
    if (!Chars) return {TextSize().Width, TextSize().Height};
    int width = Chars * Desktop->Measure(L"x", Font).Width;
    return {width, Desktop->WrappedHeight(Text, Font, width), true};
}

THint TLabel::HintAt(TPoint p) const {
    THint hint = TControl::HintAt(p);
    if (hint.Text.empty() && Cut != TCut::None && TextSize().Width > Bounds->Width) hint.Text = Text;
    return hint;
}

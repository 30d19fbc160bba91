#include "ui/controls/LinkLabel.h"

void TLinkLabel::Paint(TCanvas& canvas) const {
    TRect r{0, 0, Area.Width, Area.Height};
    canvas.Behind(r);
    if (IsFocused()) canvas.Outline(r, Color(TShade::Line));
    canvas.Caption({1, 0, r.Width, r.Height}, Text, Font, Color(Usable() ? TShade::Link : TShade::Grey));
}

bool TLinkLabel::Key(TKey key) {
    if (key != kEnter && key != kSpace) return false;
    Click();
    return true;
}

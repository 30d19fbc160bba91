#include "ui/controls/StatusBar.h"
#include "rtl/text/Strings.h"
#include "ui/toolbars/ThemePaint.h"

void TStatusBar::SetText(int panel, const std::wstring& text) {
    if (Panels->at(size_t(panel)).Text != text) Panels.Edit([&](auto& panels) { panels[size_t(panel)].Text = text; });
}

TRect TStatusBar::PanelRect(size_t panel) const {
    int unit = Desktop->Measure(L"x", Font).Width, fixed = 0, rests = 0, left = 0;
    for (auto& each : *Panels) {
        fixed += each.Chars * unit;
        if (!each.Chars) rests++;
    }
    auto width = [&](size_t i) {
        return Panels->at(i).Chars ? Panels->at(i).Chars * unit : std::max(0, Area.Width - fixed) / rests;
    };
    for (size_t i = 0; i < panel; i++)
        left += width(i);
    return {left, 0, width(panel), Area.Height};
}

int TStatusBar::PanelAt(TPoint p) const {
    for (size_t i = 0; i < Panels->size(); i++)
        if (PanelRect(i).Holds(p)) return int(i);
    return -1;
}

void TStatusBar::PaintPanel(TCanvas& canvas, size_t panel) const {
    auto& [text, chars, hint, picture, isButton] = Panels->at(panel);
    TRect r = PanelRect(panel);
    if (panel) canvas.Fill({r.Left, 3, 1, r.Height - 6}, Color(TShade::Line));
    if (isButton) {
        TRect button{r.Left + 3, 2, r.Width - 5, r.Height - 3};
        canvas.Frame(button, Color(TShade::Line), Color(TShade::Face));
        if (int(panel) == Hot) PaintToolButton(canvas, button, IsDown ? blHot | blDown : blHot);
    }
    r = {r.Left + Gap(), 1, r.Width - Gap(), r.Height - 1};
    if (picture != TPicture::None) {
        int size = Desktop->PictureSize();
        canvas.PictureIn({r.Left, r.Top, size, r.Height}, picture, IsEnabled());
        r.Left += size + Gap() / 2;
        r.Width -= size + Gap() / 2;
    }
    canvas.Text(r, text, Font, Color(IsEnabled() ? TShade::Text : TShade::Grey));
}

void TStatusBar::Paint(TCanvas& canvas) const {
    canvas.Behind({0, 0, Area.Width, Area.Height});
    canvas.Fill({0, 0, Area.Width, 1}, Color(TShade::Line));
    for (size_t i = 0; i < Panels->size(); i++)
        PaintPanel(canvas, i);
}

int TStatusBar::ButtonAt(TPoint p) const {
    int panel = PanelAt(p);
    return panel >= 0 && Panels->at(size_t(panel)).IsButton ? panel : -1;
}

void TStatusBar::SetHot(int button, bool down) {
    if (button == Hot && down == IsDown) return;
    Hot = button;
    IsDown = down;
    Changed(TAspect::Items);
}

void TStatusBar::Press(TPoint p, TKey) { SetHot(ButtonAt(p), true); }
void TStatusBar::Move(TPoint p, bool pressed) { SetHot(ButtonAt(p), pressed); }
void TStatusBar::Leave() { SetHot(-1, false); }
void TStatusBar::Release(TPoint p) {
    SetHot(ButtonAt(p), false);
    if (int panel = PanelAt(p); panel >= 0) Happened([&] { OnPanelClick(panel); });
}
void TStatusBar::DoubleClick(TPoint p) {
    if (int panel = PanelAt(p); panel >= 0) Happened([&] { OnPanelDoubleClick(panel); });
}
THint TStatusBar::HintAt(TPoint p) const {
    int panel = PanelAt(p);
    return panel < 0 ? THint{} : ParsedHint(Panels->at(size_t(panel)).Hint, PanelRect(size_t(panel)));
}
std::wstring TStatusBar::Reading() const {
    TLines texts;
    for (auto& panel : *Panels)
        texts.push_back(panel.Text);
    return JoinStrings(texts, L" | ");
}
TNeed TStatusBar::Need() const { return {0, FieldHeight(), true}; }

#include "options/DelayBar.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "ui/controls/Labels.h"
#include <algorithm>

static constexpr int ThumbWidth = 9;

TDelayBar::TDelayBar(TControl& owner, const std::wstring& label, int min, int max, int step)
    : TPaintedControl(owner), Min(min), Max(max), Step(step) {
    Label = std::make_unique<TLabel>(owner, label, this);
    SetDelay(min);
}

void TDelayBar::SetDelay(int milliseconds) {
    Now = std::clamp(milliseconds, Min, Max);
    Text = Format(L"%1.2f sec.", Now / 1000.0);
}

void TDelayBar::Choose(int milliseconds) {
    SetDelay(milliseconds);
    Happened(OnChange);
}

TRect TDelayBar::Track() const {
    const int value = Desktop->Measure(L"00.00 sec.", Font).Width + Gap();   // stands to the right of it
    return {0, 0, Area.Width - value, FieldHeight()};
}

void TDelayBar::Paint(TCanvas& canvas) const {
    const TRect all{0, 0, Area.Width, Area.Height}, track = Track();
    const auto text = Color(Usable() ? TShade::Text : TShade::Grey);
    canvas.Behind(all);
    canvas.Frame({0, track.Height / 2 - 2, track.Width, 4}, Color(TShade::Line), Color(TShade::Window));
    const int room = track.Width - ThumbWidth;
    const int at = int(int64_t(Now - Min) * room / (Max - Min));
    canvas.Frame({at, 2, ThumbWidth, track.Height - 4}, Color(IsFocused() ? TShade::Highlight : TShade::Line),
                 IsFocused() ? HotColor(40) : Color(TShade::Face));
    canvas.Text({track.Width + Gap(), 0, all.Width, track.Height}, Text, Font, text);

    auto end = [](int milliseconds) { return TextOf(milliseconds / 1000.0) + L" sec"; };
    const TRect below{0, track.Height, track.Width, all.Height - track.Height};
    const int width = Desktop->Measure(end(Max), Font).Width;
    canvas.Text(below, end(Min), Font, text);
    canvas.Text({track.Width - width, below.Top, width, below.Height}, end(Max), Font, text);
}

void TDelayBar::Press(TPoint p, TKey) { Move(p, true); }

void TDelayBar::Move(TPoint p, bool pressed) {
    const int room = Track().Width - ThumbWidth;
    if (!pressed || room <= 0) return;
    const int x = std::clamp(p.X - ThumbWidth / 2, 0, room);
    const int steps = int(int64_t(Max - Min) * x / room / Step);
    Choose(Min + steps * Step);
}

bool TDelayBar::Key(TKey key) {
    const int page = 5 * Step;
    switch (key) {
    case kLeft:
    case kDown: Choose(Now - Step); return true;
    case kRight:
    case kUp: Choose(Now + Step); return true;
    case kPageDown: Choose(Now - page); return true;
    case kPageUp: Choose(Now + page); return true;
    case kHome: Choose(Min); return true;
    case kEnd: Choose(Max); return true;
    default: return false;
    }
}

TNeed TDelayBar::Need() const {
    return {Desktop->Measure(L"x", Font).Width * 30, FieldHeight() + Desktop->Measure(L"x", Font).Height, true};
}

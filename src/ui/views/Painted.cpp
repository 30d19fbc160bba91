#include "ui/Forms.h"
#include <algorithm>

TColor Mix(TColor a, TColor b, int percent) {
    TColor mixed = 0;
    for (int shift : {16, 8, 0})
        mixed |= ((a >> shift & 255) * percent + (b >> shift & 255) * (100 - percent)) / 100 << shift;
    return mixed;
}

// As eyes see it.
static int BrightnessOf(TColor color) {
    const int red = color >> 16 & 255, green = color >> 8 & 255, blue = color & 255;
    return (299 * red + 587 * green + 114 * blue) / 1000;
}

int Contrast(TColor a, TColor b) { return abs(BrightnessOf(a) - BrightnessOf(b)); }

TColor ReadableOn(TColor back) { return BrightnessOf(back) < 128 ? 0xFFFFFF : 0x000000; }

TColor ReadableOn(TColor back, TColor wanted) {
    const int least = 64;
    return Contrast(back, wanted) < least ? ReadableOn(back) : wanted;
}

// The line of an underlined font may end elsewhere than the text, so it gets one here.
void TCanvas::Caption(TRect r, const std::wstring& text, const TFont& font, TColor color) {
    TFont plain = font;
    plain.Underline = false;
    if (font.Underline)
        TextAsMeasured(r, Plain(text), plain, color);
    else
        Text(r, Plain(text), plain, color);
    const TSize size = Desktop->Measure(Plain(text), plain);
    const int baseLine = r.Top + (r.Height - size.Height) / 2 + size.Height - size.Height / 8;
    if (font.Underline) Fill({r.Left, baseLine, std::min(size.Width, r.Width), 1}, color);

    const size_t at = MnemonicAt(text);
    if (at == text.npos) return;
    const int left = Desktop->Measure(Plain(text.substr(0, at - 1)), plain).Width;
    const int thickness = font.Underline ? 2 : 1;   // or nobody would see it
    Fill({r.Left + left, baseLine, Desktop->Measure(text.substr(at, 1), plain).Width, thickness}, color);
}

void TCanvas::Frame(TRect r, TColor border, TColor inside) {
    Fill(r, border);
    Fill({r.Left + 1, r.Top + 1, r.Width - 2, r.Height - 2}, inside);
}

static TPoint Middle(TRect r) {
    int size = Desktop->PictureSize();
    return {r.Left + (r.Width - size) / 2, r.Top + (r.Height - size) / 2};
}
void TCanvas::PictureIn(TRect r, TPicture picture, bool enabled) { Picture(Middle(r), picture, enabled); }
void TCanvas::GreyPictureIn(TRect r, TPicture picture) { GreyPicture(Middle(r), picture); }

void TCanvas::Gradient(TRect r, TColor from, TColor to, bool across) {
    int length = across ? r.Width : r.Height, steps = std::min(length, 64);
    for (int i = 0; i < steps; i++) {
        int start = length * i / steps, part = length * (i + 1) / steps - start;
        TColor color = Mix(to, from, 100 * i / steps);
        if (across)
            Fill({r.Left + start, r.Top, part, r.Height}, color);
        else
            Fill({r.Left, r.Top + start, r.Width, part}, color);
    }
}

void TCanvas::Outline(TRect r, TColor color) {
    Fill({r.Left, r.Top, r.Width, 1}, color);
    Fill({r.Left, r.Top + r.Height - 1, r.Width, 1}, color);
    Fill({r.Left, r.Top, 1, r.Height}, color);
    Fill({r.Left + r.Width - 1, r.Top, 1, r.Height}, color);
}

void TCanvas::CheckBox(TRect r, TCheck check, bool enabled) {
    int size = Desktop->Scaled(13);
    TRect box{r.Left + (r.Width - size) / 2, r.Top + (r.Height - size) / 2, size, size};
    Frame(box, ::Color(TShade::Grey), ::Color(enabled ? TShade::Window : TShade::Face));
    if (check == TCheck::On) PictureIn(box, TPicture::Check, enabled);
    if (check == TCheck::Grey) Fill({box.Left + 3, box.Top + 3, size - 6, size - 6}, ::Color(TShade::Grey));
}

void TCanvas::Arrow(TRect r, bool up, TColor color) {
    const int half = std::max(2, r.Height / 4);
    int x = r.Left + r.Width / 2, y = r.Top + (r.Height - half) / 2;
    for (int i = 0; i < half; i++) {
        int reach = up ? i : half - 1 - i;
        Fill({x - reach, y + i, 2 * reach + 1, 1}, color);
    }
}

void TPaintedControl::Changed(TAspect aspect) {
    TSize whole{Bounds->Width, Bounds->Height};
    if (aspect == TAspect::Bounds && whole != Whole) {
        Whole = whole;
        Area = whole;   // its window knows better, and says so when its size changes
    }
    TControl::Changed(aspect);
}

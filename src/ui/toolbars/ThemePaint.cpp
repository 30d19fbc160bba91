#include "ui/toolbars/ThemePaint.h"
#include "shared/settings/Themes.h"

static bool IsWhidbey() { return CurrentThemeDisplayName() == DefaultThemeDisplayName(); }

void PaintSurface(TCanvas& canvas, TRect r, TSurface surface, bool vertical) {
    TColor face = Color(TShade::Face), light = Mix(Color(TShade::Window), face, 70);
    if (surface == TSurface::Bar && IsWhidbey())
        canvas.Gradient(r, light, Mix(Color(TShade::Line), face, 15), vertical);
    else
        canvas.Fill(r, surface == TSurface::Bar ? Mix(face, Color(TShade::Window), 80) : face);
}

void PaintToolButton(TCanvas& canvas, TRect r, int look) {
    static constexpr int strengths[] = {0, 25, 0, 50, 12, 40, 12, 50};   // by look
    int strength = strengths[look & 7];
    if (!strength) return;
    canvas.Frame(r, Color(TShade::Highlight), HotColor(strength));
    if (IsWhidbey())
        canvas.Gradient({r.Left + 1, r.Top + 1, r.Width - 2, r.Height - 2}, HotColor(strength / 2), HotColor(strength));
}

void PaintToolLine(TCanvas& canvas, TRect r, bool vertical) {
    TRect line = vertical ? TRect{r.Left + 3, r.Top + r.Height / 2, r.Width - 6, 1}
                          : TRect{r.Left + r.Width / 2, 3, 1, r.Height - 6};
    if (!vertical) line.Top += r.Top;
    canvas.Fill(line, Color(TShade::Line));
    if (IsWhidbey())
        canvas.Fill({line.Left + !vertical, line.Top + vertical, line.Width, line.Height}, Color(TShade::Window));
}

void PaintGrip(TCanvas& canvas, TRect r, bool vertical) {
    const int step = 4;
    int length = (vertical ? r.Width : r.Height) - 8, across = (vertical ? r.Height : r.Width) / 2 - 1;
    for (int along = 4; along < length + 2; along += step) {
        TPoint at = vertical ? TPoint{r.Left + along, r.Top + across} : TPoint{r.Left + across, r.Top + along};
        canvas.Fill({at.X + 1, at.Y + 1, 2, 2}, Color(TShade::Window));
        canvas.Fill({at.X, at.Y, 2, 2}, Color(TShade::Grey));
    }
}

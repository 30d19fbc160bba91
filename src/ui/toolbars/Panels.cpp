#include "ui/toolbars/Panels.h"

TSizingPanel::TSizingPanel(TControl& owner, int width, int most)
    : TPaintedControl(owner), Width(*this, width), Most(most) {
    Hint = L"@Resize|Drag handle to resize";
}

TRect TSizingPanel::Handle() const { return {Area.Width - 4, 0, 4, Area.Height}; }
TRect TSizingPanel::Inside() const { return {0, 0, Bounds->Width - 5, Bounds->Height}; }
TNeed TSizingPanel::Need() const { return {Desktop->Scaled(Width), Layout.Need().Height}; }

void TSizingPanel::SetState(const std::wstring& state) {
    if (int width = int(wcstol(state.c_str(), nullptr, 10))) Width = std::clamp(width, Least, Most);
}

void TSizingPanel::Press(TPoint p, TKey) {
    Sizing = Handle().Holds(p);
    StartX = p.X;
    StartWidth = Width;
}

void TSizingPanel::Move(TPoint p, bool pressed) {
    if (pressed && Sizing) Width = std::clamp(StartWidth + (p.X - StartX) * 96 / Desktop->Dpi, Least, Most);
}

TMouseCursor TSizingPanel::CursorAt(TPoint p) const {
    return Sizing || Handle().Holds(p) ? TMouseCursor::SizeAcross : TMouseCursor::Arrow;
}

THint TSizingPanel::HintAt(TPoint p) const { return Handle().Holds(p) ? ParsedHint(Hint, Handle()) : THint(); }

void TSizingPanel::Paint(TCanvas& canvas) const {
    canvas.Behind({0, 0, Area.Width, Area.Height});
    canvas.Frame(Handle(), Color(TShade::Window), Color(TShade::Line));
}

void TThemedPanel::Paint(TCanvas& canvas) const {
    TRect all{0, 0, Area.Width, Area.Height};
    if (From >= 0 && To >= 0)
        canvas.Gradient(all, From, To, Across);
    else
        PaintSurface(canvas, all, Surface);
}

TPictureView::TPictureView(TControl& owner, TPicture picture, std::wstring hint)
    : TPaintedControl(owner), Picture(*this, picture) {
    Hint = std::move(hint);
}

void TPictureView::Paint(TCanvas& canvas) const {
    TRect all{0, 0, Area.Width, Area.Height};
    canvas.Behind(all);
    canvas.PictureIn(all, Picture, IsEnabled());
}

THint TPictureView::HintAt(TPoint p) const {
    THint hint = TPaintedControl::HintAt(p);
    hint.AtOnce = true;   // it has no other purpose
    return hint;
}

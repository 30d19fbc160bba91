#include "ui/toolbars/Shutter.h"
#include "ui/Form.h"

static int Thickness() { return Desktop->Scaled(8); }

// The form keeps its size: the others take the room, and give it back.
void TShutter::SetClosed(bool closed) {
    auto& form = Form();
    TRect size = form.Bounds;
    Target.Visible = !closed;
    if (form.Style != TForm::TStyle::Embedded && size.Height >= form.Need().Height) form.Bounds = size;
}

void TShutter::Click() {
    SetClosed(!Closed());
    TSplitter::Click();
}

std::wstring TShutter::State() const { return TSplitter::State() + (Closed() ? L" closed" : L""); }

void TShutter::SetState(const std::wstring& state) {
    TSplitter::SetState(state);
    SetClosed(state.ends_with(L"closed"));
}

// The gaps around it are its own. Where the control is hidden there is but one.
TNeed TShutter::Need() const {
    int length = Thickness() - (Closed() ? 1 : 2) * Gap();
    return Across ? TNeed{length, 0, false, true} : TNeed{0, length, true, false};
}

void TShutter::Place(TRect r) {
    bool atStart = Closed() && !IsAfter;
    (Across ? r.Left : r.Top) -= atStart ? 0 : Gap();
    (Across ? r.Width : r.Height) = Thickness();
    TControl::Place(r);
}

TRect TShutter::ButtonPlace() const {
    int length = Desktop->Scaled(79);
    if (Across) return {0, (Area.Height - length) / 2, Area.Width, length};
    return {(Area.Width - length) / 2, 0, length, Area.Height};
}

void TShutter::SetHot(bool hot) {
    if (hot == Hot) return;
    Hot = hot;
    Changed(TAspect::Items);
}

void TShutter::Press(TPoint p, TKey held) {
    Pressed = !ButtonPlace().Holds(p);
    if (Pressed)
        TSplitter::Press(p, held);
    else
        Click();
}

void TShutter::Move(TPoint p, bool pressed) {
    if (!pressed)
        SetHot(ButtonPlace().Holds(p));
    else if (Pressed && !Closed())
        TSplitter::Move(p, pressed);
}

TMouseCursor TShutter::CursorAt(TPoint p) const {
    if (ButtonPlace().Holds(p)) return TMouseCursor::Hand;
    return Closed() ? TMouseCursor::Arrow : TSplitter::CursorAt(p);
}

THint TShutter::HintAt(TPoint p) const {
    if (Description.empty() || !ButtonPlace().Holds(p)) return {};
    std::wstring verb = Closed() ? L"Show" : L"Hide";
    return {verb, verb + L" " + Description, ButtonPlace()};
}

// A small triangle of lines, each shorter than the one before it.
static void PaintArrow(TCanvas& canvas, TRect r, bool across, bool back) {
    const int size = 4;
    int x = r.Left + r.Width / 2, y = r.Top + r.Height / 2;
    for (int i = 0; i < size; i++) {
        int reach = back ? i : size - 1 - i, at = i - size / 2;
        canvas.Fill(across ? TRect{x + at, y - reach, 1, 2 * reach + 1} : TRect{x - reach, y + at, 2 * reach + 1, 1},
                    Color(TShade::Window));
    }
}

void TShutter::Paint(TCanvas& canvas) const {
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Face));
    TRect r = ButtonPlace();
    canvas.Frame(r, Color(TShade::Line), Hot ? HotColor(30) : Color(TShade::Face));
    const int step = 4, box = Desktop->Scaled(11);
    int length = Across ? r.Height : r.Width, start = (length - box) / 2;
    for (int along = step; along < length - step; along += step)
        if (along + 2 < start || along > start + box)
            canvas.Fill(Across ? TRect{r.Left + r.Width / 2 - 1, r.Top + along, 2, 2}
                               : TRect{r.Left + along, r.Top + r.Height / 2 - 1, 2, 2},
                        Color(TShade::Line));
    TRect arrow = Across ? TRect{r.Left + 1, r.Top + start, r.Width - 2, box}
                         : TRect{r.Left + start, r.Top + 1, box, r.Height - 2};
    canvas.Fill(arrow, Color(Hot ? TShade::Highlight : TShade::Grey));
    PaintArrow(canvas, arrow, Across, PointsBack());
}

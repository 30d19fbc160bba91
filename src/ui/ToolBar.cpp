#include "ui/ToolBar.h"
#include <algorithm>

static int ButtonSize() { return Desktop->PictureSize() + 7; }
static int ArrowWidth() { return Desktop->PictureSize() * 5 / 8; }

int TToolBar::WidthOf(const TItem& item) const {
    if (item.Control) return item.Control->Need().Width + Gap();
    if (!item.Action) return Gap();
    int text = item.Action->Picture == TPicture::None ? Desktop->Measure(item.Action->Text, Font).Width + Gap() : ButtonSize();
    return text + (item.Menu.empty() ? 0 : ArrowWidth());
}

void TToolBar::Arrange() {
    int needed = 0, left = 0;
    for (auto& item : Items) needed += WidthOf(item);
    bool fits = true, more = false;
    int room = Area.Width - (needed > Area.Width ? ArrowWidth() : 0);
    Places.clear();
    for (auto& item : Items) {
        int width = WidthOf(item);
        fits &= left + width <= room;
        more |= !fits && item.Action;
        if (fits && item.Control && &item == &Items.back()) width = room - left;   // a control at the end takes the rest
        Places.push_back(fits ? TRect{left, 0, width, Area.Height} : TRect{});
        if (item.Control) {
            int height = item.Control->Need().Height;
            item.Control->Visible = fits;
            item.Control->Bounds = {left + Gap() / 2, (Area.Height - height) / 2, width - Gap(), height};
        }
        left += width;
    }
    Places.push_back(more ? TRect{room, 0, ArrowWidth(), Area.Height} : TRect{});
}

void TToolBar::Changed(TAspect aspect) {
    TPaintedControl::Changed(aspect);
    if (aspect == TAspect::Bounds) Arrange();
}

void TToolBar::Update() { Changed(TAspect::Items); }   // any action may have changed

TNeed TToolBar::Need() const { return {ButtonSize() + ArrowWidth(), ButtonSize(), true}; }

std::vector<TControl*> TToolBar::Children() const {
    std::vector<TControl*> controls;
    for (auto& item : Items)
        if (item.Control) controls.push_back(item.Control);
    return controls;
}

int TToolBar::ItemAt(TPoint p) const {
    for (size_t i = 0; i < Places.size(); i++)
        if (Places[i].Holds(p) && (i == Items.size() || Items[i].Action)) return int(i);
    return -1;
}

TRect TToolBar::PlaceOf(const TAction& action) const {
    for (size_t i = 0; i < Items.size(); i++)
        if (Items[i].Action == &action) return Places[i];
    return {};
}

void TToolBar::Move(TPoint p, bool) {
    if (int item = ItemAt(p); item != std::exchange(Hot, item)) Changed(TAspect::Items);
}

void TToolBar::Press(TPoint p, TKey) {
    Move(p, true);
    Down = Hot;
    Changed(TAspect::Items);
    if (Down < 0) return;
    auto hidden = std::find(Places.begin(), Places.end(), TRect{}) - Places.begin();
    TMenu menu = Down == int(Items.size()) ? TMenu(Items.begin() + hidden, Items.end()) : Items[Down].Menu;
    if (menu.empty()) return;
    InMenu = true;
    Popup({Places[Down].Left, Area.Height}, menu);
    InMenu = false;
    Leave();
}

void TToolBar::Release(TPoint p) {
    int item = std::exchange(Down, -1);
    Changed(TAspect::Items);
    if (item >= 0 && item == ItemAt(p)) Items[item].Action->Execute();
}

void TToolBar::Leave() {
    if (InMenu) return;   // its button stays pressed
    Hot = Down = -1;
    Changed(TAspect::Items);
}

THint TToolBar::HintAt(TPoint p) const {
    int item = ItemAt(p);
    return item < 0 || item == int(Items.size()) ? THint{} : HintOf(*Items[item].Action, Places[item]);
}

void TToolBar::Paint(TCanvas& canvas) const {
    canvas.Fill({0, 0, Area.Width, Area.Height}, Color(TShade::Face));
    auto frame = [&](int i, bool checked) {
        bool hot = i == Hot, down = hot && (checked || i == Down);
        if (hot || checked) canvas.Frame(Places[i], Color(TShade::Highlight), HotColor(down ? 50 : hot ? 30 : 15));
    };
    for (int i = 0; i < int(Items.size()); i++) {
        TRect r = Places[i];
        auto* action = Items[i].Action;
        if (!r.Width || Items[i].Control) continue;
        if (!action) {
            canvas.Fill({r.Left + r.Width / 2, 3, 1, r.Height - 6}, Color(TShade::Line));
            continue;
        }
        if (action->Enabled) frame(i, action->Checked);
        if (!Items[i].Menu.empty()) {
            r.Width -= ArrowWidth();
            canvas.PictureIn({r.Left + r.Width - 2, 0, ArrowWidth(), r.Height}, TPicture::Drop, action->Enabled);
        }
        TColor color = Color(action->Enabled ? TShade::Text : TShade::Grey);
        if (action->Picture != TPicture::None) canvas.PictureIn(r, action->Picture, action->Enabled);
        else canvas.Text({r.Left + Gap() / 2, 0, r.Width, r.Height}, Plain(action->Text), Font, color);
    }
    if (Places.back().Width) {
        frame(int(Items.size()), false);
        canvas.Text(Places.back(), L"\u00BB", Font, Color(TShade::Text));
    }
}

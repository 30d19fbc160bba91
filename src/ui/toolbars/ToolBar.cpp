#include "ui/toolbars/ToolBar.h"
#include "ui/Form.h"
#include "ui/toolbars/ThemePaint.h"
#include <algorithm>

static int ArrowWidth() { return Desktop->PictureSize() * 5 / 8; }
static bool HasMenu(const TItem& item) { return !item.Menu.empty() || item.OnOpen; }
static bool IsLine(const TItem& item) { return !item.Action && !item.Control; }

std::wstring NameOf(const TItem& item) {
    if (IsLine(item)) return L"#separator";
    if (!item.Name.empty()) return item.Name;
    return item.Action ? item.Action->Name : item.Control->Name;
}

TToolBar::TToolBar(TControl& owner, TMenu items) : TPaintedControl(owner) { SetItems(std::move(items)); }

void TToolBar::SetItems(TMenu items) {
    Items = std::move(items);
    Shown.clear();
    Placed.clear();
    for (auto& item : Items)
        if (!item.Hidden) Shown.push_back(&item);
    if (!StoredAs.empty()) Register(Version, StoredAs);
}

TSize TToolBar::ButtonSize() const {
    int size = Desktop->PictureSize() + 7;
    return Button.Width ? Button : TSize{size, size};
}

int TToolBar::LengthOf(const TItem& item) const {
    if (IsLine(item)) return Button.Width ? Desktop->Scaled(4) : Gap();
    if (item.Control) return (Vertical ? item.Control->Need().Height : item.Control->Need().Width) + Gap();
    if (Vertical) return ButtonSize().Height;
    bool text = item.Action->Picture == TPicture::None;
    int length = text ? Desktop->Measure(Plain(item.Action->Text), Font).Width + Gap() : ButtonSize().Width;
    return length + (HasMenu(item) ? ArrowWidth() : 0);
}

// What can be seen now; a line only between two items.
std::vector<const TItem*> TToolBar::Seen() const {
    std::vector<const TItem*> seen;
    bool line = false;
    for (auto* item : Shown) {
        if (IsLine(*item))
            line = !seen.empty();
        else if (!item->Action || item->Action->Visible) {
            if (std::exchange(line, false)) seen.push_back(&Line);
            seen.push_back(item);
        }
    }
    return seen;
}

void TToolBar::PlaceAt(TPlaced& placed, int along, int row, int length) {
    auto [width, height] = ButtonSize();
    if (Vertical)
        placed.Place = {row * width, along, width, length};
    else
        placed.Place = {along, row * height, length, height};
    if (!placed.Item || !placed.Item->Control) return;
    TNeed need = placed.Item->Control->Need();
    TRect& r = placed.Place;
    placed.Item->Control->Place(
        {r.Left + Gap() / 2, r.Top + (r.Height - need.Height) / 2, r.Width - Gap(), need.Height});
}

void TToolBar::Arrange() {
    auto seen = Seen();
    int along = 0, row = 0, room = Vertical ? Area.Height : Area.Width;
    bool more = FullLength() > room && !Wraps, full = false;
    if (more) room -= ArrowWidth();
    // Menus have no fields: one at the end keeps its room, and the buttons before it go there.
    const TItem* kept = more && seen.back()->Control ? seen.back() : nullptr;
    const int keptLength = kept ? std::min(LengthOf(*kept), room) : 0;
    const int leastField = 3 * ButtonSize().Width;
    Placed.clear();
    for (auto* item : seen) {
        int length = item == kept ? keptLength : LengthOf(*item);
        if (along && along + length > room && Wraps) {
            row++;
            along = 0;
        }
        const int left = room - keptLength - along;
        const bool isShort = more && !Vertical && item->Control && item != kept && length > left;
        if (isShort && left >= leastField) length = left;   // the last one that is seen takes what there is
        full |= along + length > room - keptLength && !Wraps;
        auto& placed = Placed.emplace_back(TPlaced{item, {}});
        if ((full && item != kept) || (!along && IsLine(*item))) continue;
        if (item->Control && item == seen.back() && item->Control->Need().GrowsX && !Vertical) length = room - along;
        PlaceAt(placed, along, row, length);
        along += length;
    }
    Rows = row + 1;
    if (more) PlaceAt(Placed.emplace_back(), room, 0, ArrowWidth());
    for (auto& item : Items)
        if (item.Control)
            item.Control->Visible = std::any_of(Placed.begin(), Placed.end(), [&](auto& placed) {
                return placed.Item == &item && placed.Place != TRect{};
            });
}

void TToolBar::Changed(TAspect aspect) {
    TPaintedControl::Changed(aspect);
    if (aspect == TAspect::Bounds) Arrange();
}

// Any action may have changed.
void TToolBar::Update() {
    int rows = Rows;
    Arrange();
    TPaintedControl::Changed(TAspect::Items);
    if (Rows != rows) Form().Rearrange();
}

void TToolBar::Fit(int width) {
    if (!Wraps) return;
    Area.Width = width;
    Arrange();
}

int TToolBar::FullLength() const {
    int all = 0;
    for (auto* item : Seen())
        all += LengthOf(*item);
    return all;
}

TNeed TToolBar::Need() const {
    auto [width, height] = ButtonSize();
    int all = FullLength();
    if (Vertical) return {width, TakesAll ? height + ArrowWidth() : all, false, TakesAll};
    return {TakesAll ? width + ArrowWidth() : all, Rows * height, TakesAll};
}

std::vector<TControl*> TToolBar::Children() const {
    std::vector<TControl*> controls;
    for (auto& item : Items)
        if (item.Control) controls.push_back(item.Control);
    return controls;
}

void TToolBar::Register(int version, std::wstring layoutName) {
    if (layoutName.empty())
        for (TComponent* around = this; around; around = around->Owner)
            layoutName = around->Name + (layoutName.empty() ? L"" : L"." + layoutName);
    StoredAs = std::move(layoutName);
    Version = version;
    SetLayout(ToolbarConfigStore().RegisterToolbar(StoredAs, version, GetLayout()));
}

TToolbarLayout TToolBar::GetLayout() const {
    TToolbarLayout layout;
    for (auto* item : Shown)
        layout.push_back({NameOf(*item)});
    for (auto& item : Items)
        if (!IsLine(item) && std::find(Shown.begin(), Shown.end(), &item) == Shown.end())
            layout.push_back({NameOf(item), false});
    return layout;
}

void TToolBar::SetLayout(const TToolbarLayout& layout) {
    Shown.clear();
    for (auto& item : layout)
        if (auto* found = item.IsSeparator() ? &Line : Find(item.Name); found && item.Visible) Shown.push_back(found);
    Update();
}

const TItem* TToolBar::Find(std::wstring_view name) const {
    auto found = std::find_if(Items.begin(), Items.end(), [&](auto& item) { return SameText(NameOf(item), name); });
    return found == Items.end() ? nullptr : &*found;
}

int TToolBar::ItemAt(TPoint p) const {
    for (size_t i = 0; i < Placed.size(); i++)
        if (Placed[i].Place.Holds(p) && Placed[i].IsButton()) return int(i);
    return -1;
}

TRect TToolBar::PlaceOf(const TAction& action) const {
    for (auto& placed : Placed)
        if (placed.Item && placed.Item->Action == &action) return placed.Place;
    return {};
}

void TToolBar::SetHot(int item) {
    if (item == Hot) return;
    Hot = item;
    Changed(TAspect::Items);
}

void TToolBar::Move(TPoint p, bool) {
    if (Form().KeyBar != this || ItemAt(p) >= 0) SetHot(ItemAt(p));
}

// The menu of an item, or what did not fit.
void TToolBar::Open(int item) {
    TMenu menu;
    if (auto* opened = Placed[size_t(item)].Item) {
        menu = opened->Menu;
        opened->OnOpen(menu);
    } else {
        for (auto& placed : Placed)
            if (placed.Place == TRect{}) menu.push_back(*placed.Item);
    }
    InMenu = true;
    TRect r = Placed[size_t(item)].Place;
    Popup({r.Left, r.Top + r.Height}, menu);
    InMenu = false;
    Down = -1;
    if (Form().KeyBar == this) Form().LeaveBar();
    Leave();
}

void TToolBar::Press(TPoint p, TKey) {
    Move(p, true);
    Down = ItemAt(p);
    Changed(TAspect::Items);
    if (Down < 0) return;
    auto& [item, place] = Placed[size_t(Down)];
    bool onArrow = p.X >= place.Left + place.Width - ArrowWidth();
    const bool opens = !item || (HasMenu(*item) && item->Action->Enabled && (onArrow || !item->Action->OnExecute));
    if (opens) Open(Down);
}

void TToolBar::Release(TPoint p) {
    int item = std::exchange(Down, -1);
    Changed(TAspect::Items);
    if (item >= 0 && item == ItemAt(p) && Placed[size_t(item)].Item) Execute(*Placed[size_t(item)].Item->Action);
}

void TToolBar::Execute(TAction& action) {
    if (Form().KeyBar == this) Form().LeaveBar();
    Form().TakeName();
    action.Execute();
}

void TToolBar::Leave() {
    if (InMenu) return;   // its button stays pressed
    Down = -1;
    if (Form().KeyBar != this) SetHot(-1);
}

bool TToolBar::TabStop() const { return Form().Style == TForm::TStyle::Dialog && Next(-1, 1) >= 0; }

void TToolBar::Enter() {
    if (Form().KeyBar == this) return;
    Form().EnterBar(*this);
    SetHot(Next(-1, 1));
}

// The next button that can be used.
int TToolBar::Next(int from, int step) const {
    int count = int(Placed.size());
    for (int i = from + step; i >= 0 && i < count; i += step) {
        auto& placed = Placed[size_t(i)];
        if (placed.Place != TRect{} && placed.IsButton() && (!placed.Item || placed.Item->Action->Enabled)) return i;
    }
    return from < 0 || from >= count ? -1 : from;
}

bool TToolBar::Key(TKey key) {
    if (Hot < 0 || Hot >= int(Placed.size())) Hot = Next(-1, 1);
    if (Hot < 0) return false;
    auto* item = Placed[size_t(Hot)].Item;
    bool opens = !item || HasMenu(*item);
    switch (key & ~(kCtrl | kShift)) {
    case kLeft: SetHot(Next(Hot, -1)); break;
    case kRight: SetHot(Next(Hot, 1)); break;
    case kHome: SetHot(Next(-1, 1)); break;
    case kEnd: SetHot(Next(int(Placed.size()), -1)); break;
    case kUp:
    case kDown:
        if (opens)
            Open(Hot);
        else if (Vertical)
            SetHot(Next(Hot, key == kUp ? -1 : 1));
        break;
    case kEnter:
    case kSpace:
        if (opens && (!item || !item->Action->OnExecute))
            Open(Hot);
        else
            Execute(*item->Action);
        break;
    case kEscape: Form().LeaveBar(); break;
    default: return false;
    }
    return true;
}

THint TToolBar::HintAt(TPoint p) const {
    int item = ItemAt(p);
    return item < 0 || !Placed[size_t(item)].Item
               ? THint{}
               : HintOf(*Placed[size_t(item)].Item->Action, Placed[size_t(item)].Place);
}

void TToolBar::PaintItem(TCanvas& canvas, const TPlaced& placed, int look) const {
    TRect r = placed.Place;
    if (!placed.Item) {
        PaintToolButton(canvas, r, look);
        return canvas.Text(r, L"\u00BB", Font, Color(TShade::Text));
    }
    if (IsLine(*placed.Item)) return PaintToolLine(canvas, r, Vertical);
    auto& action = *placed.Item->Action;
    bool enabled = action.Enabled && IsEnabled();
    if (enabled) PaintToolButton(canvas, r, look | (action.Checked ? blChecked : 0));
    if (HasMenu(*placed.Item)) {
        r.Width -= ArrowWidth();
        canvas.PictureIn({r.Left + r.Width - 2, r.Top, ArrowWidth(), r.Height}, TPicture::Drop, enabled);
    }
    TColor color = Color(enabled ? TShade::Text : TShade::Grey);
    if (action.Picture == TPicture::None)
        canvas.Text({r.Left + Gap() / 2, r.Top, r.Width, r.Height}, Plain(action.Text), Font, color);
    else if (action.IsFilter && enabled && !action.Checked && !look)
        canvas.GreyPictureIn(r, action.Picture);
    else
        canvas.PictureIn(r, action.Picture, enabled);
}

void TToolBar::Paint(TCanvas& canvas) const {
    PaintSurface(canvas, {0, 0, Area.Width, Area.Height}, TSurface::Bar, Vertical);
    for (int i = 0; i < int(Placed.size()); i++) {
        auto& placed = Placed[size_t(i)];
        if (placed.Place.Width && !(placed.Item && placed.Item->Control))
            PaintItem(canvas, placed, (i == Hot ? blHot : 0) | (i == Hot && i == Down ? blDown : 0));
    }
}

// For those who listen to the screen

std::vector<int> TToolBar::Buttons() const {
    std::vector<int> buttons;
    for (int i = 0; i < int(Placed.size()); i++)
        if (Placed[size_t(i)].IsButton()) buttons.push_back(i);
    return buttons;
}

int TToolBar::ButtonOf(int item) const {
    const auto buttons = Buttons();
    const auto found = std::ranges::find(buttons, item);
    return found == buttons.end() ? -1 : int(found - buttons.begin());
}

int TToolBar::PartWithKeys() const { return Form().KeyBar == this ? ButtonOf(Hot) : -1; }

TPart TToolBar::PartAt(int button) const {
    auto& [item, place] = Placed[size_t(Buttons()[size_t(button)])];
    if (!item) return {.Name = L"More buttons", .Place = place};
    auto& action = *item->Action;
    const bool enabled = action.Enabled && IsEnabled();
    return {.Name = Plain(action.Text), .Place = place, .Enabled = enabled, .Checked = action.Checked};
}

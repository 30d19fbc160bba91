#include "ui/Form.h"
#include "shared/settings/FormStates.h"
#include "ui/controls/Labels.h"
#include "ui/controls/Pages.h"
#include "ui/toolbars/ToolBar.h"
#include <algorithm>

TForm::~TForm() { Window.reset(); }   // while it is still a form to its window

// Once the rules have decided what is shown, it gets the room it needs.
void TForm::Prepare() {
    ModalResult = mrNone;
    UpdateAll();
    Stale = false;
    Needed = Need();
    Bounds = {0, 0, std::max(Needed.Width, Bounds->Width), std::max(Needed.Height, Bounds->Height)};
    if (!Name.empty()) RestorePlace();
    if (!Focused) FocusFirst();
    Happened(OnShow);
}

void TForm::RestorePlace() {
    TStates states{{Name, State()}};   // so that SetState hears of it
    for (auto& [name, value] : FormStateStore().CustomState(Name))
        states[Name + L"." + name] = value;
    LoadStates(*this, states);
    Rearrange();
    TSize frame = Desktop->FrameOf(*this);
    TRect whole{0, 0, Bounds->Width + frame.Width, Bounds->Height + frame.Height};
    auto place = FormStateStore().RestoreForm(Name, whole, Sizable(), Desktop->WorkAreas(), Desktop->Dpi);
    if (!place) return;
    At = {place->Left, place->Top};
    Bounds = {0, 0, std::max(Needed.Width, place->Width - frame.Width),
              std::max(Needed.Height, place->Height - frame.Height)};
    Rearrange();   // toolbars that wrap at this width need more height
}

void TForm::SavePlace() {
    if (Name.empty()) return;
    for (auto& [path, state] : SaveStates(*this))
        if (path != Name) FormStateStore().CustomState(Name).SetValue(path.substr(Name.size() + 1), state);
    TSize frame = Desktop->FrameOf(*this);
    TPoint at = At.value_or(TPoint());
    FormStateStore().SaveForm(Name, {at.X, at.Y, Bounds->Width + frame.Width, Bounds->Height + frame.Height}, Sizable(),
                              Desktop->Dpi);
}

int TForm::ShowModal() {
    Prepare();
    return Run();
}

int TForm::ShowModalBelow(const TControl& control) {
    Prepare();
    At = Desktop->Below(control);
    return Run();
}

int TForm::Run() {
    Desktop->Run(*this);
    SavePlace();
    Happened(OnClose);
    return ModalResult;
}

void TForm::Show() {
    if (Style == TStyle::Dialog) Style = TStyle::Tool;
    if (!Shown) Prepare();
    Shown = true;
    Desktop->Show(*this, nullptr);
}

void TForm::ShowBelow(const TControl& over) { DropDown(Desktop->Below(over), &over); }
void TForm::ShowAt(TPoint onScreen) { DropDown(onScreen, nullptr); }

void TForm::DropDown(TPoint onScreen, const TControl* over) {
    Style = TStyle::DropDown;
    if (!Shown) Prepare();
    Shown = true;
    At = onScreen;
    Desktop->Show(*this, over);
}

void TForm::Hide() {
    if (!Shown) return;
    Shown = false;
    SavePlace();
    Desktop->Hide(*this);
}

void TForm::Close(int result) {
    if (result == mrOk) Accept();
    bool close = true;
    OnCloseQuery(close);
    if (!close) return;
    ModalResult = result;
    if (Style == TStyle::Dialog) return Changed(TAspect::Closed);
    Happened(OnClose);
    Hide();
}

void TForm::UpdateAll() {
    for (auto* control : All())
        control->Update();
}

void TForm::Rearrange() {
    Stale = true;
    bool embedded = Style == TStyle::Embedded;                            // and as large as its owner wants it
    if (Paused || !(embedded ? Bounds->Height : Needed.Height)) return;   // it isn't shown yet
    Stale = false;
    if (embedded) return Changed(TAspect::Bounds);
    TNeed before = std::exchange(Needed, Need());
    Arrange({std::max(Bounds->Width, Needed.Width), Bounds->Height + Needed.Height - before.Height});
}

void TForm::FitContents() {
    Stale = false;
    Needed = Need();
    Arrange({Needed.Width, Needed.Height});
}

void TForm::Arrange(TSize size) {
    const TRect area{Bounds->Left, Bounds->Top, size.Width, size.Height};
    if (area == *Bounds)
        Changed(TAspect::Bounds);
    else
        Bounds = area;
}

void TForm::Changed(TAspect aspect) {
    if (aspect != TAspect::Visible)
        TPanel::Changed(aspect);
    else if (Owner)
        TPanel::Changed(aspect);
}

TRect TForm::Inside() const {
    bool isPart = Owner || Style == TStyle::Embedded || Style == TStyle::DropDown;   // of what has a margin or a border
    int margin = isPart ? 0 : Gap() * 7 / 4;
    return {margin, margin, Bounds->Width - 2 * margin, Bounds->Height - 2 * margin};
}

std::wstring TForm::State() const { return std::to_wstring(Bounds->Width) + L" " + std::to_wstring(Bounds->Height); }
void TForm::SetState(const std::wstring& state) {
    wchar_t* height;
    int width = int(wcstol(state.c_str(), &height, 10));
    Bounds = {0, 0, width, int(wcstol(height, nullptr, 10))};
}

// Where the user begins: not on the tabs or a toolbar, but on the page.
void TForm::FocusFirst() {
    for (auto* control : All())
        if (control->TabStop() && control->Usable() && !dynamic_cast<TPageControl*>(control) &&
            !dynamic_cast<TToolBar*>(control))
            return control->SetFocus();
}

void TForm::KeepFocus() {
    if (!Focused || Focused->Usable()) return;
    TControl* from = Focused;
    for (TControl* around = Focused; around; around = around->Parent())
        if (auto* page = dynamic_cast<TPage*>(around); page && !page->Visible)
            from = static_cast<TPageControl*>(page->Parent())->Page();   // another one was opened
    auto controls = All();
    std::rotate(controls.begin(), std::find(controls.begin(), controls.end(), from), controls.end());
    for (auto* control : controls)
        if (control->TabStop() && control->Usable() && !dynamic_cast<TToolBar*>(control)) return control->Enter();
}

void TForm::TakeName() {
    const auto held = Hold ? Hold() : nullptr;   // who hears of the new name may close this window
    if (Focused) Focused->Left();
}

bool TForm::MoveFocus(int step) {
    auto stops = All();
    std::erase_if(stops, [&](TControl* c) { return c != KeyControl() && !(c->TabStop() && c->Usable()); });
    if (stops.empty()) return false;
    int count = int(stops.size()), at = int(std::find(stops.begin(), stops.end(), KeyControl()) - stops.begin());
    if (at == count) at = step > 0 ? -1 : 0;
    if (OnTabOut && (at + step < 0 || at + step >= count))
        OnTabOut(step > 0);
    else
        stops[size_t((at + step + count) % count)]->Enter();
    return true;
}

bool TForm::Key(TKey key) {
    auto* control = KeyControl();
    if (control && control != this && control->Key(key)) return true;
    if (control && control->Keeps(key)) return false;
    if (ShortCut(key)) return true;
    switch (key) {
    case kTab: return MoveFocus(1);
    case kShift | kTab: return MoveFocus(-1);
    case kCtrl | kTab: return TurnPage(1);
    case kCtrl | kShift | kTab: return TurnPage(-1);
    case kCtrl | kF2: return NextBar();
    case kEnter: return PressButton([](TButton& button) { return button.Default(); });
    case kEscape: return Cancels();
    default: return (key & ~0xFF) == kAlt && Mnemonics(key & 0xFF);
    }
}

bool TForm::Cancels() {
    if (Style != TStyle::DropDown)
        return PressButton([](TButton& button) { return button.IsCancel || button.ModalResult == mrCancel; });
    Hide();
    return true;
}

TControl* TForm::KeyControl() const {
    if (KeyBar) return KeyBar;
    return Focused;
}

void TForm::EnterBar(TToolBar& bar) {
    auto* left = std::exchange(KeyBar, &bar);
    if (left) left->Leave();
    ShowFocus();
}

void TForm::LeaveBar() {
    if (auto* left = std::exchange(KeyBar, nullptr)) left->Leave();
    ShowFocus();
}

void TForm::ShowFocus() {
    for (auto* control : All())
        if (control->Window) control->Window->Update(TAspect::Focus);
}

bool TForm::NextBar() {
    std::vector<TToolBar*> bars;
    for (auto* control : All())
        if (auto* bar = dynamic_cast<TToolBar*>(control); bar && bar->Usable()) bars.push_back(bar);
    if (bars.empty()) return false;
    auto now = std::find(bars.begin(), bars.end(), KeyBar);
    (now == bars.end() || now + 1 == bars.end() ? bars[0] : now[1])->Enter();
    return true;
}

// On many keyboards Ctrl and Alt are AltGr. To ask for the character can cost the accent that was typed before it, so that
// is left to keys that a command has.
static bool TypesWithAltGr(TKey key) {
    const TKey altGr = kCtrl | kAlt;
    return (key & altGr) == altGr && Desktop->CharOf(key);
}

// Those around the focus come first.
bool TForm::ShortCut(TKey key) {
    for (TComponent* around = Focused ? Focused : this; around; around = around->Owner)
        for (auto* component : around->Components)
            if (auto* action = dynamic_cast<TAction*>(component);
                action && action->ShortCut == key && action->Enabled) {
                if (TypesWithAltGr(key)) return false;
                action->Execute();
                return true;
            }
    return false;
}

bool TForm::TurnPage(int step) {
    for (TControl* around = Focused; around; around = around->Parent())
        if (auto* pages = dynamic_cast<TPageControl*>(around); pages && pages->HasTabs) return pages->Turn(step);
    if (Style != TStyle::Dialog) return false;
    for (auto* control : All())   // from the buttons below them, too
        if (auto* pages = dynamic_cast<TPageControl*>(control); pages && pages->HasTabs) return pages->Turn(step);
    return false;
}

template <class F> bool TForm::PressButton(F fits) {
    for (auto* control : All())
        if (auto* button = dynamic_cast<TButton*>(control); button && fits(*button) && button->Usable()) {
            button->Click();
            return true;
        }
    return false;
}

// Does what the control does; where several have the letter, the focus only goes to the next one.
bool TForm::Mnemonics(int letter) {
    auto found = All();
    std::erase_if(found, [&](TControl* c) { return c->Mnemonic() != letter || !c->Usable(); });
    if (found.empty()) return false;
    auto* focused = Focused;
    auto now = std::find_if(found.begin(), found.end(), [&](TControl* c) {
        auto* label = dynamic_cast<TLabel*>(c);
        return c == focused || (label && label->Target == focused);
    });
    auto* next = now == found.end() || now + 1 == found.end() ? found[0] : now[1];
    if (next->TabStop()) next->SetFocus();
    if (found.size() == 1 || !next->TabStop()) next->Click();
    return true;
}

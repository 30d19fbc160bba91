#include "ui/Forms.h"
#include <algorithm>

namespace {
TDesktop NoWindows;
int LineHeight() { return Desktop->Measure(L"X", {}).Height * 7 / 4; }
}

wchar_t MnemonicIn(const std::wstring& text) {
    size_t at = text.find(L'&') + 1;
    return at && at < text.size() ? wchar_t(towupper(text[at])) : 0;
}

TDesktop* Desktop = &NoWindows;

TSize TDesktop::Measure(const std::wstring& text, const TFont&) const {
    return {int(text.size() - std::count(text.begin(), text.end(), L'&')) * 6, 13};
}

void TDesktop::Run(TForm& form) {
    User(form);
    if (!form.ModalResult) throw std::logic_error("nobody closes the form");
}

TColor TDesktop::Color(TShade shade) const {
    static const TColor colors[] = {0xFFFFFF, 0x000000, 0xF0F0F0, 0xA0A0A0, 0x6D6D6D, 0x316AC5};
    return colors[int(shade)];
}

TAction* TDesktop::Popup(TControl&, TPoint, const TMenu& menu) {
    auto* chosen = std::exchange(Chosen, nullptr);
    return chosen && Holds(menu, *chosen) ? chosen : nullptr;
}

TComponent::TComponent(TComponent* owner) : Owner(owner) {
    if (owner) owner->Components.push_back(this);
}

TComponent::~TComponent() {
    for (auto* component : Components) component->Owner = nullptr;
    if (Owner) std::erase(Owner->Components, this);
}

// The inner ones come first, so a form can arrange itself by what they have got.
template <class C, class F> static void EachNamed(C& component, const std::wstring& outer, F visit) {
    std::wstring path = component.Name.empty() || outer.empty() ? outer + component.Name : outer + L"." + component.Name;
    for (auto* child : component.Components) EachNamed<C>(*child, path, visit);
    if (!component.Name.empty()) visit(component, path);
}
TStates SaveStates(const TComponent& root) {
    TStates states;
    EachNamed(root, {}, [&](const TComponent& component, const std::wstring& path) { states[path] = component.State(); });
    return states;
}
void LoadStates(TComponent& root, const TStates& states) {
    EachNamed(root, {}, [&](TComponent& component, const std::wstring& path) {
        if (auto found = states.find(path); found != states.end()) component.SetState(found->second);
    });
}

TControl::TControl(TControl* owner, std::wstring text, std::wstring label) : TComponent(owner), Text(*this, std::move(text)) {
    if (!label.empty()) Label = std::make_unique<TLabel>(*owner, std::move(label), this);
}

TControl::~TControl() {
    if (Owner && Form().Focused == this) Form().Focused = nullptr;
}

TForm& TControl::Form() const {
    auto* top = const_cast<TControl*>(this);
    while (top->Owner) top = top->Parent();
    return static_cast<TForm&>(*top);
}

bool TControl::Usable() const { return Enabled && Visible && (!Owner || Parent()->Usable()); }

std::vector<TControl*> TControl::Children() const {
    std::vector<TControl*> found;
    Body().Collect(found);
    return found;
}

std::vector<TControl*> TControl::All() {
    std::vector<TControl*> all{this};
    for (auto* child : Children())
        for (auto* control : child->All()) all.push_back(control);
    return all;
}

void TControl::Update() {
    if (!Action) return;
    Text = Action->Text;
    Enabled = Action->Enabled;
}

void TControl::Changed(TAspect aspect) {
    if (aspect == TAspect::Bounds) Body().Arrange(Inside());
    if (Window) Window->Update(aspect);
}

void TControl::Happened(const TEvent<>& event) {
    auto update = [&] {
        for (auto* control : Form().All()) control->Update();
    };
    update();
    event();
    update();
}

void TControl::Click() {
    if (Action) Action->Execute();
    Happened(OnClick);
}

void TControl::Enter() {
    auto* left = Form().Focused;
    if (left == this) return;
    SetFocus();
    if (left) Happened(left->OnExit);
    Happened(OnEnter);
}

void TControl::SetFocus() {
    Form().Focused = this;
    for (auto* control : Form().All())
        if (control->Window) control->Window->Update(TAspect::Focus);
}

void TControl::Refuse(const std::wstring& why) {
    SetFocus();
    throw EError(why);
}

void TAction::Execute() {
    if (Enabled) static_cast<TControl*>(Owner)->Happened(OnExecute);
}

TNeed TControl::Around(TNeed inner) const {
    inner.Width += Bounds->Width - Inside().Width;
    inner.Height += Bounds->Height - Inside().Height;
    return inner;
}
TNeed TControl::Need() const { return Around(Body().Need()); }

TRect TGroupBox::Inside() const {
    int top = TextSize().Height + Gap() / 2;
    return {Gap(), top, Bounds->Width - 2 * Gap(), Bounds->Height - top - Gap()};
}
TNeed TGroupBox::Need() const {
    TNeed need = TControl::Need();
    return {std::max(need.Width, TextSize().Width + 4 * Gap()), need.Height, true, need.GrowsY};
}

wchar_t TLabel::Mnemonic() const { return MnemonicIn(Text); }
TNeed TLabel::Need() const { return {TextSize().Width, TextSize().Height}; }

void TEdit::Type(const std::wstring& text) {
    Text = text;
    Happened(OnChange);
}
bool TEdit::Keeps(TKey key) const {
    static const TKey editing[] = {kDelete,     kHome,       kEnd,        kLeft,       kRight,
                                   kCtrl | 'A', kCtrl | 'C', kCtrl | 'V', kCtrl | 'X', kCtrl | 'Z'};
    return std::count(std::begin(editing), std::end(editing), key & ~kShift);
}
TNeed TEdit::Need() const { return {Chars * Desktop->Measure(L"x", Font).Width, LineHeight(), true}; }

void TButton::Click() {
    TControl::Click();
    if (ModalResult) Form().Close(ModalResult);
}
bool TButton::Key(TKey key) {
    if (key != kEnter && key != kSpace) return false;
    Click();
    return true;
}
bool TButton::Default() const {
    auto* focused = Form().Focused;
    return dynamic_cast<TButton*>(focused) ? focused == this : ModalResult == mrOk;
}
wchar_t TButton::Mnemonic() const { return MnemonicIn(Text); }
TNeed TButton::Need() const { return {std::max(LineHeight() * 10 / 3, TextSize().Width + 4 * Gap()), LineHeight()}; }

void TCheckBox::Click() {
    Checked = !Checked;
    TControl::Click();
}
bool TCheckBox::Key(TKey key) {
    if (key == kSpace) Click();
    return key == kSpace;
}
wchar_t TCheckBox::Mnemonic() const { return MnemonicIn(Text); }
TNeed TCheckBox::Need() const {
    TSize text = TextSize();
    return {text.Width + text.Height * 3 / 2, text.Height * 5 / 4};
}

TRadioGroup::TRadioGroup(TControl& owner, std::wstring text, const std::vector<std::wstring>& items, int index)
    : TGroupBox(owner, std::move(text)), ItemIndex(*this, index) {
    std::vector<TBox> cells;
    for (auto& item : items) {
        Buttons.push_back(std::make_unique<TRadioButton>(*this, item, int(Buttons.size())));
        cells.push_back(*Buttons.back());
    }
    Layout = {false, cells};
    Changed(TAspect::Selected);
}
TRadioGroup::~TRadioGroup() = default;
void TRadioGroup::Changed(TAspect aspect) {
    for (size_t i = 0; i < Buttons.size(); i++) Buttons[i]->Checked = int(i) == ItemIndex;
    TGroupBox::Changed(aspect);
}
void TRadioGroup::Select(int index) {
    ItemIndex = index;
    Happened(OnChange);
}
void TRadioButton::Click() {
    Group.Select(Index);
    SetFocus();
}
bool TRadioButton::Key(TKey key) {
    int step = key == kDown || key == kRight ? 1 : key == kUp || key == kLeft ? -1 : 0;
    if (!step) return TCheckBox::Key(key);
    size_t count = Group.Buttons.size();
    Group.Buttons[(Index + step + count) % count]->Click();
    return true;
}

TComboBox::TComboBox(TControl& owner, std::wstring label, std::vector<std::wstring> items, int index)
    : TControl(&owner, {}, std::move(label)), Items(*this, std::move(items)), ItemIndex(*this, index) {
    Changed(TAspect::Selected);
}
void TComboBox::Changed(TAspect aspect) {
    if (aspect == TAspect::Selected) Text = ItemIndex < 0 ? std::wstring() : Items->at(ItemIndex);
    TControl::Changed(aspect);
}
void TComboBox::Select(int index) {
    ItemIndex = index;
    Happened(OnChange);
}
TNeed TComboBox::Need() const {
    int widest = 0;
    for (auto& item : *Items) widest = std::max(widest, Desktop->Measure(item, Font).Width);
    return {widest + 2 * LineHeight(), LineHeight(), true};
}

TPage::TPage(TPageControl& owner, std::wstring text) : TPanel(&owner, std::move(text)) {
    owner.Pages.push_back(this);
    owner.Changed(TAspect::Selected);
}
std::vector<TControl*> TPageControl::Children() const { return {Pages.begin(), Pages.end()}; }
void TPageControl::Changed(TAspect aspect) {
    for (size_t i = 0; i < Pages.size(); i++) {
        Pages[i]->Bounds = Inside();
        Pages[i]->Visible = int(i) == PageIndex;
    }
    TControl::Changed(aspect);
}
void TPageControl::Select(int page) {
    PageIndex = page;
    Happened(OnChange);
}
bool TPageControl::Key(TKey key) {
    int step = key == kRight ? 1 : key == kLeft ? -1 : 0, next = PageIndex + step;
    if (!step || next < 0 || next >= int(Pages.size())) return false;
    Select(next);
    return true;
}
TRect TPageControl::Inside() const {
    int top = LineHeight() + Gap();
    return {Gap(), top, Bounds->Width - 2 * Gap(), Bounds->Height - top - Gap()};
}
TNeed TPageControl::Need() const {
    TNeed most;
    for (auto* page : Pages) {
        TNeed need = page->Need();
        most = {std::max(most.Width, need.Width), std::max(most.Height, need.Height), true, most.GrowsY || need.GrowsY};
    }
    return Around(most);
}

#include "ui/controls/Labels.h"
#include "ui/controls/Pages.h"
#include "ui/Form.h"
#include "ui/toolbars/ToolBar.h"
#include <algorithm>

TComponent::TComponent(TComponent* owner) : Owner(owner) {
    if (owner) owner->Components.push_back(this);
}

TComponent::~TComponent() {
    for (auto* component : Components)
        component->Owner = nullptr;
    if (Owner) std::erase(Owner->Components, this);
}

// The inner ones come first, so a form can arrange itself by what they have got.
template <class C, class F> static void EachNamed(C& component, const std::wstring& outer, F visit) {
    std::wstring path = component.Name.empty() || outer.empty() ? outer + component.Name
                                                                : outer + L"." + component.Name;
    for (auto* child : component.Components)
        EachNamed<C>(*child, path, visit);
    if (!component.Name.empty()) visit(component, path);
}
TStates SaveStates(const TComponent& root) {
    TStates states;
    EachNamed(root, {},
              [&](const TComponent& component, const std::wstring& path) { states[path] = component.State(); });
    return states;
}
void LoadStates(TComponent& root, const TStates& states) {
    EachNamed(root, {}, [&](TComponent& component, const std::wstring& path) {
        if (auto found = states.find(path); found != states.end()) component.SetState(found->second);
    });
}

TControl::TControl(TControl* owner, std::wstring text, std::wstring label)
    : TComponent(owner), Text(*this, std::move(text)) {
    if (!label.empty()) Label = std::make_unique<TLabel>(*owner, std::move(label), this);
}

TControl::~TControl() {
    if (Owner && Window) Form().Dying = true;
    if (Owner && Form().Focused == this) Form().Focused = nullptr;
    if (Owner && Form().KeyBar == this) Form().KeyBar = nullptr;
}

TForm& TControl::Form() const {
    auto* top = const_cast<TControl*>(this);
    while (top->Owner)
        top = top->Parent();
    return static_cast<TForm&>(*top);
}

bool TControl::IsEnabled() const { return Enabled && (!Owner || Parent()->IsEnabled()); }
bool TControl::Usable() const { return Enabled && Visible && (!Owner || Parent()->Usable()); }
bool TControl::IsFocused() const { return Form().KeyControl() == this; }

std::vector<TControl*> TControl::Children() const {
    std::vector<TControl*> found;
    Body().Collect(found);
    return found;
}

std::vector<TControl*> TControl::All() {
    std::vector<TControl*> all{this};
    for (auto* child : Children())
        for (auto* control : child->All())
            all.push_back(control);
    return all;
}

void TControl::Update() {
    if (!Action) return;
    Text = Action->Text;
    Enabled = Action->Enabled;
}

void TControl::Changed(TAspect aspect) {
    if (aspect == TAspect::Bounds) Body().Arrange(Inside());
    if (aspect == TAspect::Visible && Label) Label->Visible = Visible;
    if (Window) Window->Update(aspect);
    if (aspect == TAspect::Enabled && Window)
        for (auto* child : Children())
            child->Changed(aspect);
    if (aspect == TAspect::Visible && Owner) Form().Rearrange();
}

void TControl::ReleaseWindows() {
    Window.reset();
    for (auto* child : Children())
        child->ReleaseWindows();
}

void TControl::Place(TRect r) {
    if (Bounds == r)
        Changed(TAspect::Bounds);
    else
        Bounds = r;
}

void TControl::Happened(const TEvent<>& event) {
    auto& form = Form();
    const bool hadFocus = form.HasFocus;
    {
        TForm::TPause arranged(form);
        form.UpdateAll();
        event();
        form.UpdateAll();
    }
    if (hadFocus) form.KeepFocus();
}

void TControl::Click() {
    if (Action) Action->Execute();
    Happened(OnClick);
}

void TControl::Enter() {
    auto* left = Form().Focused;
    if (left == this && !Form().KeyBar) return;
    SetFocus();
    if (left == this) return;
    if (left) Happened(left->OnExit);
    Happened(OnEnter);
}

// Where a control on a page gets the focus, the page has to be seen.
static void ShowPageOf(const TControl& control) {
    for (auto* inside = &control; inside->Owner; inside = inside->Parent()) {
        auto* pages = dynamic_cast<TPageControl*>(inside->Parent());
        if (!pages) continue;
        const auto page = std::find(pages->Pages.begin(), pages->Pages.end(), inside);
        if (page != pages->Pages.end()) pages->PageIndex = int(page - pages->Pages.begin());
    }
}

void TControl::SetFocus() {
    ShowPageOf(*this);
    if (auto* left = Form().Focused; left && left != this) left->Left();
    Form().Focused = this;
    Form().LeaveBar();
}

void TControl::Refuse(const std::wstring& why) {
    SetFocus();
    throw EError(why);
}

void TControl::PopupMenu(TPoint at) {
    Happened(OnMenu);
    Popup(at, Menu);
}

static void Fill(TMenu& menu) {
    for (auto& item : menu) {
        item.OnOpen(item.Menu);
        Fill(item.Menu);
    }
}

void TControl::Popup(TPoint at, const TMenu& menu) {
    if (menu.empty()) return;
    TMenu open = menu;   // what is executed may make the menu anew
    Fill(open);
    Form().UpdateAll();
    auto* action = Desktop->Popup(*this, at, open);
    if (!action) return;
    Form().TakeName();
    Happened([action] { action->Execute(); });
}

THint TControl::HintAt(TPoint) const { return ParsedHint(Hint, {0, 0, Bounds->Width, Bounds->Height}); }

TNeed TControl::Around(TNeed inner) const {
    inner.Width += Bounds->Width - Inside().Width;
    inner.Height += Bounds->Height - Inside().Height;
    return inner;
}
TNeed TControl::Need() const { return Around(Body().Need()); }

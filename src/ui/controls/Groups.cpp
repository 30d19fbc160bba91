#include "ui/Form.h"
#include "ui/views/Painted.h"
#include <algorithm>

// The caption of a collapsible group: a click on it, or its mnemonic, hides or shows what is below.
class TGroupBox::TCaption : public TPaintedControl {
public:
    TCaption(TGroupBox& group, std::wstring text) : TPaintedControl(group), Group(group) { Text = std::move(text); }
    wchar_t Mnemonic() const override { return MnemonicIn(Text); }
    TNeed Need() const override {
        return {Desktop->PictureSize() + TextSize().Width + 2 * Gap(), TextSize().Height * 3 / 2};
    }
    void Click() override { Group.Expand(!Group.Expanded); }
    void Press(TPoint, TKey) override { Click(); }
    void Move(TPoint, bool) override { SetHot(true); }
    void Leave() override { SetHot(false); }
    // What was hidden before the group was collapsed stays hidden when it is expanded.
    void Show(const std::vector<TControl*>& inside) {
        if (!Group.Expanded)
            std::ranges::copy_if(inside, std::back_inserter(Collapsed),
                                 [](auto* child) { return bool(child->Visible); });
        for (auto* child : Collapsed)
            child->Visible = Group.Expanded;
        if (Group.Expanded) Collapsed.clear();
    }
    THint HintAt(TPoint) const override {
        std::wstring verb = Group.Expanded ? L"Collapse" : L"Expand";
        return {verb, verb + L" " + Plain(Text), {0, 0, Area.Width, Area.Height}};
    }
    void Paint(TCanvas& canvas) const override {
        TRect r{0, 0, Area.Width, Area.Height};
        canvas.Behind(r);
        if (Hot) canvas.Frame(r, HotColor(60), HotColor(15));
        int size = Desktop->PictureSize();
        canvas.PictureIn({Gap() / 3, 0, size, r.Height}, Group.Expanded ? TPicture::Open : TPicture::Closed);
        canvas.Caption({size + Gap() * 2 / 3, 0, r.Width, r.Height}, Text, Font, Color(TShade::Text));
    }

private:
    void SetHot(bool hot) {
        if (hot == Hot) return;
        Hot = hot;
        Changed(TAspect::Text);
    }
    TGroupBox& Group;
    bool Hot = false;
    std::vector<TControl*> Collapsed;
};

TGroupBox::TGroupBox(TControl& owner, std::wstring text, bool collapsible)
    : TControl(&owner, collapsible ? std::wstring() : text) {
    if (collapsible) Caption = std::make_unique<TCaption>(*this, std::move(text));
}
TGroupBox::~TGroupBox() = default;

void TGroupBox::Expand(bool expand) {
    Happened([&] { Expanded = expand; });
    Happened(OnChange);
}

std::vector<TControl*> TGroupBox::Children() const {
    auto children = TControl::Children();
    if (Caption) children.insert(children.begin(), Caption.get());
    return children;
}

void TGroupBox::Changed(TAspect aspect) {
    if (aspect == TAspect::Bounds && Caption)
        Caption->Bounds = {Gap(), 0, Caption->Need().Width, Caption->Need().Height};
    if (aspect == TAspect::Expanded && Caption) Caption->Show(TControl::Children());
    TControl::Changed(aspect);
}

TRect TGroupBox::Inside() const {
    int top = (Caption ? Caption->Need().Height : TextSize().Height) + Gap() / 2;
    return {Gap(), top, Bounds->Width - 2 * Gap(), Bounds->Height - top - Gap()};
}
TNeed TGroupBox::Need() const {
    TNeed need = TControl::Need(), caption = Caption ? Caption->Need() : TNeed{TextSize().Width + 2 * Gap()};
    int width = std::max(need.Width, caption.Width + 2 * Gap());
    return Expanded ? TNeed{width, need.Height, true, need.GrowsY} : TNeed{width, caption.Height, true};
}

TRect THintPanel::Inside() const {
    int margin = Gap();
    return {margin, margin, Bounds->Width - 2 * margin, Bounds->Height - 2 * margin};
}

TNeed THintPanel::Need() const {
    TNeed need = TPanel::Need();
    return {need.Width, need.Height, true, need.GrowsY};
}

TRadioGroup::TRadioGroup(TControl& owner, std::wstring text, const TLines& items, int index, int columns)
    : TGroupBox(owner, std::move(text)), ItemIndex(*this, -1), Columns(columns) {
    SetItems(items);
    ItemIndex = index;
}
TRadioGroup::~TRadioGroup() = default;

void TRadioGroup::SetItems(const TLines& items) {
    ItemIndex = -1;
    for (auto& button : Buttons)
        button->Window.reset();
    Buttons.clear();
    for (auto& item : items)
        Buttons.push_back(std::make_unique<TRadioButton>(*this, item, int(Buttons.size())));
    size_t inColumn = (items.size() + size_t(Columns) - 1) / size_t(Columns);
    std::vector<TBox> columns;
    for (size_t i = 0; i < items.size(); i++) {
        if (i % inColumn == 0) columns.push_back(Column());
        columns.back().Add(*Buttons[i]);
    }
    Layout = {true, columns};
    Changed(TAspect::Children);
    Form().Rearrange();
}
void TRadioGroup::Changed(TAspect aspect) {
    if (aspect == TAspect::Selected)
        for (size_t i = 0; i < Buttons.size(); i++)
            Buttons[i]->Checked = int(i) == ItemIndex;
    TGroupBox::Changed(aspect);
}
void TRadioGroup::Select(int index) {
    ItemIndex = index;
    Happened(OnChange);
}
void TRadioGroup::Click() {
    for (auto& button : Buttons)
        if (button->TabStop() && button->Usable()) return button->Enter();
}
void TRadioButton::Click() {
    if (!Checked) Group.Select(Index);
    SetFocus();
}
bool TRadioButton::Key(TKey key) {
    bool forward = key == kDown || key == kRight;
    if (!forward && key != kUp && key != kLeft) return TCheckBox::Key(key);
    int step = forward ? 1 : -1, count = int(Group.Buttons.size()), next = Index;
    do
        next = (next + step + count) % count;
    while (!Group.Buttons[size_t(next)]->Usable());
    Group.Buttons[size_t(next)]->Click();
    return true;
}
bool TRadioButton::TabStop() const { return Checked || (Group.ItemIndex < 0 && Index == 0); }

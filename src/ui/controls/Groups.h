#pragma once
#include "rtl/text/Strings.h"
#include "ui/controls/Buttons.h"

class TPanel : public TControl {
public:
    explicit TPanel(TControl& owner) : TControl(&owner, {}) {}

protected:
    using TControl::TControl;
};

// A frame around controls. A collapsible one can be reduced to its caption, and the form with it.
class TGroupBox : public TControl {
public:
    TGroupBox(TControl& owner, std::wstring text, bool collapsible = false);
    ~TGroupBox();
    TProperty<bool, TAspect::Expanded> Expanded{*this, true};
    void Expand(bool expand);   // the user's

    TRect Inside() const override;
    TNeed Need() const override;
    std::vector<TControl*> Children() const override;
    void Changed(TAspect) override;
    std::wstring State() const override { return Expanded ? L"True" : L"False"; }
    void SetState(const std::wstring& state) override { Expanded = state != L"False"; }

private:
    class TCaption;
    std::unique_ptr<TCaption> Caption;   // of a collapsible one
};

// Controls that a form shows or hides together, such as those that only one language needs.
struct TControlGroup {
    std::vector<TControl*> Controls;
    void SetVisible(bool visible) const {
        for (auto* control : Controls)
            control->Visible = visible;
    }
};

// A coloured frame around what explains the rest of a form.
class THintPanel : public TPanel {
public:
    using TPanel::TPanel;
    TRect Inside() const override;
    TNeed Need() const override;
};

class TRadioButton;
class TRadioGroup : public TGroupBox {
public:
    TRadioGroup(TControl& owner, std::wstring text, const TLines& items, int index = 0, int columns = 1);
    ~TRadioGroup();
    TProperty<int, TAspect::Selected> ItemIndex;   // -1: none
    std::vector<std::unique_ptr<TRadioButton>> Buttons;
    void SetItems(const TLines&);   // and none is selected
    void Select(int index);
    void Click() override;   // the focus goes to the chosen button
    wchar_t Mnemonic() const override { return MnemonicIn(Text); }
    void Changed(TAspect) override;

private:
    const int Columns;
};

class TRadioButton : public TCheckBox {
public:
    TRadioButton(TRadioGroup& group, std::wstring text, int index)
        : TCheckBox(group, std::move(text)), Group(group), Index(index) {}
    void Click() override;
    bool Key(TKey) override;
    bool TabStop() const override;

private:
    TRadioGroup& Group;
    const int Index;
};

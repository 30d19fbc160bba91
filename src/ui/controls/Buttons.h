#pragma once
#include "ui/Actions.h"

class TButton : public TControl {
public:
    TButton(TControl& owner, std::wstring text, int modalResult = 0)
        : TControl(&owner, std::move(text)), ModalResult(modalResult) {}
    TPicture Picture = {};
    TMenu DropDown;                             // a click opens it below the button, which shows an arrow
    TEvent<> OnDropDown;                        // may fill it only now
    bool IsDefault = false, IsCancel = false;   // Enter or Escape presses it; the ones with mrOk and mrCancel anyway
    const int ModalResult;

    void Click() override;
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    bool Default() const;   // Enter presses it now
    bool Opens() const { return OnDropDown || !DropDown.empty(); }
    wchar_t Mnemonic() const override { return MnemonicIn(Text); }
    TNeed Need() const override;
};

class TCheckBox : public TControl {
public:
    TCheckBox(TControl& owner, std::wstring text, bool checked = false)
        : TControl(&owner, std::move(text)), Checked(*this, checked) {}
    TProperty<bool, TAspect::Checked> Checked;
    TProperty<bool, TAspect::Checked> Grayed{*this};   // neither yes nor no
    bool AllowGrayed = false;                          // the user can choose that, too

    void Click() override;
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    wchar_t Mnemonic() const override { return MnemonicIn(Text); }
    TNeed Need() const override;
    std::wstring State() const override { return Checked ? L"True" : L"False"; }
    void SetState(const std::wstring& state) override { Checked = state == L"True"; }
};

#pragma once
#include "engine/CreationalData.h"
#include "ui/controls/Combos.h"

// Offers the constructors or destructors of a class, and new ones, for the code that its members need.
class TMethodCombo : public TComboBox {
public:
    TMethodCombo(TControl& owner, std::wstring label) : TComboBox(owner, std::move(label)) {}
    void SetChoices(TCreationalWizardData::TChoices);   // and selects "none"
    TMethodItem* GetMethod() const { return ItemIndex < 0 ? nullptr : Choices[size_t(*ItemIndex)].Method; }

private:
    TCreationalWizardData::TChoices Choices;
};

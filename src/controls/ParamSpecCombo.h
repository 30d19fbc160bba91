#pragma once
#include "sourcemodel/services/ParamLists.h"
#include "ui/controls/Combos.h"

// The modifiers that parameters of a language can have.
class TParamSpecCombo : public TComboBox {
public:
    TParamSpecCombo(TControl& owner, std::wstring label, TSourceLanguageKind = lanPascal);
    void SetLanguage(TSourceLanguageKind);
    TParamModifier GetModifier() const { return ItemIndex < 0 ? pmNone : Offered[size_t(*ItemIndex)]; }
    void SetModifier(TParamModifier);   // none when the language has no such

private:
    std::vector<TParamModifier> Offered;
};

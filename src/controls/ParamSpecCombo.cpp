#include "controls/ParamSpecCombo.h"

TParamSpecCombo::TParamSpecCombo(TControl& owner, std::wstring label, TSourceLanguageKind language)
    : TComboBox(owner, std::move(label)) {
    SetLanguage(language);
}

void TParamSpecCombo::SetLanguage(TSourceLanguageKind language) {
    if (language == lanCSharp)
        Offered = {pmNone, pmOut, pmRef, pmParams, pmThis};
    else
        Offered = {pmNone, pmConst, pmVar, pmOut};
    TLines texts;
    for (auto modifier : Offered)
        texts.emplace_back(modifier ? ParamModifierToText(modifier) : L"none");
    Items = texts;
    ItemIndex = 0;
}

void TParamSpecCombo::SetModifier(TParamModifier modifier) {
    auto found = std::ranges::find(Offered, modifier);
    ItemIndex = found == Offered.end() ? 0 : int(found - Offered.begin());
}

#include "controls/CallConventions.h"

static TLines Conventions() {
    TLines texts;
    for (int i = ccDefault; i <= ccFar; i++)
        texts.emplace_back(CallConventionToText(TCallConvention(i)));
    return texts;
}

TCallConventionSelector::TCallConventionSelector(TControl& owner, std::wstring label)
    : TComboBox(owner, std::move(label), Conventions()) {}

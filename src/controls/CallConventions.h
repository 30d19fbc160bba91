#pragma once
#include "shared/EngineDefs.h"
#include "ui/controls/Combos.h"
#include <algorithm>

class TCallConventionSelector : public TComboBox {
public:
    TCallConventionSelector(TControl& owner, std::wstring label);
    TCallConvention GetCallConvention() const { return TCallConvention(std::max<int>(0, ItemIndex)); }
    void SetCallConvention(TCallConvention convention) { ItemIndex = convention; }
};

#pragma once
#include "ui/Actions.h"

class TLabel : public TControl {
public:
    TLabel(TControl& owner, std::wstring text, TControl* target = nullptr)
        : TControl(&owner, std::move(text)), Target(target) {}
    TProperty<TColor, TAspect::Color> Color{*this, -1};     // -1: the usual one
    int Chars = 0;                                          // wraps its text in lines of so many; 0: never
    enum class TCut { None, End, Path } Cut = TCut::None;   // where a text is shortened that is too long for its room
    void Click() override;
    wchar_t Mnemonic() const override { return Target ? MnemonicIn(Text) : 0; }
    TNeed Need() const override;
    THint HintAt(TPoint) const override;   // all of a shortened text
    TControl* const Target;
};

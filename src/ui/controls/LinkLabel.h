#pragma once
#include "ui/views/Painted.h"

// An underlined text that is clicked, or pressed by key.
class TLinkLabel : public TPaintedControl {
public:
    TLinkLabel(TControl& owner, std::wstring text) : TPaintedControl(owner) {
        Text = std::move(text);
        Font = {.Underline = true};
    }
    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override { Click(); }
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    wchar_t Mnemonic() const override { return MnemonicIn(Text); }
    TMouseCursor CursorAt(TPoint) const override { return TMouseCursor::Hand; }
    TNeed Need() const override { return {TextSize().Width + 2, TextSize().Height + 2}; }
};

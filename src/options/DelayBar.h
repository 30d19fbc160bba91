#pragma once
#include "ui/views/Painted.h"

// A time in milliseconds, chosen on a bar. The times at its ends stand below it.
class TDelayBar : public TPaintedControl {
public:
    TDelayBar(TControl& owner, const std::wstring& label, int min, int max, int step);
    const int Min, Max, Step;
    int Delay() const { return Now; }
    void SetDelay(int milliseconds);   // or the nearest one on the bar

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override;
    void Move(TPoint, bool pressed) override;
    bool Key(TKey) override;
    bool TabStop() const override { return true; }
    TNeed Need() const override;

private:
    void Choose(int milliseconds);   // the user's
    TRect Track() const;
    int Now;
};

#pragma once
#include "ui/views/Painted.h"

// What a hint shows: its title in bold, and below that the text in lines of a good length.
class THintView : public TPaintedControl {
public:
    THintView(TControl& owner, const THint& hint);
    void Paint(TCanvas&) const override;
    TNeed Need() const override;

private:
    struct TLine {
        std::wstring Text;
        TFont Font;
    };
    std::vector<TLine> Lines;
};

#pragma once
#include "ui/views/Painted.h"

// Texts beside each other at the lower edge of a form.
class TStatusBar : public TPaintedControl {
public:
    struct TPanel {
        std::wstring Text;
        int Chars = 0;   // 0: the rest
        std::wstring Hint = {};
        TPicture Picture = {};
        bool IsButton = false;   // looks so
        bool operator==(const TPanel&) const = default;
    };
    TStatusBar(TControl& owner, std::vector<TPanel> panels)
        : TPaintedControl(owner), Panels(*this, std::move(panels)) {}
    TProperty<std::vector<TPanel>, TAspect::Items> Panels;
    void SetText(int panel, const std::wstring& text);
    TEvent<int> OnPanelClick, OnPanelDoubleClick;

    int PanelAt(TPoint) const;   // -1: none
    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override;
    void Leave() override;
    void DoubleClick(TPoint) override;
    THint HintAt(TPoint) const override;
    std::wstring Reading() const override;
    TNeed Need() const override;

private:
    TRect PanelRect(size_t panel) const;
    void PaintPanel(TCanvas&, size_t panel) const;
    int ButtonAt(TPoint) const;
    void SetHot(int button, bool down);
    int Hot = -1;   // the button under the mouse
    bool IsDown = false;
};

#pragma once
#include "ui/toolbars/ThemePaint.h"

// Holds a control of a toolbar. The user drags its right edge to make it wider or narrower.
class TSizingPanel : public TPaintedControl {
public:
    explicit TSizingPanel(TControl& owner, int width = 65, int most = 129);
    TProperty<int, TAspect::Visible> Width;   // at 96 dpi
    const int Least = 21, Most;

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override { Sizing = false; }
    TMouseCursor CursorAt(TPoint) const override;
    THint HintAt(TPoint) const override;
    std::wstring State() const override { return std::to_wstring(Width); }
    void SetState(const std::wstring&) override;
    TRect Inside() const override;
    TNeed Need() const override;

private:
    TRect Handle() const;
    bool Sizing = false;
    int StartX = 0, StartWidth = 0;
};

// Controls on a surface of the toolbars' theme, or on a gradient.
class TThemedPanel : public TPaintedControl {
public:
    explicit TThemedPanel(TControl& owner, TSurface surface = TSurface::Bar)
        : TPaintedControl(owner), Surface(surface) {}
    const TSurface Surface;
    bool Across = false;                                 // the gradient runs from left to right
    TProperty<TColor, TAspect::Color> From{*this, -1};   // -1: no gradient
    TProperty<TColor, TAspect::Color> To{*this, -1};
    void Paint(TCanvas&) const override;
};

// A picture among the controls. One with a hint explains what stands before it.
class TPictureView : public TPaintedControl {
public:
    TPictureView(TControl& owner, TPicture picture, std::wstring hint = {});
    TProperty<TPicture, TAspect::Color> Picture;
    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey) override { Click(); }
    THint HintAt(TPoint) const override;
    TNeed Need() const override { return {Desktop->PictureSize(), Desktop->PictureSize()}; }
};
class THintImage : public TPictureView {
public:
    THintImage(TControl& owner, std::wstring hint) : TPictureView(owner, TPicture::Hint, std::move(hint)) {}
};

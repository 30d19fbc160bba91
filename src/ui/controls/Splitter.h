#pragma once
#include "ui/views/Painted.h"

// A cell between two others that lets the user move room from one to the other. It stands in the gap between them.
class TSplitter : public TPaintedControl {
public:
    explicit TSplitter(TControl& owner, bool across = false) : TPaintedControl(owner), Across(across) {}
    TProperty<int, TAspect::Scrolled> Part{*this, -1};   // the share of the first one in thousandths; -1: as they need
    enum class TKeeps { Part, First, Second } Keeps = TKeeps::Part;         // when the room changes
    TProperty<int, TAspect::Scrolled> Size{*this};                          // of the one that keeps it; 0: Part decides
    void Share(int& first, int& second, int leastFirst, int leastSecond);   // by the layout

    void Paint(TCanvas&) const override;
    void Press(TPoint p, TKey) override { PressedAt = p; }
    void Move(TPoint, bool pressed) override;
    TMouseCursor CursorAt(TPoint) const override { return Across ? TMouseCursor::SizeAcross : TMouseCursor::SizeDown; }
    std::wstring State() const override { return std::to_wstring(Part); }
    void SetState(const std::wstring& state) override { Part = int(wcstol(state.c_str(), nullptr, 10)); }
    TNeed Need() const override;
    void Place(TRect) override;
    void Changed(TAspect) override;

protected:
    const bool Across;

private:
    int WantedFirst(int needed) const;
    int First = 0, Both = 0;
    TPoint PressedAt;
};

#pragma once
#include "ui/controls/Texts.h"

// Names are searched while the user types here. What he has searched before completes it.
class TSearchField : public TEdit {
public:
    explicit TSearchField(TControl& owner);
    void Remember();   // the search has led somewhere
    void Left() override { Remember(); }
    void Changed(TAspect) override;

private:
    void FillMenu();
    TLines History;
    std::wstring Searched;
};

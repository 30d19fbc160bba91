#pragma once
#include "shared/Timers.h"

// Ticks as long as messages are handled, also in the loops of menus and dialogs.
class TWindowsTicker : public TTicker {
public:
    ~TWindowsTicker() override { SetEnabled(false); }
    void SetEnabled(bool) override;

private:
    std::uintptr_t Timer = 0;
};

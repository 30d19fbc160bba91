#pragma once
#include "commands/ToolServices.h"

// The dialogs that commands open themselves.
struct TProductCommandDialogs : TCommandDialogs {
    void OpenUnits() override;
    bool Rearrange(TCodeItem& container, TItemList& members, TItemList& implementations,
                   TSet<TRearrangePart>&) override;
};

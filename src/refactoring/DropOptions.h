#pragma once
#include "rtl/text/Strings.h"
#include <optional>

// The ways in which pasted or dropped entities could be taken.
struct TDropOption {
    std::wstring Caption;   // empty: a line in the menu
    int Tag = 0;
    bool Enabled = true;
};

// The tag of the one that the user chooses in a menu at the mouse. One alone needs no menu; none: it was closed.
std::optional<int> ChooseDropOption(const std::vector<TDropOption>&);

#pragma once
#include "sourcemodel/model/CodeItems.h"
#include <optional>

// A type that lacks its end takes what follows for its members. Where it should have ended shows in the layout.
struct TMissingEnd {
    int TypeLine, NextLine;   // of the type, and the first one behind it; from 0
};
std::optional<TMissingEnd> FindMissingEnd(const TModuleItem& module, const std::wstring& text);

#pragma once
#include "engine/editor/ModuleEditor.h"
#include "sourcemodel/services/CSKeptOrder.h"

// Lines of a container with its members in a new order. What stands above a member moves with it; members that a line or a
// directive holds together stay together; regions stay whole, above or below all else.
TLines SortCSharpMembers(const TModuleEditor&, const TCodeItem& container, const TItemList& members, int first, int end,
                         const TCSKeptPairs& = {});

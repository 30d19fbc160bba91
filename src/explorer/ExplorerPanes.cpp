#include "explorer/ExplorerPanes.h"

std::unique_ptr<TControl> NewMembersBar(TLWExplorerForm&) { return nullptr; }
std::unique_ptr<TControl> NewMembersPane(TLWExplorerForm&) { return nullptr; }

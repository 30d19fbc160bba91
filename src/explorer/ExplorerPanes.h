#pragma once
#include "ui/toolbars/ToolBar.h"

class TLWExplorerForm;

// What other subjects show beside the members: a bar above them, and a pane below them that the user can close. Each
// explorer makes its own; null: there is none. Whatever the user does, Update() of the control is called.
std::unique_ptr<TToolBar> NewMembersBar(TLWExplorerForm&, TControl& dock);
std::unique_ptr<TControl> NewMembersPane(TLWExplorerForm&);

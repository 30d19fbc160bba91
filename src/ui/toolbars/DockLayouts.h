#pragma once
#include "rtl/settings/Store.h"
#include "ui/toolbars/ToolDock.h"

// How the user has arranged the toolbars of a dock: each has a section with its name.
void LoadDockLayout(TToolDock&, const TStore&);   // toolbars that have none stay as they are
void SaveDockLayout(const TToolDock&, TStore&);

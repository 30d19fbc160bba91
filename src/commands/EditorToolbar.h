#pragma once
#include "commands/EditorToolsDataModule.h"

// The editor commands as a toolbar: a menu for each group, and a button for each command that has a picture. Most of them are
// hidden until the user wants them there.
TMenu EditorToolbarItems(TEditorToolsDataModule&);

#pragma once
// All controls that the system itself draws.
#include "ui/controls/Buttons.h"
#include "ui/controls/Combos.h"
#include "ui/controls/Groups.h"
#include "ui/controls/Labels.h"
#include "ui/controls/Pages.h"
#include "ui/controls/Texts.h"

#pragma once
// All controls that the system itself draws.
#include "ui/Buttons.h"
#include "ui/Combos.h"
#include "ui/Groups.h"
#include "ui/Labels.h"
#include "ui/Texts.h"

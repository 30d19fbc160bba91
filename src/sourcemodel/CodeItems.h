#pragma once
// The code model: all kinds of items of a parsed module.
#include "sourcemodel/Languages.h"
#include "sourcemodel/Messages.h"
#include "sourcemodel/Module.h"
#include "sourcemodel/PropertyItems.h"
#include "sourcemodel/Types.h"

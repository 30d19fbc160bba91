#pragma once
// The code model: all kinds of items of a parsed module.
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Messages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"

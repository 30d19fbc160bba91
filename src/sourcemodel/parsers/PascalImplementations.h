#pragma once
#include "sourcemodel/model/CodeItems.h"

// Links the routines that a Pascal module declares to those that implement them. A method without a declaration gets
// one that exists only in the model, so that every implementation can be reached from a class.
void LinkImplementations(TModuleItem& module, TMessagesItem& messages);

#pragma once
#include "session/history/HistoryManager.h"

// The method that another one overrides or hides: in the nearest ancestor that has one, in its module or in any that is
// known. Raises EZERavuvException when there is none. NavigationHistory().NavigateTo goes there.
TLWQHistoryItem LocateInheritedMethod(const TMethodItem&);

#pragma once
#include "ui/Actions.h"

// Filters that stand together. A click, which has already changed the clicked one, leaves the others alone; with Ctrl it
// unchecks them, and with Ctrl and Shift it checks all.
using TActionGroup = std::vector<TAction*>;
void ClickFilter(const TActionGroup&, TAction& clicked);
void ShowAllFilters(const TActionGroup&);   // or none, when all are on; with Ctrl or Shift it turns each one round

void CheckOnly(const TActionGroup&, TAction& checked);   // one of several that exclude each other

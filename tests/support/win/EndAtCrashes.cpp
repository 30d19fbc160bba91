// Part of each test program for Windows, or an access violation in it could pass as a success.
#include "support/Crashes.h"

static const bool IsWatched = (EndAtCrashes(), true);

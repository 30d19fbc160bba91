#pragma once
#include "rtl/settings/Registry.h"

// For as long as it lives, the current user's settings are empty ones, apart from his real ones.
class TTestRegistry {
public:
    TTestRegistry();
    ~TTestRegistry();
    TTestRegistry(const TTestRegistry&) = delete;
};

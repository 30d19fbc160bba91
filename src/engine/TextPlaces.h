#pragma once
#include "shared/TextPlaces.h"

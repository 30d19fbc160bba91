#pragma once
#include "rtl/system/Services.h"

// As the user has chosen it for his system.
std::wstring ShortDate(TClock::TTime);
std::wstring ShortTime(TClock::TTime);

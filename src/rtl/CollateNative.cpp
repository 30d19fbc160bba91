#include "rtl/Collate.h"
#include "rtl/Letters.h"

int CompareLocaleText(std::wstring_view a, std::wstring_view b) { return CompareLetters(a, b); }

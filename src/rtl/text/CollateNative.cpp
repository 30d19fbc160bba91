#include "rtl/text/Collate.h"
#include "rtl/text/Letters.h"

int CompareLocaleText(std::wstring_view a, std::wstring_view b) { return CompareLetters(a, b); }

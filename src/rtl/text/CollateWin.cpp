#include "rtl/text/Collate.h"
#include <windows.h>

int CompareLocaleText(std::wstring_view a, std::wstring_view b) {
    if (a.empty() || b.empty()) return int(!a.empty()) - int(!b.empty());   // which the system may call an error
    return CompareStringW(LOCALE_USER_DEFAULT, NORM_IGNORECASE, a.data(), int(a.size()), b.data(), int(b.size())) -
           CSTR_EQUAL;
}

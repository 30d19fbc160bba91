#pragma once
#include "rtl/system/Observers.h"
#include "rtl/text/Strings.h"

// The looks of toolbars and panels. Settings store a theme's name, the user sees its display name.
std::wstring ThemeDisplayName(std::wstring_view name);
std::wstring ThemeInternalName(std::wstring_view displayName);
std::wstring DefaultThemeDisplayName();
TLines GetThemeDisplayNames();   // sorted

std::wstring CurrentThemeDisplayName();
void SetThemeByDisplayName(std::wstring_view displayName);   // an unknown one changes nothing
TSubject<>& ThemeChange();                                   // for those who paint in the current theme
